import { webAddress } from '../util/address';
import { foreignHost, PLATFORM_ORIGIN } from '../util/platform-origin';

/** A link in a reply that asks the user to connect an account or to grant a permission. */
export interface ConnectAction {
  /** The permission that it names; empty for none. */
  need: string;
  url: string;
  /** Where it leads, unless that is the platform: a foreign link must not look like an official one. */
  host?: string;
}

/** Ends a link in a sentence, and is no part of it. */
const SENTENCE_MARKS = '.,،؛:!?؟)]}';
const LINK_END = /\]\(([^)\s]{1,1000})\)/g;
/** A path is a link only where a word could begin. */
const RAW_LINK = /(?:https?:\/\/|(?<![^\s([{"'«“])\/)[^\s<>"']+/g;

/** Takes the connect links out of a text. A text without any comes back as it was. */
export function extractConnectActions(text: string): { text: string; actions: ConnectAction[] } {
  const actions = new Map<string, ConnectAction>();
  const take = (link: string): boolean => {
    const action = connectAction(link);
    if (action && !actions.has(action.url)) actions.set(action.url, action);
    return action !== undefined;
  };
  const rest = withoutMarkdownLinks(text, take).replace(RAW_LINK, (run) => {
    const link = withoutEnd(run, SENTENCE_MARKS);
    return take(link) ? run.slice(link.length) : run;
  });
  return actions.size ? { text: tidied(rest), actions: [...actions.values()] } : { text, actions: [] };
}

export function isConnectUrl(url: string): boolean {
  return /(?:^|\/)(?:connect|oauth|authorize)(?:[/?#]|$)|[?&]need=/i.test(url);
}

/** Looks for the end of each `[label](link)` first: from their beginnings, a long text could be read again and again. */
function withoutMarkdownLinks(text: string, take: (link: string) => boolean): string {
  let rest = '';
  let done = 0;
  for (const { 0: end, 1: link = '', index } of text.matchAll(LINK_END)) {
    const start = text.indexOf('[', Math.max(done, text.lastIndexOf(']', index - 1) + 1));
    if (start < 0 || start >= index || !take(link)) continue;
    rest += text.slice(done, start);
    done = index + end.length;
  }
  return rest + text.slice(done);
}

function connectAction(link: string): ConnectAction | undefined {
  const trimmed = withoutEnd(link, `${SENTENCE_MARKS}>"'`);
  if (!trimmed || !isConnectUrl(trimmed)) return undefined;
  const url = /^https?:\/\//i.test(trimmed)
    ? trimmed
    : `${PLATFORM_ORIGIN}${trimmed.startsWith('/') ? '' : '/'}${trimmed}`;
  const address = webAddress(url, PLATFORM_ORIGIN);
  const host = address ? foreignHost(address) : url;
  return { need: needOf(trimmed), url, ...(host && { host }) };
}

function needOf(link: string): string {
  const need = /[?&]need=([^&#\s]*)/i.exec(link)?.[1] ?? '';
  try {
    return decodeURIComponent(need);
  } catch {
    return need;
  }
}

function withoutEnd(text: string, marks: string): string {
  let end = text.length;
  while (end > 0 && marks.includes(text.charAt(end - 1))) end--;
  return text.slice(0, end);
}

/** Closes the gaps that the links left. Each pattern begins where its white space does, so that a long text stays quick. */
function tidied(text: string): string {
  return text
    .replace(/(?:^|(?<!\s)\s+)(?:أو\s+)?من(?=\s*[.،؛:!?؟])/g, '')
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/(?<!\s)\s+(?=[.،؛:!?؟])/g, '')
    .replace(/[ \t]$/gm, '')
    .trim();
}
