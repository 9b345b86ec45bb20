/*
 * Draws the card in a reply through which the user sets up a connection, and keeps the state of
 * each card between redraws. The state is one mutable object per key: the requests write into it,
 * and the next drawing reads it through `connectionCardOf`. The key travels through the markup as
 * `data-connection-key`, which is how a clicked button finds its card again. Typed values are not
 * part of that state, so whoever saves must read them from the fields.
 */
import { html, nothing } from 'lit-html';
import { anewFor } from '../shell/kit/anew-for';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { listed } from '../shell/kit/row-texts';
import { onAccountChange } from '../store/account';
import type { ChatConnection } from '../store/app-state';
import { PLATFORM_ORIGIN } from '../util/platform-origin';
import { type AnyRecord, recordsOf } from '../util/record';
import { isFilled, isText, textOf, textsOf } from '../util/text';

/** What a card shows beside its title. What is typed lives in its fields alone. */
export interface ConnectionCard {
  /**
   * While true, both the setup and the save button are disabled.
   */
  busy: boolean;
  status: string;
  /** The form as the platform sent it; each of its fields may be missing. */
  form?: AnyRecord;
  /** The path of a page on which Google asks for its consent. */
  oauth?: string;
}

/**
 * The question mark belongs to the prefix: without it, a longer path such as
 * `/api/google/connector` would pass as well.
 */
const CONSENT = '/api/google/connect?';

/**
 * Labels for the field keys that the platform may send. A key that is not listed here is shown as
 * it came.
 */
const labels = new Map([
  ['key', 'معرّف الخادم'],
  ['label', 'اسم الخادم'],
  ['transport', 'نوع الربط'],
  ['script', 'ملف الخادم الموجود'],
  ['url', 'عنوان الخادم المحلي'],
  ['provider', 'مزوّد البحث'],
  ['baseUrl', 'رابط الخدمة'],
  ['model', 'اسم النموذج'],
  ['apiKey', 'مفتاح الواجهة'],
  ['geminiKey', 'مفتاح النموذج'],
  ['clientId', 'معرّف عميل Google'],
  ['clientSecret', 'سر عميل Google'],
  ['appId', 'معرّف تطبيق Meta'],
  ['appSecret', 'سر تطبيق Meta'],
  ['channelId', 'معرّف قناة YouTube'],
  ['botToken', 'رمز البوت'],
  ['webhookSecret', 'سر الويب هوك'],
]);

/** By message and connection; each begins closed. */
const cards = new Map<string, ConnectionCard>();
// A request that is still under way keeps its old card object, but that is no longer in the map,
// so its late writes reach no card of the next account.
onAccountChange(() => cards.clear());

/**
 * Stores the blank card at once, so that drawing and request share one object. Were it only
 * returned, a change made to it would be lost at the next redraw.
 */
export function connectionCardOf(key: string): ConnectionCard {
  const card = cards.get(key) ?? { busy: false, status: '' };
  cards.set(key, card);
  return card;
}

export function connectionCard(messageId: string, { name, title, need }: ChatConnection) {
  const key = `${messageId} ${name} ${need}`;
  const { busy, status, form, oauth } = connectionCardOf(key);
  return html`<div
    class="connect-card connection-card"
    role="group"
    aria-label=${title}
    data-connection-key=${key}
    data-connection-name=${name}
    data-connection-need=${need}
  >
    <b>${mixedText(title)}</b>
    <button class="connect-btn ${form ? 'secondary' : ''}" data-open-connection ?disabled=${busy}>${t('connectionSetupBtn')}</button>
    <div data-connection-body>
      ${form ? anewFor(form, connectionForm(form, busy)) : nothing}
      ${oauth ? googleButton(oauth) : nothing}
    </div>
    <p class="m-meta meta" role="status">${status}</p>
  </div>`;
}

/** The page that a reply names for Google's consent, and no other. */
export function consentPath(reply: AnyRecord | null): string | undefined {
  // An absent, non-text or different address gives undefined, and then the card has no Google
  // button.
  return isText(reply?.oauth) && reply.oauth.startsWith(CONSENT) ? reply.oauth : undefined;
}

function connectionForm({ note, permissions, formFields }: AnyRecord, busy: boolean) {
  const asked = Array.isArray(permissions) ? permissions.filter(isFilled) : [];
  // A field without a key is dropped, as its value could not be sent under any name. When none is
  // left, the save button goes too.
  const fields = recordsOf(formFields).filter(({ key }) => isFilled(key));
  return html`
    ${isFilled(note) ? html`<p class="m-meta meta">${mixedText(note)}</p>` : nothing}
    ${asked.length ? html`<p class="m-meta meta">${t('connectionPermissions')}: ${listed(asked)}</p>` : nothing}
    ${fields.map(connectionField)}
    ${fields.length ? html`<button class="connect-btn" data-save-connection ?disabled=${busy}>${t('connectionSaveBtn')}</button>` : nothing}`;
}

/**
 * Options win over `secret`: a field with both becomes a list. A secret's `value` is never written
 * into the markup, even when the platform sends one; the field starts empty with a placeholder.
 */
function connectionField({ key, value, options, secret }: AnyRecord) {
  const name = textOf(key);
  const choices = textsOf(options);
  return html`<label class="connection-field">
    <span>${mixedText(labels.get(name) ?? name)}</span>
    ${
      choices.length
        ? html`<select dir="ltr" data-connection-field=${name}>
            ${choices.map((choice) => html`<option value=${choice} ?selected=${choice === textOf(value)}>${choice || '—'}</option>`)}
          </select>`
        : secret
          ? html`<input
              type="password"
              dir="ltr"
              autocomplete="new-password"
              placeholder=${t('connectionSecretKeep')}
              data-connection-field=${name}
              data-connection-secret
            >`
          : html`<input type="text" dir="ltr" autocomplete="off" value=${textOf(value)} data-connection-field=${name}>`
    }
  </label>`;
}

/**
 * The empty need is deliberate for `openConnectAction`: it skips the platform client's own Google
 * call there, and the address is opened as it stands.
 */
function googleButton(path: string) {
  return html`<button class="connect-btn secondary" data-connect-url=${PLATFORM_ORIGIN + path} data-connect-need="">
    ${t('connectionGoogleBtn')}
  </button>`;
}
