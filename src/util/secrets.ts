/**
 * A text without a secret that somebody typed, as the refusal of a request may repeat it. Of a bot's token, which holds
 * its number and its key, neither the key alone.
 */
export function withoutSecret(text: string, typed: string): string {
  const secret = typed.trim();
  const [, key = ''] = secret.split(':');
  return [encodeURIComponent(secret), secret, key]
    .filter(Boolean)
    .reduce((rest, part) => rest.replaceAll(part, '…'), text);
}
