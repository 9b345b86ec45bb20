import { html, nothing } from 'lit-html';
import { currentLang, t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { platformAddress } from '../shell/open-address';
import type { ChatMessage } from '../store/app-state';
import { foreignHost } from '../util/platform-origin';
import { generatedPicture, isPictureData } from './generated-pictures';
import { skillOutcomeText } from './skill-outcomes';

/** The way that the assistant took. It reads in the direction of the page, whatever the language of its steps. */
export function executionPath(steps: string[]) {
  const arrow = currentLang() === 'en' ? ' → ' : ' ← ';
  const path = steps.map((step, place) => [place ? arrow : nothing, mixedText(step)]);
  return html`<p class="meta"><b>${t('executionPath')}</b> ${path}</p>`;
}

/** A picture or a video that was made for the reply, and what it used or did on the way. */
export function replyExtras(message: ChatMessage) {
  const { media, memoryUsedCount, translation } = message;
  if (!media && !memoryUsedCount && !translation) return nothing;
  return html`
    ${media ? generatedMedia(message) : nothing}
    ${memoryUsedCount ? metaLine(`${t('chatMemoryUsed')} (${memoryUsedCount})`) : nothing}
    ${translation?.targetName ? metaLine([`${t('translateModelLabel')} — `, mixedText(translation.targetName)]) : nothing}`;
}

/** Offers to ask for a skill that could have served the request. */
export function skillOffer({ id, skillBuildRequested: requested }: ChatMessage) {
  if (requested) {
    return metaLine(
      `${t(skillOutcomeText(requested.status))}${requested.approvalId ? ` #${requested.approvalId}` : ''}`,
    );
  }
  return html`${metaLine(t('skillBuildOfferNote'))}
    <button class="quiet" data-skill-build=${id}>${t('skillBuildOffer')}</button>`;
}

export function metaLine(content: unknown) {
  return html`<p class="meta">${content}</p>`;
}

function generatedMedia({ id, media }: ChatMessage) {
  if (media?.kind === 'video') {
    const url = platformAddress(media.url);
    if (!url) return nothing;
    // Another site learns of it only when the user plays it.
    const preload = foreignHost(url) ? 'none' : 'metadata';
    return html`<div class="m-attach">
      <video preload=${preload} src=${url} aria-label=${t('chatVideoGenerated')} controls playsinline></video>
    </div>`;
  }
  const artwork = media?.source === 'artwork';
  const source = isPictureData(media?.dataUrl) ? media.dataUrl : generatedPicture(id);
  const name = t(artwork ? 'chatImageArtwork' : 'chatImageGenerated');
  return html`
    ${source ? html`<div class="m-attach"><img src=${source} alt=${name}></div>` : metaLine(t('chatMediaExpired'))}
    ${artwork ? metaLine(name) : nothing}`;
}
