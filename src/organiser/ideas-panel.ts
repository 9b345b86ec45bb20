import { html, nothing } from 'lit-html';
import { requestSend } from '../chat/composer';
import { arrangedRows, isOlder } from '../shell/kit/arranged-rows';
import type { Left } from '../shell/kit/arrangement';
import { textField } from '../shell/kit/form-fields';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { recordForm } from '../shell/kit/record-form';
import { emptyNote, leavingLook, leftNote, rowButton } from '../shell/kit/rows';
import type { Idea } from '../store/app-state';
import { state } from '../store/live-state';
import { ownRecords } from '../store/owner';
import { addNote, cardList, dropButton } from './device-notes';
import { panels, renderDockPanel, setDock } from './dock';

const cards = arrangedRows<Idea>(renderDockPanel, { isOver: isOlder, list: cardList });

panels.ideas.content = () => {
  const ideas = ownRecords(state.ideas);
  return html`
    ${cards.view(ideas, ideaCard, emptyNote(t('ideasEmpty')))}
    <button class="btn main wide" @click=${ideaForm}>${t('newIdea')}</button>`;
};

function ideaCard(idea: Idea, left?: Left) {
  const { title, desc } = idea;
  const run = () => {
    setDock('chat');
    void requestSend(desc ? `${title} — ${desc}` : title);
  };
  return html`<article class="card ${leavingLook(left)}" aria-label=${title}>
    <b>${mixedText(title)}${leftNote(left)}</b>
    ${desc ? html`<p class="meta">${mixedText(desc)}</p>` : nothing}
    <div class="buttons start">
      ${rowButton(t('ideaRun'), run, { of: title })}
      ${dropButton(state.ideas, idea, cards.mayLeave)}
    </div>
  </article>`;
}

function ideaForm(): void {
  const fields = { idTitle: textField('ideaTitlePh', { required: true }), idDesc: textField('ideaDescPh') };
  recordForm('newIdea', fields, ({ idTitle, idDesc }) =>
    addNote(state.ideas, { icon: 'bulb', title: idTitle, desc: idDesc }),
  );
}
