import type { ConnectionsResponse } from '../../../src/platform/endpoints/connections';
import { isRecord } from '../../../src/util/record';
import { type Asked, type Feature, get, post, remove } from '../feature';
import { needed, readFields, trimmed } from '../fields';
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
  note: string;
  fields: { key: string; options?: string[]; secret?: boolean }[];
  /** The account's data there needs a consent of its own. */
  needsConsent?: boolean;
}

const secret = (key: string) => ({ key, secret: true });

const SERVICES = new Map<string, Service>([
  ['local', { note: 'نموذج يعمل على جهازك أو شبكتك.', fields: [{ key: 'baseUrl' }, { key: 'model' }] }],
  ['models', { note: 'نموذج لغوي يستخدمه المساعد.', fields: [{ key: 'baseUrl' }, { key: 'model' }, secret('apiKey')] }],
  ['search', { note: 'خدمة بحث للمساعد.', fields: [{ key: 'baseUrl' }, secret('apiKey')] }],
  [
    'mcp',
    {
      note: 'خادم أدوات يصل إليه المساعد.',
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
      note: 'لا تُقرأ بياناتك في Google إلا بموافقتك.',
      fields: [{ key: 'clientId' }, secret('clientSecret')],
      needsConsent: true,
    },
  ],
  [
    'meta',
    {
      note: 'تطبيق Meta الذي يصل إلى صفحاتك. يُعدّ الحساب مربوطًا حين تكتب اسمه.',
      fields: [{ key: 'appId' }, secret('appSecret'), { key: 'page' }, { key: 'instagram' }],
    },
  ],
  ['youtube', { note: 'قناتك على YouTube.', fields: [{ key: 'channelId' }], needsConsent: true }],
  ['telegram', { note: 'بوت Telegram للإشعارات والتقارير.', fields: [secret('botToken'), { key: 'chatId' }] }],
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
      note,
      permissions: need ? [need] : [],
      formFields: fields.map((field) => ({ ...field, value: saved[field.key] ?? '' })),
      oauth: consentPath(name, need),
    };
  }),
  post('/api/vorla/assistant/controls/connections/:name', (asked) => {
    const { fields, need } = readFields(asked.body, { fields: (value) => value, need: trimmed(120) });
    connect(asked, asked.param('name'), fields);
    return { reply: 'حُفظت بيانات الربط', oauth: consentPath(asked.param('name'), need) };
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
