import { html } from 'lit-html';
import { leadToBlock } from '../../organiser/home-blocks';
import type { ModePlace } from '../../platform/endpoints/modes';
import { act } from '../../shell/kit/account/act';
import { unlessGone } from '../../shell/kit/account/unless-gone';
import { arrangedRows } from '../../shell/kit/arranged-rows';
import type { Left } from '../../shell/kit/arrangement';
import { busy } from '../../shell/kit/busy';
import { cardSection } from '../../shell/kit/card-section';
import { entryForm } from '../../shell/kit/entry-form';
import { choiceField, textField, tickField } from '../../shell/kit/form-fields';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { failureNote, loadingSign } from '../../shell/kit/remote-view';
import { deleteButton, emptyNote, listRow, rowButton, titleText } from '../../shell/kit/rows';
import { touchMark } from '../../shell/kit/touch-mark';
import { storedText, storeText } from '../../store/own-texts';
import { isRecord, parseJson, recordsOf } from '../../util/record';
import { currentModes, drawModesBar, MODES_KEY, modesSource, postModes } from './user-modes';

const FOLDED_AT = 'bexaro.vorla.modesPlaceForm.v1';

const { general: _, ...PLACE_MODES } = MODES_KEY;

const changing = busy(drawModesBar);
const removing = busy(drawModesBar);
const rows = arrangedRows<ModePlace>(drawModesBar);
let modesPlaceFormCollapsed = wasFolded();

const form = entryForm(
  {
    button: 'modesPlaceAdd',
    opener: 'modesPlaceOpen',
    ids: { form: 'modesPlaceForm', button: 'modesPlaceAddBtn' },
    fields: {
      modesPlaceLabel: textField('modesPlaceLabelPh', { required: true, wrong: 'modesPlaceNeedsName' }),
      modesPlaceMode: choiceField('modesTitle', PLACE_MODES),
      modesPlaceConsent: tickField('modesConsent', { required: true, wrong: 'modesPlaceNeedsConsent' }),
    },
    save({ modesPlaceLabel: label, modesPlaceMode: mode }) {
      const isStillHere = touchMark();
      return postModes({ action: 'addPlace', label, mode, consent: true }, () => {
        setModesPlaceFormCollapsed(true);
        // The form that has gone stood below the new place.
        if (isStillHere()) show('modesPlaces');
      });
    },
  },
  {
    texts: { saved: 'modesPlaceSaved', failed: 'modesSaveError' },
    source: modesSource,
    redraw: drawModesBar,
  },
);

/** The user's own places, each with its mode, and the form for a new one. */
export function placesCard() {
  return cardSection({ title: 'modesPlacesTitle' }, [
    list(),
    modesPlaceFormCollapsed
      ? html`<button id="modesPlaceAddAnotherBtn" class="btn" @click=${addAnother}>
          ${icon('add')}${t('modesPlaceAddAnother')}
        </button>`
      : form.view(),
  ]);
}

function addAnother(): void {
  setModesPlaceFormCollapsed(false);
  form.unfold();
}

function list() {
  const { reply, told } = modesSource;
  if (!reply) return told ? failureNote(t('modesLoadError'), modesSource) : loadingSign();
  return rows.view(recordsOf(currentModes().places), placeRow, emptyNote(t('modesNoPlaces')));
}

function placeRow(place: ModePlace, left?: Left) {
  const { id, label, mode } = place;
  const running = changing.isRunning(id);
  const modeLabel = t(Object.hasOwn(PLACE_MODES, mode) ? PLACE_MODES[mode] : 'modesGeneral');
  const isGone = () => recordsOf(currentModes().places).every((place) => place.id !== id);
  const onAccount = {
    read: modesSource.load,
    now: () => (isGone() ? t('goneBefore', { name: label }) : undefined),
  };
  const change = { key: id, failed: 'modesSaveError' } as const;
  const checkIn = () => {
    const isStillHere = touchMark();
    return act(changing, {
      ...change,
      send: () => postModes({ action: 'checkIn', id }),
      // It stands above the places, and is another one now.
      after: () => isStillHere() && show('modesCardInner'),
      onAccount: { ...onAccount, wasMade: () => currentModes().currentMode === mode },
    });
  };
  const removal = () =>
    act(changing, {
      ...change,
      send: () => unlessGone(postModes({ action: 'deletePlace', id })),
      done: 'modesPlaceDeleted',
      after: modesSource.load,
      onAccount: { ...onAccount, wasMade: isGone },
    });
  const remove = () => {
    rows.mayLeave(place, 'deleted');
    return removing.run(removal, id);
  };
  const title = [label, modeLabel];
  return listRow({
    title,
    controls: [
      rowButton(t('modesHere'), checkIn, { running, of: title, marks: { 'place-here': id } }),
      deleteButton(titleText(title), remove, running, { 'place-del': id }),
    ],
    isLeaving: removing.isRunning(id),
    left,
  });
}

function show(id: string): void {
  const block = document.getElementById(id);
  if (block) leadToBlock(block);
}

function setModesPlaceFormCollapsed(folded: boolean): void {
  modesPlaceFormCollapsed = folded;
  storeText(FOLDED_AT, JSON.stringify({ collapsed: folded }));
  drawModesBar();
}

function wasFolded(): boolean {
  const stored = parseJson(storedText(FOLDED_AT));
  return isRecord(stored) && stored.collapsed === true;
}
