import type { DownloadRecord, DownloadSource } from '../../../src/platform/endpoints/files';
import { webAddress } from '../../../src/util/address';
import { textOf } from '../../../src/util/text';
import { type Asked, type Feature, get, post } from '../feature';
import { needed, type Reader, readFields, trimmed } from '../fields';
import { forReader } from '../language-of';
import { table } from '../records';
import { Refusal } from '../refusal';
import { acts, askApproval } from './approvals';

/** An administrator allows the download; the account that asked finds it in its log. */
const downloads = table<DownloadRecord & { id: number; askedBy: string }>('downloads');
const PATIENCE_MS = 10_000;

/** Downloads from documented sources, each with an approval of its own. The platform itself is always one of them. */
export function downloadFeatures(documentedHosts: () => string[]): Feature[] {
  const sources = (asked: Asked): DownloadSource[] => [
    {
      host: asked.ownHosts[0] ?? '',
      label: forReader(asked, {
        ar: 'ملفات هذه المنصة المحلية، مثل /local/clip.webm',
        en: 'Files of this local platform, such as /local/clip.webm',
      }),
    },
    ...documentedHosts().map((host) => ({
      host,
      label: forReader(asked, {
        ar: 'مصدر موثّق في صفحة المنصة المحلية',
        en: 'Documented on the local platform’s page',
      }),
    })),
  ];
  return [
    get<{ sources: DownloadSource[] }>('/api/vorla/download-sources', (asked) => ({ sources: sources(asked) })),
    post<{ approvalId: number }>('/api/vorla/downloads/request', async (asked) => {
      const { url, filename } = readFields(asked.body, { url: needed(address), filename: trimmed(120) });
      const { host, pathname } = new URL(url);
      if (![...asked.ownHosts, ...documentedHosts()].includes(host))
        throw new Refusal(403, 'هذا المصدر غير موثّق', 'This source is not documented');
      const name = filename || pathname.split('/').at(-1) || 'file';
      const approval = await askApproval(asked, {
        action: 'browser.download',
        title: forReader(asked, { ar: `تنزيل ${name}`, en: `Download ${name}` }),
        summary: url,
        subject: { url, name, askedBy: asked.account.id },
        byAdministrator: true,
      });
      return { approvalId: approval.id };
    }),
    get<{ downloads: DownloadRecord[] }>('/api/vorla/downloads', ({ everybodys, account }) => ({
      downloads: everybodys(downloads)
        .filter(({ askedBy }) => askedBy === account.id)
        .reverse(),
    })),
  ];
}

acts['browser.download'] = async (asked, { subject }) => {
  const answer = await fetch(textOf(subject.url), { redirect: 'error', signal: AbortSignal.timeout(PATIENCE_MS) });
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  const { byteLength: size } = await answer.arrayBuffer();
  const filename = textOf(subject.name);
  asked.mine(downloads).add({ filename, size, downloadedAt: readableNow(), askedBy: textOf(subject.askedBy) });
  return forReader(asked, {
    ar: `نُزّل ${filename} (${size} بايت)`,
    en: `Downloaded ${filename} (${size} bytes)`,
  });
};

function readableNow(): string {
  return `${new Date().toISOString().slice(0, 16).replace('T', ' ')} UTC`;
}

const address: Reader<string | null> = (value) => webAddress(value, '') ?? null;
