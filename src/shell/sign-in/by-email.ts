import { accountMark } from '../../store/account';
import { canUseApp } from '../../store/roles';
import { typedEmail, withPlainDomain } from '../../util/email';
import { typedCode } from '../../util/number';
import { isRecord } from '../../util/record';
import { safeErrMsg } from '../kit/failure-text';
import type { FormAnswer } from '../kit/form-card';
import { t } from '../kit/language';
import { toast } from '../kit/toast';
import type { TextKey } from '../strings';
import { validateProfileEmail, validateProfileName } from './field-rules';

/** The platform takes no shorter one for a new account. */
const PASSWORD_MIN = 8;

type FieldName = 'name' | 'email' | 'password' | 'totp' | 'businessName';

/** Opens a session. The platform client then tells the app who has signed in. */
export async function loginEmailSigninFlow(typed: FormData): Promise<FormAnswer> {
  const address = read(typed, 'email').trim();
  const email = typedEmail(address);
  const password = read(typed, 'password');
  if (!email || !password) return refusal('loginMissing', email ? 'password' : 'email');
  const wrongEmail = validateProfileEmail(email);
  if (wrongEmail) return refusal(wrongEmail, 'email');
  const platform = window.BexaroPlatform;
  if (!platform) return refusal('loginUnavailable');
  const sameAccount = accountMark();
  const code = typedCode(read(typed, 'totp'));
  const login = (name: string) => platform.login(name, password, code);
  // There are accounts under an address as it was once pasted, with signs that nobody sees or means.
  const pasted = withPlainDomain(address);
  const mayBePasted = (error: unknown) => pasted !== email && isRefusedWith(401, error);
  try {
    const { role } = await login(email).catch((error) => {
      if (mayBePasted(error)) return login(pasted);
      throw error;
    });
    if (!role || canUseApp(role)) return { ok: true, text: () => t('loginSuccess') };
    // With it the account has left whose session had ended here, and the form forgets what it has to say.
    if (!sameAccount()) toast(t('accountNotForApp'));
    return refusal('accountNotForApp');
  } catch (error) {
    const answer = failure(error, SIGN_IN_REFUSALS, 'loginFailed');
    if (!isRefusedWith(401, error)) return answer;
    // The platform answers the same where only the code is missing or wrong.
    const ofCode = () => t(code ? 'loginWrongCode' : 'loginNeedsCode');
    return { ...answer, text: () => `${answer.text()} ${ofCode()}`, field: code ? 'totp' : 'password' };
  }
}

/** Opens an account, and with it a session. */
export async function loginEmailRegisterFlow(typed: FormData): Promise<FormAnswer> {
  const name = read(typed, 'name').trim();
  const email = typedEmail(read(typed, 'email'));
  const password = read(typed, 'password');
  const businessName = read(typed, 'businessName').trim();
  const wrongName = validateProfileName(name);
  if (wrongName) return refusal(wrongName, 'name');
  const wrongEmail = validateProfileEmail(email);
  if (wrongEmail) return refusal(wrongEmail, 'email');
  if (!password) return refusal('registerMissing', 'password');
  if (!businessName) return refusal('businessNameRequired', 'businessName');
  const platform = window.BexaroPlatform;
  if (!platform) return refusal('registerFailed');
  try {
    await platform.register(name, email, password, businessName);
    toast(t('accountCreated'));
    return { ok: true, text: () => t('registerSuccess') };
  } catch (error) {
    const isTooShort = isRefusedWith(400, error) && password.length < PASSWORD_MIN;
    if (isTooShort) return refusal('passwordTooShort', 'password');
    return failure(error, REGISTER_REFUSALS, 'registerFailed');
  }
}

/** What the platform means by the status of its refusal. */
type Refusals = ReadonlyMap<unknown, TextKey>;

const SIGN_IN_REFUSALS: Refusals = new Map([
  [401, 'loginWrong'],
  [423, 'loginLocked'],
  [412, 'loginNeedVerification'],
  [429, 'loginRateLimited'],
]);

const REGISTER_REFUSALS: Refusals = new Map([
  [409, 'registerConflict'],
  [400, 'registerInvalid'],
  [429, 'registerRateLimited'],
]);

function read(typed: FormData, name: FieldName): string {
  return String(typed.get(name) ?? '');
}

function refusal(key: TextKey, field?: FieldName): FormAnswer {
  return { ok: false, text: () => t(key), ...(field && { field }) };
}

function isRefusedWith(status: number, error: unknown): boolean {
  return isRecord(error) && error.status === status;
}

function failure(error: unknown, refusals: Refusals, fallback: TextKey): FormAnswer {
  const { status, timeout } = isRecord(error) ? error : {};
  const key = refusals.get(status) ?? (timeout ? 'bridgeTimeout' : undefined);
  return key ? refusal(key) : { ok: false, text: () => safeErrMsg(error, fallback) };
}
