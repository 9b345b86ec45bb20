import { formCard } from '../kit/form-card';
import { t } from '../kit/language';
import { redrawScreen } from '../screens';
import { loginEmailRegisterFlow } from './by-email';

type Part = 'form' | 'send' | 'status' | 'name' | 'email' | 'password' | 'businessName';

/** The form that opens an account. Each place that holds one names its parts. */
export function registerForm(ids: Record<Part, string>) {
  return formCard({
    ids,
    texts: { send: 'register', sending: 'registerCreating' },
    fields: () => [
      {
        id: ids.name,
        name: 'name',
        label: t('yourName'),
        autocomplete: 'name',
        placeholder: t('namePh'),
        hint: t('nameFormatHint'),
      },
      {
        id: ids.email,
        name: 'email',
        label: t('email'),
        type: 'email',
        autocomplete: 'email',
        placeholder: t('emailPh'),
        hint: t('emailFormatHint'),
      },
      {
        id: ids.password,
        name: 'password',
        label: t('password'),
        type: 'password',
        autocomplete: 'new-password',
        placeholder: t('passwordPh'),
      },
      {
        id: ids.businessName,
        name: 'businessName',
        label: `${t('businessName')} *`,
        autocomplete: 'organization',
        placeholder: t('businessNamePh'),
        hint: t('businessNameHint'),
      },
    ],
    send: loginEmailRegisterFlow,
    redraw: redrawScreen,
  });
}
