/*
 * Draws the usage card from the conversations and notebooks in the state and from the number of
 * installed skills. Everything is counted anew at each drawing, and nothing is stored or fetched.
 */
import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { pairs } from '../../shell/kit/pairs';
import { rooms } from '../../shell/rooms';
import { state } from '../../store/live-state';
import { guarded } from '../../util/guard';

/** What was done on this device, in numbers, whoever of its users did it. */
rooms.usage.content = () => {
  const { conversations, notebooks } = state;
  // Messages in trashed conversations count too, while the number of chats below leaves those out:
  // of three chats with one trashed, it shows 2 but the messages of all three.
  const sent = conversations.flatMap(({ messages }) => messages).filter(({ role }) => role === 'user');
  // A missing BexaroSkills gives undefined, which becomes 0 here instead of being shown as a word.
  const skills = guarded(() => window.BexaroSkills?.installedCount?.()) || 0;
  return html`<section class="card">
    ${pairs([
      { label: t('messagesSent'), value: String(sent.length) },
      { label: t('chatsCount'), value: String(conversations.filter(({ trashed }) => !trashed).length) },
      { label: t('notebooksCount'), value: String(notebooks.length) },
      { label: t('skillsInstalled'), value: String(skills) },
    ])}
    <p class="meta">${t('usageNote')}</p>
  </section>`;
};
