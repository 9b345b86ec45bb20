import { asText } from '../../util/text';

/** How far the factory has come with a skill. */
export const FACTORY_STAGE_LABELS = {
  requested: 'طُلبت',
  analyzed: 'حُلّلت',
  designed: 'صُمّمت',
  generating: 'تُبنى',
  built: 'بُنيت',
  scanned: 'فُحصت',
  sandbox_tested: 'اختُبرت في الصندوق',
  review: 'قيد المراجعة',
  approved: 'اعتُمدت',
  registered: 'سُجّلت',
  executed: 'نُفّذت',
  failed: 'فشلت',
  disabled: 'معطّلة',
} as const;

/** What a skill is to the account: a definition, a tested skill, one that waits, or an installed one. */
export const SKILL_STATUS_LABELS = {
  proposed: 'مقترحة — غير مثبتة',
  draft: 'مسودة — غير مثبتة',
  validation: 'قيد التحقق — غير مثبتة',
  tested: 'مختبرة — بانتظار موافقة',
  pending_approval: 'بانتظار موافقة — غير مثبتة',
  approved: 'معتمدة — غير مثبتة',
  activated: 'مفعّلة حياً',
  monitored: 'مفعّلة حياً (مراقَبة)',
  disabled: 'معطّلة',
  rolled_back: 'مُرجعة',
} as const;

export const stageLabel = (stage: unknown) => label(FACTORY_STAGE_LABELS, stage);
export const skillStatusLabel = (status: unknown) => label(SKILL_STATUS_LABELS, status);

function label(labels: Record<string, string>, value: unknown): string {
  const name = asText(value);
  return (Object.hasOwn(labels, name) ? labels[name] : name) || 'غير معروفة';
}
