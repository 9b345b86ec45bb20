/*
 * Registers three home strips for the user's profession: chips that offer ready prompts, and two
 * strips of idea cards. Each has a source from professionSource, which reads the platform when the
 * conversation is drawn and keeps the first few entries in the current language. Drawing takes
 * what the source holds at that moment, and isOffered decides for both reading and drawing whether
 * a strip has a place at all. A card's text goes to the composer through requestSend, and a
 * dismissal runs through leave, which takes the entry out of the source's reply.
 */
import { html, nothing } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { askChips } from '../chat/ask';
import { cardStrip } from '../chat/cards/card-strip';
import { requestSend } from '../chat/composer';
import { drawHomeStrip, homeStrips } from '../chat/home-strips';
import type { ProfessionIdea } from '../platform/endpoints/profession';
import type { BilingualText } from '../platform/endpoints/records';
import { act } from '../shell/kit/account/act';
import { unlessGone } from '../shell/kit/account/unless-gone';
import { bilingual } from '../shell/kit/bilingual';
import { busy } from '../shell/kit/busy';
import { t } from '../shell/kit/language';
import { mixedText, ownSentence } from '../shell/kit/mixed-text';
import { byId } from '../shell/kit/page';
import { failureNote, loadingSign } from '../shell/kit/remote-view';
import { emptyNote, rowButton } from '../shell/kit/rows';
import type { TextKey } from '../shell/strings';
import { activeConversation } from '../store/conversations';
import { state } from '../store/live-state';
import { isGuest } from '../store/roles';
import { isRecord, recordsOf } from '../util/record';
import { openIdeaBundleSheet } from './idea-bundle';
import { stripSource } from './strip-source';
import { suggestionCard } from './suggestion-card';

/*
 * What the platform has for the user's profession: before the first message of a conversation, and in any once the user
 * has revealed it.
 */

type StripId = 'professionChips' | 'professionIdeas' | 'smallBusinessIdeas';

/** An entry in the language in which it was read. */
interface Entry {
  /**
   * The record as the platform sent it; its id serves for dismissing and for telling entries apart
   * after a new read.
   */
  of: BilingualText;
  text: string;
}

const chips = professionSource('professionChips', 4, async () => {
  const reply = await window.BexaroPlatform?.fetchProfessionActions();
  return isRecord(reply) ? recordsOf(reply.prompts) : null;
});
homeStrips.professionChips = () => {
  // Asked again at drawing, since a reply that was read earlier outlasts the moment at which the
  // strip stops being offered, such as the first message.
  const prompts = isOffered('professionChips') ? chips.reply?.entries : undefined;
  if (!prompts?.length) return undefined;
  return cardStrip({
    id: 'professionChips',
    title: 'moreProfession',
    isPlain: true,
    waiting: 0,
    control: nothing,
    cards: askChips(prompts.map(({ text }) => text)),
  });
};

ideaStrip('professionIdeas', {
  shown: 4,
  read: () => window.BexaroPlatform?.fetchProfessionIdeas(),
  dismiss: (id) => window.BexaroPlatform?.dismissProfessionIdea(id),
  texts: {
    title: 'profIdeasTitle',
    try: 'profIdeasTry',
    dismissed: 'profIdeasDismissed',
    failed: 'profIdeasLoadFailed',
  },
  empty: 'profIdeasEmpty',
  // A tap on the card and the button in it open the same sheet; suggestionCard stops taps within
  // its button row, so the button does not open it twice.
  card: ({ of, text }) => ({
    text: ownSentence(t('profIdeaPromise', { text })),
    lines: [t('profIdeaHow'), t('profIdeaGuarantee')],
    onTap: () => openIdeaBundleSheet(of, text),
    more: rowButton(t('profIdeaBundle'), () => openIdeaBundleSheet(of, text), { of: text }),
  }),
});

ideaStrip('smallBusinessIdeas', {
  shown: 3,
  read: () => window.BexaroPlatform?.fetchSmallBusinessIdeas(),
  dismiss: (id) => window.BexaroPlatform?.dismissSmallBusinessIdea(id),
  texts: { title: 'sbIdeasTitle', try: 'sbIdeasTry', dismissed: 'sbIdeasDismissed', failed: 'sbIdeasLoadFailed' },
  sub: 'sbIdeasSub',
  card: ({ text }) => ({ text: mixedText(text) }),
});

