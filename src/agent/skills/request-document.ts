import { asText, isText } from '../../util/text';
import { isForbiddenKind } from './forbidden-kinds';

export const DESCRIPTION_LENGTH = 2000;

/** What somebody asks the factory for. */
export interface SkillRequest {
  description?: unknown;
  kindHint?: unknown;
  inputs?: unknown;
  outputs?: unknown;
  tools?: unknown;
  permissions?: unknown;
}

/** The request in order. It is no skill, and nothing of it runs. */
export function buildSpec({ description, kindHint, inputs, outputs, tools, permissions }: SkillRequest) {
  const kind = asText(kindHint).trim();
  return {
    description: checkedDescription(description, kind),
    kindHint: kind || null,
    inputs: textList(inputs),
    outputs: textList(outputs),
    tools: textList(tools),
    permissions: textList(permissions),
    specKind: 'request-only' as const,
  };
}

export function isTooShort(description: unknown): boolean {
  return asText(description).trim().length < 10;
}

/** The trimmed description of a request that may be made; fails for any other. */
export function checkedDescription(description: unknown, kindHint: unknown): string {
  const text = asText(description).trim();
  if (isTooShort(text)) throw new Error('الوصف قصير — اكتب 10 أحرف على الأقل');
  if (text.length > DESCRIPTION_LENGTH) throw new Error('الوصف طويل — 2000 حرف كحد أقصى');
  if (isForbiddenKind(kindHint)) throw new Error('هذا النوع مستثنى للأبد بقرار المهندس ولا يمكن طلبه');
  return text;
}

function textList(value: unknown): string[] {
  const entries: unknown[] = Array.isArray(value) ? value : asText(value).split(/[,،\r\n]+/);
  return entries
    .filter(isText)
    .map((entry) => entry.trim())
    .filter(Boolean);
}
