import type { DownloadRecord, DownloadSource } from '../../../src/platform/endpoints/files';
import { webAddress } from '../../../src/util/address';
import { textOf } from '../../../src/util/text';
import { type Feature, get, post } from '../feature';
import { needed, type Reader, readFields, trimmed } from '../fields';
import { table } from '../records';
import { Refusal } from '../refusal';
import { acts, askApproval } from './approvals';

const downloads = table<DownloadRecord & { id: number }>('downloads');
const PATIENCE_MS = 10_000;

/** Downloads from documented sources, each with an approval of its own. The only source here is the platform itself. */
export const downloadFeatures: Feature[] = [
  get<{ sources: DownloadSource[] }>('/api/vorla/download-sources', ({ origin }) => ({
    sources: [{ host: new URL(origin).host, label: 'ملفات هذه المنصة المحلية، مثل /local/clip.webm' }],
  })),
  post<{ approvalId: number }>('/api/vorla/downloads/request', async (asked) => {
    const { url, filename } = readFields(asked.body, { url: needed(address), filename: trimmed(120) });
    if (new URL(url).origin !== asked.origin) throw new Refusal(403, 'هذا المصدر غير موثّق');
    const name = filename || new URL(url).pathname.split('/').at(-1) || 'file';
    const approval = await askApproval(asked, {
      action: 'file.download',
      title: `تنزيل ${name}`,
      summary: url,
      subject: { url, name },
    });
    return { approvalId: approval.id };
  }),
  get<{ downloads: DownloadRecord[] }>('/api/vorla/downloads', ({ mine }) => ({
    downloads: mine(downloads).all().reverse(),
  })),
];

acts['file.download'] = async ({ mine }, { subject }) => {
  const answer = await fetch(textOf(subject.url), { redirect: 'error', signal: AbortSignal.timeout(PATIENCE_MS) });
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  const { byteLength: size } = await answer.arrayBuffer();
  const filename = textOf(subject.name);
  mine(downloads).add({ filename, size, downloadedAt: new Date().toISOString() });
  return `نُزّل ${filename} (${size} بايت)`;
};

const address: Reader<string | null> = (value) => webAddress(value, '') ?? null;
