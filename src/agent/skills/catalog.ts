import { canFetchFiles } from '../../shell/kit/page';
import { isNumber } from '../../util/number';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { asText, textOf, textsOf } from '../../util/text';
import { isForbidden } from './forbidden-kinds';

/** A definition. It says what a skill would do, and never that the account has it. */
export interface CatalogSkill {
  id: string;
  name: string;
  description: string;
  kind: string;
  section: number | null;
  version: string;
  permissions: string[];
  installed: false;
  installStatus: string;
}

export interface KindSummary {
  kind: string;
  count: number;
  exampleName: string;
}

interface SkillCatalog {
  meta: AnyRecord;
  kinds: AnyRecord;
  skills: CatalogSkill[];
  /** How many entries of the file were left out, since their kind is forbidden. */
  excludedCount: number;
}

const FILE = 'assets/skills/catalog.json';
/** The same data as a script, which a page opened from files may load. */
const SCRIPT = 'assets/skills/catalog.js';

let catalog: SkillCatalog | undefined;

export async function loadCatalog(url = FILE): Promise<SkillCatalog> {
  const file = await readFile(url);
  const { meta, kinds, skills } = isRecord(file) ? file : {};
  const entries = recordsOf(skills);
  const allowed = entries.filter((entry) => !isForbidden(entry));
  catalog = {
    meta: isRecord(meta) ? meta : {},
    kinds: isRecord(kinds) ? kinds : {},
    skills: allowed.map(definition),
    excludedCount: entries.length - allowed.length,
  };
  return catalog;
}

export function catalogMeta(): AnyRecord | null {
  return catalog?.meta ?? null;
}

/** Fails, as do the others below, until the catalogue has come. */
export function all(): CatalogSkill[] {
  return [...loaded().skills];
}

export function search(words: unknown): CatalogSkill[] {
  const wanted = asText(words).trim().toLowerCase();
  return all().filter(({ name, description, kind, id }) =>
    [name, description, kind, id].join(' ').toLowerCase().includes(wanted),
  );
}

export function byKind(kind: string): CatalogSkill[] {
  return all().filter((skill) => skill.kind === kind);
}

export function kindsSummary(): KindSummary[] {
  const { kinds } = loaded();
  return Object.keys(kinds)
    .sort()
    .map((kind) => {
      const { count, exampleName } = isRecord(kinds[kind]) ? kinds[kind] : {};
      return { kind, count: isNumber(count) ? count : 0, exampleName: textOf(exampleName) };
    });
}

function loaded(): SkillCatalog {
  if (!catalog) throw new Error('الكتالوج لم يُحمَّل بعد — استدعِ loadCatalog() أولاً');
  return catalog;
}

async function readFile(url: string): Promise<unknown> {
  if (url === FILE && !canFetchFiles()) return readScript();
  const reply = await fetch(url);
  if (!reply.ok) throw new Error(`تعذّر تحميل كتالوج المهارات (HTTP ${reply.status})`);
  return reply.json();
}

function readScript(): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = SCRIPT;
    script.onload = () => resolve(window.BexaroSkillsCatalog);
    script.onerror = reject;
    document.head.append(script);
  });
}

function definition(entry: AnyRecord): CatalogSkill {
  const id = asText(entry.id);
  return {
    id,
    name: textOf(entry.name) || id,
    description: textOf(entry.description),
    kind: textOf(entry.kind),
    section: isNumber(entry.section) ? entry.section : null,
    version: textOf(entry.version) || '1.0.0',
    permissions: textsOf(entry.permissions),
    installed: false,
    installStatus: 'غير مثبتة بعد',
  };
}
