import { messageOf } from '../../platform/platform-error';
import { isGuest } from '../../store/roles';
import { isNumber } from '../../util/number';
import { isRecord } from '../../util/record';
import { textOf } from '../../util/text';

type Code = 'factory-not-published' | 'factory-admin-only' | 'not-signed-in' | 'factory-error' | 'no-platform';

/** Why the factory did not do what it was asked; the message may be shown as it stands. */
export class FactoryError extends Error {
  constructor(
    readonly factoryCode: Code,
    message: string,
    /** The status of a refusal; without one no answer came. */
    readonly status?: number,
    /** The platform's own words. */
    readonly causeMessage?: string,
  ) {
    super(message);
  }

  /** The request went out, and nobody knows what became of it. */
  get isUnanswered(): boolean {
    return this.factoryCode === 'factory-error' && !this.status;
  }
}

export function describeFactoryError(error: unknown): { code: Code; message: string } {
  const status = statusOf(error);
  const message = ownWords(error);
  if (status === 404 || /404|not found/i.test(message)) {
    return { code: 'factory-not-published', message: 'المصنع غير منشور على المنصة بعد (404) — الطلب لم يُرسَل' };
  }
  if (status === 403 || message.includes('real_factory_admin_only')) {
    return { code: 'factory-admin-only', message: 'مصنع المهارات للأدمن فقط (factory_scope) — الطلب لم يُرسَل' };
  }
  if (status === 401) return { code: 'not-signed-in', message: 'سجّل الدخول أولاً — الطلب لم يُرسَل' };
  return { code: 'factory-error', message: message || 'تعذّر الوصول إلى المصنع' };
}

export function factoryError(error: unknown): FactoryError {
  const { code, message } = describeFactoryError(error);
  return new FactoryError(code, message, statusOf(error), ownWords(error));
}

/** A guest has no account for which the platform could build or install anything, so nothing goes out. */
export function refuseGuest(): void {
  if (isGuest()) throw factoryError({ status: 401 });
}

/** A tool that stands in for the platform client may reject with a plain record. */
function ownWords(error: unknown): string {
  return isRecord(error) ? textOf(error.message) : messageOf(error);
}

function statusOf(error: unknown): number | undefined {
  return isRecord(error) && isNumber(error.status) ? error.status : undefined;
}
