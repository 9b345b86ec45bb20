import { path } from '../../platform/path';
import { messageOf } from '../../platform/platform-error';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { redrawScreen } from '../../shell/screens';
import { type AnyRecord, isRecord, recordsOf } from '../../util/record';
import { asText, textOf } from '../../util/text';
import { type Client, clientOf } from './client';
import { refuseGuest } from './factory-error';
import { isForbidden, isForbiddenKind } from './forbidden-kinds';

export interface LiveInstalledSkill {
  key: string;
  name: string;
  description: string;
  kind: string;
  status: string | null;
  version: string;
}

type LiveInstalledResult =
  | { available: true; installed: LiveInstalledSkill[]; totalListed: number }
  | { available: false; installed: never[]; reason: string };

/** The answer as it came; one that failed says so itself, and replaces what was known. */
interface LiveSkills {
  result: LiveInstalledResult;
  /** The status of every skill that the platform lists, by its key. */
  statuses: Map<string, string | null>;
  /** The key of each, by its description. */
  keys: Map<string, string>;
}

let asked: Promise<LiveSkills> | undefined;
const source = remoteSource(() => asked, redrawScreen);

/** Reads which skills the account has. Never rejects. */
export async function fetchLiveInstalled(platform: unknown): Promise<LiveInstalledResult> {
  const client = clientOf(platform);
  if (!client) return unavailable('لا اتصال بالمنصة');
  const answer = readSkills(client);
  asked = answer;
  await source.load();
  return (await answer).result;
}

export function liveFetched(): boolean {
  return source.reply?.result.available === true;
}

/** Nothing before the skills were read, and "definition-only" for one that the platform doesn't list. */
export function liveStatus(key: string): string | null {
  if (!source.reply || !liveFetched()) return null;
  const { statuses } = source.reply;
  return statuses.has(key) ? (statuses.get(key) ?? null) : 'definition-only';
}

/** The key of the skill that the platform made of a description. */
export function keyOfSkill(description: string): string | undefined {
  return source.reply?.keys.get(description);
}

/** Nothing before they were read. */
export function installedSkills(): LiveInstalledSkill[] | null {
  return liveFetched() ? (source.reply?.result.installed ?? null) : null;
}

export function installedCount(): number {
  return installedSkills()?.length ?? 0;
}

export function isLiveInstalled(key: string): boolean {
  return installedSkills()?.some((skill) => skill.key === key) ?? false;
}

/** Asks for one skill. Who owns the account decides there. */
export async function requestInstall(platform: unknown, key: unknown): Promise<AnyRecord | null> {
  const wanted = textOf(key);
  if (!wanted.trim()) throw new Error('مفتاح المهارة مطلوب');
  if (isForbiddenKind(wanted)) throw new Error('هذه المهارة مستثناة للأبد بقرار المهندس ولا يمكن طلب تثبيتها');
  const client = clientOf(platform);
  if (!client) throw new Error('لا اتصال بالمنصة — لا يمكن إرسال طلب التثبيت');
  refuseGuest();
  return client.api(path`/api/skills/${wanted}/install`, { method: 'POST' });
}

async function readSkills(client: Client): Promise<LiveSkills> {
  try {
    const reply = await client.api<AnyRecord>('/api/skills/');
    if (!isRecord(reply)) throw new Error();
    const listed = recordsOf(reply.skills);
    const allowed = listed.filter((row) => !isForbidden(row));
    return {
      result: { available: true, installed: allowed.flatMap(installedSkill), totalListed: listed.length },
      statuses: new Map(allowed.map((row) => [asText(row.key), textOf(row.status) || null])),
      keys: new Map(allowed.map((row) => [textOf(row.description), asText(row.key)])),
    };
  } catch (error) {
    const result = unavailable(messageOf(error) || 'تعذّر جلب المهارات الحية');
    return { result, statuses: new Map(), keys: new Map() };
  }
}

function unavailable(reason: string): LiveInstalledResult {
  return { available: false, installed: [], reason };
}

function installedSkill(row: AnyRecord): LiveInstalledSkill | [] {
  const status = textOf(row.status);
  const version = textOf(row.installedVersion) || textOf(row.activeVersion);
  if (!version || (status !== 'activated' && status !== 'monitored')) return [];
  return {
    key: asText(row.key),
    name: textOf(row.name),
    description: textOf(row.description),
    kind: textOf(row.kind),
    status,
    version,
  };
}
