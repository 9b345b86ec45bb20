import type { ChatAttachmentRef } from '../src/platform/chat-turn';
import { platformOrigin } from './platform-origin';

/** What a language model makes out of a photo, it makes out at this size. */
const LONGER_SIDE = 1024;

/**
 * Leaves a small picture of each uploaded photo beside it, for a language model to see. Phones upload photos as they were
 * taken: large, and for some servers lying on their side.
 */
export async function leavePictures(files: ChatAttachmentRef[]): Promise<void> {
  for (const { mime, url } of files) {
    // The question goes without the one that can't be drawn.
    if (mime.startsWith('image/')) await leavePicture(platformOrigin() + url).catch(() => {});
  }
}

async function leavePicture(url: string): Promise<void> {
  const photo = new Image();
  photo.src = url;
  await photo.decode();
  const scale = Math.min(1, LONGER_SIDE / Math.max(photo.naturalWidth, photo.naturalHeight));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(photo.naturalWidth * scale);
  canvas.height = Math.round(photo.naturalHeight * scale);
  const drawing = canvas.getContext('2d');
  if (!drawing) return;
  // What lets the ground through would turn black.
  drawing.fillStyle = 'white';
  drawing.fillRect(0, 0, canvas.width, canvas.height);
  drawing.drawImage(photo, 0, 0, canvas.width, canvas.height);
  const body = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.85));
  await fetch(`${url}/picture`, { method: 'PUT', body });
}
