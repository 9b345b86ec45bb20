/** Opens the device's mail app with a new message, whose recipient the user chooses there. */
export function mailLink(subject: string, body: string): string {
  return `mailto:?subject=${encoded(subject)}&body=${encoded(body)}`;
}

/** Half of a character, as a cut may have left it, has no place in an address. */
function encoded(text: string): string {
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd'));
}
