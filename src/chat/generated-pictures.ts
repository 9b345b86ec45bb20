import { isText } from '../util/text';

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

/** The picture itself. From any other address its owner would learn what the assistant wrote into it. */
export function isPictureData(value: unknown): value is string {
  return isText(value) && value.startsWith('data:image/');
}
