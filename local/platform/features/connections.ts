import type { ConnectionsResponse } from '../../../src/platform/endpoints/connections';
import type { Lang } from '../../../src/store/app-state';
import { isRecord } from '../../../src/util/record';
import { type Asked, type Feature, get, post, remove } from '../feature';
import { needed, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';

/** What the account saved to reach an outside service. Of a secret only its end is kept: nothing here needs more. */
export interface Connection {
  id: number;
  service: string;
  fields: Record<string, string>;
  hint: string;
  updatedAt: string;
}

interface Service {
  note: Record<Lang, string>;
  fields: { key: string; options?: string[]; secret?: boolean }[];
  /** The account's data there needs a consent of its own. */
  needsConsent?: boolean;
}

const secret = (key: string) => ({ key, secret: true });

const SERVICES = new Map<string, Service>([
  [
    'local',
    {
      note: { ar: 'نموذج يعمل على جهازك أو شبكتك.', en: 'A model that runs on your device or in your network.' },
      fields: [{ key: 'baseUrl' }, { key: 'model' }],
    },
  ],
  [
    'models',
    {
      note: { ar: 'نموذج لغوي يستخدمه المساعد.', en: 'A language model that the assistant uses.' },
      fields: [{ key: 'baseUrl' }, { key: 'model' }, secret('apiKey')],
    },
  ],
  [
    'search',
    {
      note: { ar: 'خدمة بحث للمساعد.', en: 'A search service for the assistant.' },
      fields: [{ key: 'baseUrl' }, secret('apiKey')],
    },
  ],
  [
    'mcp',
    {
      note: { ar: 'خادم أدوات يصل إليه المساعد.', en: 'A tool server that the assistant can reach.' },
      fields: [
        { key: 'key' },
        { key: 'label' },
        { key: 'transport', options: ['', 'script', 'url'] },
        { key: 'script' },
        { key: 'url' },
      ],
    },
  ],
  [
    'google',
    {
      note: { ar: 'لا تُقرأ بياناتك في Google إلا بموافقتك.', en: 'Your data in Google is read only if you agree.' },
      fields: [{ key: 'clientId' }, secret('clientSecret')],
      needsConsent: true,
    },
  ],
  [
    'meta',
    {
      note: {
        ar: 'تطبيق Meta الذي يصل إلى صفحاتك. يُعدّ الحساب مربوطًا حين تكتب اسمه.',
        en: 'The Meta app that reaches your pages. The account counts as linked once you write its name.',
      },
      fields: [{ key: 'appId' }, secret('appSecret'), { key: 'page' }, { key: 'instagram' }],
    },
  ],
  [
    'youtube',
    {
      note: { ar: 'قناتك على YouTube.', en: 'Your channel on YouTube.' },
      fields: [{ key: 'channelId' }],
      needsConsent: true,
    },
  ],
  [
    'telegram',
    {
      note: { ar: 'بوت Telegram للإشعارات والتقارير.', en: 'A Telegram bot for notices and reports.' },
      fields: [secret('botToken'), { key: 'chatId' }],
    },
  ],
]);

const connections = table<Connection>('connections');
const connectTasks = table<{ id: number; provider: string }>('connect-tasks');

/** The outside services that the account is linked with. No reply holds a secret. */
export const connectionFeatures: Feature[] = [
  get('/api/vorla/assistant/controls/connections/:name', (asked) => {
    const name = asked.param('name');
    const { note, fields } = serviceCalled(name);
    const saved = connectionTo(asked, name)?.fields ?? {};
    const need = asked.query.get('need') ?? '';
    return {
      note: forReader(asked, note),
      permissions: need ? [need] : [],
      formFields: fields.map((field) => ({ ...field, value: saved[field.key] ?? '' })),
      oauth: consentPath(name, need),
    };
  }),
  post('/api/vorla/assistant/controls/connections/:name', (asked) => {
    const { fields, need } = readFields(asked.body, { fields: (value) => value, need: trimmed(120) });
    connect(asked, asked.param('name'), fields);
    const reply = forReader(asked, { ar: 'حُفظت بيانات الربط', en: 'The connection is saved' });
    return { reply, oauth: consentPath(asked.param('name'), need) };
  }),

  get<ConnectionsResponse>('/api/connections', (asked) => {
    if (asked.account.role === 'admin')
      throw new Refusal(403, 'هذه القائمة متاحة في حسابات العملاء فقط', 'Only clients’ accounts have this list');
    const saved = connectionTo(asked, 'telegram') ?? null;
    const telegram = { provider: 'telegram', label: 'Telegram', connected: saved !== null, saved };
    return { providers: [{ ...telegram, savedAt: saved?.updatedAt ?? null }] };
  }),
  remove('/api/connections/:provider', (asked) =>
    asked.mine(connections).remove(connectionTo(asked, asked.param('provider'))?.id),
  ),
  post<{ task: { id: number } }>('/api/tasks/connect', ({ mine, body }) => {
    const { provider } = readFields(body, { provider: needed(trimmed(60)) });
    serviceCalled(provider);
    return { task: mine(connectTasks).add({ provider }) };
  }),
  post('/api/tasks/:id/connect', (asked) => {
    const { id, provider } = asked.mine(connectTasks).get(asked.param('id'));
    const { values } = readFields(asked.body, { values: (value) => value });
    connect(asked, provider, values);
    asked.mine(connectTasks).remove(id);
    return {};
  }),
];

export function connectionTo({ mine }: Pick<Asked, 'mine'>, service: string): Connection | undefined {
  return mine(connections)
    .all()
    .find((connection) => connection.service === service);
}

/** Keeps what was filled in. An empty secret leaves the saved one as it is. */
function connect(asked: Asked, name: string, given: unknown): void {
  const service = serviceCalled(name);
  const values = readFields(
    isRecord(given) ? given : {},
    Object.fromEntries(service.fields.map(({ key }) => [key, trimmed(500)])),
  );
  const earlier = connectionTo(asked, name);
  const secrets = service.fields.filter((field) => field.secret).map(({ key }) => values[key] ?? '');
  const hint = secrets.join('').slice(-4) || earlier?.hint || '';
  if (secrets.length && !hint) throw new Refusal(400, 'الرمز السري مطلوب', 'The secret is required');
  const open = service.fields.flatMap(({ key, secret }) => (!secret && values[key] ? [[key, values[key]]] : []));
  const saved = { service: name, hint, fields: Object.fromEntries(open), updatedAt: new Date().toISOString() };
  if (earlier) Object.assign(earlier, saved);
  else asked.mine(connections).add(saved);
}

function serviceCalled(name: string): Service {
  const service = SERVICES.get(name);
  if (!service) throw new Refusal(404, 'لا خدمة بهذا الاسم', 'There is no service of this name');
  return service;
}

function consentPath(name: string, need: string): string | undefined {
  return need && serviceCalled(name).needsConsent ? `/api/google/connect?need=${encodeURIComponent(need)}` : undefined;
}
