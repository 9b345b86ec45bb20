/**
 * Pictures that a model made for a message. They can be larger than everything else together, so they live as long as
 * the page and are never saved.
 */
const pictures = new Map<string, string>();

export function keepGeneratedPicture(messageId: string, dataUrl: string): void {
  pictures.set(messageId, dataUrl);
}

export function generatedPicture(messageId: string): string | undefined {
  return pictures.get(messageId);
}