interface IdeaStrip {
  /** So many of the first entries. */
  shown: number;
  /**
   * Gives undefined when the platform object is absent, which the source then treats like an
   * answer that is no record: null.
   */
  read: () => Promise<{ ideas: ProfessionIdea[] } | null> | undefined;
  dismiss: (id: string) => Promise<unknown> | undefined;
  texts: Record<'title' | 'try' | 'dismissed' | 'failed', TextKey>;
  sub?: TextKey;
  /** What the strip says where the user asked for it and there is nothing; without it, it says nothing. */
  empty?: TextKey;
  card: (entry: Entry) => { text: unknown; lines?: string[]; onTap?: () => void; more?: unknown };
}

/**
 * Sets up one strip of idea cards: its source, its busy state and its drawing function. Called
 * once for each strip while the module loads, since stripSource registers listeners that stay.
 */
function ideaStrip(id: StripId, { shown, read, dismiss, texts, sub, empty, card }: IdeaStrip): void {
  const redraw = () => drawHomeStrip(id);
  const task = busy(redraw);
  const source = professionSource(id, shown, async () => {
    const reply = await read();
    return isRecord(reply) ? recordsOf(reply.ideas) : null;
  });

  homeStrips[id] = () => {
    if (!isOffered(id)) return undefined;
    const entries = source.reply?.entries ?? [];
    // A note is for a strip that the user revealed and that has a text for being empty; any other
    // strip without entries is left out altogether.
    const note = empty && isRevealed(id) && entries.length === 0 ? noteFor(empty) : undefined;
    if (entries.length === 0 && !note) return undefined;
    return cardStrip({
      id,
      title: texts.title,
      waiting: 0,
      control: nothing,
      cards: html`<div class="papers">
        ${sub ? html`<p class="meta">${t(sub)}</p>` : nothing}
        ${note ?? repeat(entries, ({ of }) => of.id, ideaCard)}
      </div>`,
    });
  };

  function noteFor(nothingThere: TextKey) {
    // Failure comes first, because the source gives no reply after one and the strip would
    // otherwise show the loading sign without end.
    if (source.hasFailed) return failureNote(t(texts.failed), { load: source.load, redraw });
    return source.reply ? emptyNote(t(nothingThere)) : loadingSign();
  }

  function ideaCard(entry: Entry) {
    // The extra button is taken out of the look, so that it can stand beside the main one in the
    // way on.
    const { more, ...look } = card(entry);
    return suggestionCard({
      id: entry.of.id,
      name: entry.text,
      ...look,
      wayOn: html`${rowButton(t(texts.try), () => requestSend(entry.text), { look: 'main', of: entry.text })}${more}`,
      dismiss: () => void leave(entry),
      isLeaving: task.isRunning(entry),
    });
  }

  async function leave(entry: Entry): Promise<void> {
    await act(task, {
      key: entry,
      // The entry object itself is the key, so only its own card shows as leaving while the
      // request runs.
      send: () => unlessGone(dismiss(entry.of.id)),
      done: texts.dismissed,
      failed: texts.failed,
      after: () => {
        // Takes the card out of the reply already held, without another read. Comparing objects is
        // enough here, as the entry came from that reply.
        if (source.reply) source.reply.entries = source.reply.entries.filter((other) => other !== entry);
      },
      onAccount: {
        read: source.load,
        // Compared by id, because a new read builds new entry objects. Without a reply the
        // comparison gives false, so a failed read does not pass for a dismissal.
        wasMade: () => source.reply?.entries.every(({ of }) => of.id !== entry.of.id) === true,
      },
    });
  }
}

function professionSource(id: StripId, shown: number, read: () => Promise<BilingualText[] | null>) {
  return stripSource({
    id,
    // Joins all professions into one key, so adding or removing one makes the old answer stale;
    // with an empty list the single profession stands in. Undefined keeps the source from asking.
    about: () => (isOffered(id) ? state.professions.join('\n') || state.profession : undefined),
    read: async () => {
      const texts = await read();
      // Cut first and filtered after: with four to show and a blank second entry, three remain and
      // the fifth is not brought in.
      const entries = texts?.slice(0, shown).map((of) => ({ of, text: bilingual(of) }));
      return entries ? { entries: entries.filter(({ text }) => text) } : null;
    },
  });
}

/**
 * Guests and accounts without a profession get nothing, even where the strip is revealed.
 * Otherwise a conversation without messages is enough, and so is the absence of an active one.
 */
function isOffered(id: StripId): boolean {
  if (isGuest() || !state.profession.trim()) return false;
  return isRevealed(id) || !activeConversation()?.messages.length;
}

/**
 * The page element's class is the only record of this, so drawing must leave that class in place.
 */
function isRevealed(id: StripId): boolean {
  return byId(id).classList.contains('clean-revealed');
}
