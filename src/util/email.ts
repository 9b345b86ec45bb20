import { typedFigures } from './number';

/** The address in a text as people type or paste it. A mark around it belongs to the sentence that it came from. */
export function typedEmail(typed: string): string {
  return withPlainDomain(typedFigures(typed).replace(/^[<([{"'«“]+|[^\p{L}\p{M}\p{N}]+$/gu, ''));
}

/** An address under which accounts are known: a domain in other letters than Latin ones has a plain form for that. */
export function withPlainDomain(address: string): string {
  const domain = address.slice(address.lastIndexOf('@') + 1);
  if (!/\P{ASCII}/u.test(domain)) return address;
  try {
    return address.replace(domain, new URL(`http://${domain}`).hostname);
  } catch {
    return address;
  }
}
