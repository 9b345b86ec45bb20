import { access } from './access';
import { account } from './account';
import { activity } from './activity';
import { approvals } from './approvals';
import { attachments } from './attachments';
import { automations } from './automations';
import { avatar } from './avatar';
import { buttons } from './buttons';
import { call } from './call';
import { chat } from './chat';
import { common } from './common';
import { connect } from './connect';
import { connection } from './connection';
import { daily } from './daily';
import { device } from './device';
import { dock } from './dock';
import { experts } from './experts';
import { family } from './family';
import { feedback } from './feedback';
import { guide } from './guide';
import { house } from './house';
import { household } from './household';
import { integrations } from './integrations';
import { language } from './language';
import { learning } from './learning';
import { library } from './library';
import { mail } from './mail';
import { memory } from './memory';
import { modes } from './modes';
import { news } from './news';
import { play } from './play';
import { queue } from './queue';
import { savings } from './savings';
import { settings } from './settings';
import { shop } from './shop';
import { signin } from './signin';
import { skills } from './skills';
import { suggestions } from './suggestions';
import { support } from './support';
import type { Text } from './text';
import { travel } from './travel';
import { voice } from './voice';
import { wipe } from './wipe';

/** Every text of the interface, in the order of the published packs. */
export const texts = {
  ...common,
  ...connection,
  ...feedback,
  ...house,
  ...language,
  ...signin,
  ...wipe,
  ...settings,
  ...chat,
  ...attachments,
  ...connect,
  ...buttons,
  ...approvals,
  ...avatar,
  ...call,
  ...voice,
  ...access,
  ...experts,
  ...activity,
  ...automations,
  ...skills,
  ...guide,
  ...integrations,
  ...queue,
  ...mail,
  ...dock,
  ...savings,
  ...shop,
  ...library,
  ...modes,
  ...suggestions,
  ...news,
  ...account,
  ...memory,
  ...device,
  ...daily,
  ...household,
  ...family,
  ...travel,
  ...play,
  ...support,
  ...learning,
};

export type TextKey = keyof typeof texts;

/**
 * The text of a key in a language; Arabic for any other language, and the key itself when there is no such text. Where
 * the words go by a number, they have the form that belongs to `n`.
 */
export function textIn(key: string, lang = 'ar', n = Number.NaN): string {
  const row: Text | undefined = Object.hasOwn(texts, key) ? texts[key as TextKey] : undefined;
  const known = lang === 'en' ? 'en' : 'ar';
  const text = row ? row[known] : key;
  if (typeof text === 'string') return text;
  return text[formOf(n, known)] ?? text.other;
}

const rules: Partial<Record<'ar' | 'en', Intl.PluralRules>> = {};

function formOf(n: number, lang: 'ar' | 'en'): Intl.LDMLPluralRule {
  rules[lang] ??= new Intl.PluralRules(lang);
  return rules[lang].select(n);
}

/** The whole table as one pack a language, with the keys in the same order. */
export function packs(): Record<'ar' | 'en', Record<string, string>> {
  const pack = (lang: 'ar' | 'en') => Object.fromEntries(Object.keys(texts).map((key) => [key, textIn(key, lang)]));
  return { ar: pack('ar'), en: pack('en') };
}
