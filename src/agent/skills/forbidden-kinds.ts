/*
 * Lists the forbidden kinds and tests a kind, or a record by its kind, against them; what isn't a
 * record counts as not forbidden.
 */
import { isRecord } from '../../util/record';
import { asText } from '../../util/text';

/** Kinds of skills that nobody may define, ask for or install. */
export const FORBIDDEN_KINDS = {
  'data-export': '#89 تصدير البيانات',
  'speaker-identification': '#95 تمييز الأصوات',
  'domain-hosting-link': '#102 ربط الدومين والاستضافة',
  'hosting-setup': '#102 ربط الدومين والاستضافة (kind مرادف في المصنع)',
} as const;

export function isForbiddenKind(kind: unknown): boolean {
  // Own keys only, so a kind named "constructor" isn't matched by inheritance.
  return Object.hasOwn(FORBIDDEN_KINDS, asText(kind));
}

export function isForbidden(record: unknown): boolean {
  return isRecord(record) && isForbiddenKind(record.kind);
}
