import type { SavedDesign } from '../../../src/platform/endpoints/designs';
import { listing, removing } from '../collection';
import { type Feature, get, post, put } from '../feature';
import { needed, oneOf, type Reader, readFields, trimmed } from '../fields';
import { table } from '../records';

/** What the studio's page draws. */
interface Design extends SavedDesign {
  words: string;
  ground: string;
  ink: string;
}

const path = '/api/vorla/designs';
const designs = { table: table<Design>('designs'), path, list: 'designs', newestFirst: true };

const colour: Reader<string | null> = (value) => (/^#[0-9a-f]{6}$/i.test(String(value)) ? String(value) : null);
const fields = {
  title: needed(trimmed(80)),
  format: needed(oneOf(['1080 × 1080', '1080 × 1920', '1920 × 1080'], undefined)),
  words: trimmed(200),
  ground: needed(colour),
  ink: needed(colour),
  updatedAt: () => `${new Date().toISOString().slice(0, 16).replace('T', ' ')} UTC`,
};

/** The user's designs. The app lists them; the studio's own page makes and changes them. */
export const designFeatures: Feature[] = [
  listing(designs),
  removing(designs),
  get<{ design: Design }>(`${path}/:id`, ({ mine, param }) => ({ design: mine(designs.table).get(param('id')) })),
  post<{ design: Design }>(path, ({ mine, body }) => ({ design: mine(designs.table).add(readFields(body, fields)) })),
  put<{ design: Design }>(`${path}/:id`, ({ mine, param, body }) => ({
    design: Object.assign(mine(designs.table).get(param('id')), readFields(body, fields)),
  })),
];
