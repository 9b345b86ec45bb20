/*
 * Fills the brief panel of the dock with a form that asks the chat for a brief, the cards of the
 * user's own briefs and a button to write one by hand. The form and a card's do-it button both end
 * in ask, which turns the dock to the chat and hands the text to requestSend. A like alters the
 * record itself before saving and drawing, while a new card goes through addNote.
 */
import { html, nothing } from 'lit-html';
import { ref } from 'lit-html/directives/ref.js';
import { requestSend } from '../chat/composer';
import { arrangedRows, isOlder } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { textField } from '../shell/kit/form-fields';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { leftTyped } from '../shell/kit/left-typed';
import { mixedText } from '../shell/kit/mixed-text';
import { recordForm } from '../shell/kit/record-form';
import { emptyNote, leavingLook, leftNote, rowButton } from '../shell/kit/rows';
import { openAddress } from '../shell/open-address';
import type { BriefItem } from '../store/app-state';
import { state } from '../store/live-state';
import { ownRecords } from '../store/owner';
import { webAddress } from '../util/address';
import { addNote, cardList, dropButton, saveAndDraw } from './device-notes';
import { panels, renderDockPanel, setDock } from './dock';

const written = leftTyped('briefRequest');

const cards = arrangedRows<BriefItem>(renderDockPanel, { isOver: isOlder, list: cardList });

panels.brief.content = () => {
  const items = ownRecords(state.brief);
  return html`
    <form class="form" @submit=${requestBrief} @input=${written.note} ${ref(written.hold)}>
      <div class="field"><span class="box"><input id="briefReqInput" name="topic" dir="auto" autocomplete="off" placeholder=${t('briefRequestPh')}
        aria-label=${t('briefRequestPh')}></span></div>
      <button class="btn main wide">${t('briefRequest')}</button>
    </form>
    ${cards.view(items, itemCard, emptyNote(t('briefEmpty')))}
    <button class="btn wide" @click=${briefForm}>${t('newBrief')}</button>`;
};

function requestBrief(event: Event): void {
  event.preventDefault();
  // The form has a single input, the topic. One of spaces alone is trimmed to an empty string and
  // so asks for today's brief, while ' bread ' asks for a brief about 'bread'.
  const topic = (event.currentTarget as HTMLFormElement).querySelector('input')?.value.trim();
  // The topic is already in hand here, so the kept text can be let go before the chat takes over.
  written.drop();
  ask(topic ? `أرسل لي موجزاً عن: ${topic}` : 'أرسل لي موجز اليوم');
}

function ask(text: string): void {
  // The dock turns to the chat before the text is handed over, and the end of the sending is not
  // waited for.
  setDock('chat');
  void requestSend(text);
}

function itemCard(item: BriefItem, left?: Left) {
  const { title, text, quote, liked, doText, source } = item;
  const like = () => {
    // liked is the value that the card was drawn with, so it takes the redraw after this change
    // for the next tap to turn it back.
    item.liked = !liked;
    saveAndDraw();
  };
  // The source gets a button only where webAddress gives something for it; otherwise a line says
  // that there is none. The do-it button falls back to the title when doText is empty.
  return html`<article class="card ${leavingLook(left)}" aria-label=${title}>
    <b>${mixedText(title)}${leftNote(left)}</b>
    ${text ? html`<p>${mixedText(text)}</p>` : nothing}
    ${quote ? html`<p>«${mixedText(quote)}»</p>` : nothing}
    ${
      webAddress(source, '')
        ? html`<button class="quiet link" aria-label="${t('briefSource')}: ${title}" @click=${() => openAddress(source)}>${t('briefSource')}</button>`
        : html`<p class="meta">${t('briefNoSource')}</p>`
    }
    <div class="buttons start">
      <button
        class="btn small"
        aria-pressed=${String(Boolean(liked))}
        aria-label="${t('briefLike')}: ${title}"
        @click=${like}
      >
        ${icon('like', liked ? 'full' : '')}${t('briefLike')}
      </button>
      ${rowButton(t('briefDoIt'), () => ask(doText || title), { of: title })}
      ${dropButton(state.brief, item, cards.mayLeave)}
    </div>
  </article>`;
}

function briefForm(): void {
  const fields = { brTitle: textField('briefTitlePh', { required: true }), brText: textField('briefTextPh') };
  // A card written by hand has its title as doText too, so its do-it button sends the title.
  recordForm('newBrief', fields, ({ brTitle, brText }) =>
    addNote(state.brief, { title: brTitle, text: brText, quote: '', liked: false, doText: brTitle, at: '' }),
  );
}
