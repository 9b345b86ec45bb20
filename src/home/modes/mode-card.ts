/*
 * Chooses the card for the user's mode and turns its forms, chips and buttons into chat requests
 * or ways to other screens. `modeCard` calls the entry for the mode at each drawing, so chips
 * follow the actions that the modes hold at that moment. Typed names pass through `request`, which
 * picks the wording, while profession chips send their own text as it stands.
 */
import { html, nothing } from 'lit-html';
import { requestSend } from '../../chat/composer';
import type { BilingualText } from '../../platform/endpoints/records';
import { askForm } from '../../shell/kit/ask-form';
import { bilingual } from '../../shell/kit/bilingual';
import { cardSection } from '../../shell/kit/card-section';
import { t } from '../../shell/kit/language';
import { mixedText } from '../../shell/kit/mixed-text';
import { emptyNote } from '../../shell/kit/rows';
import { openRoom } from '../../shell/rooms';
import { showScreen } from '../../shell/screens';
import type { TextKey } from '../../shell/strings';
import { recordsOf } from '../../util/record';
import { cut } from '../../util/text';
import { marketCard } from './market-card';
import { recipeBook } from './recipes';
import { currentModes, type Mode } from './user-modes';

/**
 * `as const` keeps the literal keys, which lets the compiler check that each topic has a text.
 */
const HADITH_TOPICS = [
  'modesHadithTopicPatience',
  'modesHadithTopicHonesty',
  'modesHadithTopicParents',
  'modesHadithTopicTrust',
] as const;

/** The longest name of a surah or a topic that goes into a request. */
const LONGEST_NAME = 80;

/** What suits each mode. The assistant answers every request for a text: none is written here. */
const cards: Record<Exclude<Mode, 'general'>, () => unknown> = {
  // Work is the one card that explains missing profession chips with a note. In the home and
  // university cards, an undefined result simply draws nothing.
  work: () =>
    cardSection({ title: 'modesWork' }, [
      actionChips() ?? emptyNote(t('modesWorkNoProfession')),
      shortcuts({ myTasks: openTasks, automations: openAutomations }),
    ]),
  // Reminders lead to the automations room, so both buttons here reuse the ways of the work card
  // under other labels.
  home: () => [
    cardSection({ title: 'modesHomeHelpTitle' }, [
      actionChips(),
      shortcuts({ modesHomeReminders: openAutomations, modesHomeTasks: openTasks }),
    ]),
    recipeBook(),
  ],
  university: () =>
    cardSection({ title: 'modesUniTitle' }, [
      actionChips(),
      shortcuts({ learning: () => showScreen('education'), modesTutor: openTutor }),
    ]),
  // Neither form here names a text for wrong input: an empty field is a valid, general request.
  // The topic chips and the form below them use the same wording for a named topic.
  mosque: () => [
    cardSection(
      { title: 'modesQuranTitle' },
      askForm(
        {
          ids: { field: 'modesSurahInput', button: 'modesQuranAskBtn' },
          label: 'modesQuranSurahPh',
          button: 'modesQuranAsk',
        },
        (name) => request(name, 'modesQuranRequestSurah', 'modesQuranRequest'),
      ),
    ),
    cardSection({ title: 'modesHadithTitle' }, [
      html`<div class="chips">${HADITH_TOPICS.map(topicChip)}</div>`,
      askForm(
        {
          ids: { field: 'modesHadithInput', button: 'modesHadithAskBtn' },
          label: 'modesHadithTopicPh',
          button: 'modesHadithAsk',
        },
        (topic) => request(topic, 'modesHadithRequest', 'modesHadithRequestGeneral'),
      ),
    ]),
  ],
  church: () =>
    cardSection(
      { title: 'modesChurchTitle' },
      askForm(
        {
          ids: { field: 'modesChurchInput', button: 'modesChurchAskBtn' },
          label: 'modesChurchTopicPh',
          button: 'modesChurchAsk',
        },
        (topic) => request(topic, 'modesChurchRequestTopic', 'modesChurchRequest'),
      ),
    ),
  market: marketCard,
};

/**
 * `general` has no card and must be caught first, since `cards` lacks that key. The type of
 * `cards` demands an entry for every other mode, so a new mode doesn't compile without one.
 */
export function modeCard(mode: Mode) {
  if (mode === 'general') return nothing;
  return html`<div id="modesCardInner">${cards[mode]()}</div>`;
}

/** Requests that suit the user's profession; nothing where there are none. */
function actionChips() {
  // Drops actions without a text to show, which would become blank chips sending blank requests.
  const actions = recordsOf(currentModes().actions).filter(bilingual);
  return actions.length ? html`<div class="chips">${actions.map(actionChip)}</div>` : undefined;
}

/**
 * The chip shows exactly the text it sends. The id only marks the element, and may be missing.
 */
function actionChip(action: Partial<BilingualText>) {
  const text = bilingual(action);
  return html`<button class="chip" data-mode-action=${action.id ?? ''} @click=${() => requestSend(text)}>
    ${mixedText(text)}
  </button>`;
}

/**
 * The request names the topic in the user's language by looking up the key at the tap.
 */
function topicChip(topic: (typeof HADITH_TOPICS)[number]) {
  return html`<button
    class="chip"
    data-hadith-topic=${topic}
    @click=${() => requestSend(t('modesHadithRequest', { name: t(topic) }))}
  >${t(topic)}</button>`;
}

/**
 * Chooses between two wordings: with a name, `about` has it filled in; an empty field sends
 * `general`. For the surah form these are `modesQuranRequestSurah` and `modesQuranRequest`.
 */
function request(typed: string, about: TextKey, general: TextKey): void {
  const name = cut(typed, LONGEST_NAME);
  void requestSend(name ? t(about, { name }) : t(general));
}

/**
 * Each key is the label of a button and each value its action; the buttons keep the order in which
 * the caller wrote them. `Object.entries` widens the keys to strings, hence the cast.
 */
function shortcuts(ways: Partial<Record<TextKey, () => void>>) {
  return html`<div class="buttons start">
    ${Object.entries(ways).map(([label, open]) => html`<button class="btn" @click=${open}>${t(label as TextKey)}</button>`)}
  </div>`;
}

const openTasks = () => showScreen('tasks');
const openAutomations = () => openRoom('automations');

function openTutor(): void {
  showScreen('education');
  // The learning module may be missing or lack `go`. The screen is open by then, so the user still
  // lands there, just not at the tutor.
  window.BexaroEducation?.go?.('tutor');
}
