/*
 * Loads the usage guide from the platform each time the guide room opens and draws it inside a
 * remote view, which takes its reader, its drawing function and its failure text from the one
 * object below. The room's content is whatever that view gives at the moment.
 */
import { html, nothing } from 'lit-html';
import type { UsageGuide } from '../platform/endpoints/assistant';
import { t } from '../shell/kit/language';
import { mixedText } from '../shell/kit/mixed-text';
import { remoteView } from '../shell/kit/remote-view';
import { dashed, facts } from '../shell/kit/row-texts';
import { emptyNote, listRow, rowList } from '../shell/kit/rows';
import { rooms } from '../shell/rooms';
import { redrawScreen } from '../shell/screens';
import { recordsOf } from '../util/record';

const guide = remoteView({
  // Without a platform client this yields undefined instead of throwing.
  read: () => window.BexaroPlatform?.fetchGuide(),
  content: services,
  failed: 'guideError',
  redraw: redrawScreen,
});

/** What the assistant can do, with a sentence to try for each service. Guests read a general guide. */
rooms.guide.onOpen = () => void guide.load();
rooms.guide.content = () => guide.view();

/**
 * The total is shown as the platform sent it, not counted from the sections, so the two may
 * differ. Inside the map below, `services` means a section's own list, not this function.
 */
function services({ personalized, userName, total, ...guide }: UsageGuide) {
  const sections = recordsOf(guide.sections);
  const whose = personalized ? dashed(t('guidePersonal'), userName) : t('guideGeneric');
  return html`
    <p class="note">${facts(whose, t('guideServicesCount', { n: total }))}</p>
    <p class="note">${t('guideAbout')}</p>
    ${sections.length ? nothing : emptyNote(t('guideEmpty'))}
    ${sections.map(
      ({ area, services }) => html`<section class="card">
        <h2>${mixedText(area)}</h2>
        ${rowList(recordsOf(services), ({ title, summary, example }) =>
          listRow({ title, details: [summary, example ? `${t('guideTryLabel')}: «${example}»` : ''] }),
        )}
      </section>`,
    )}`;
}
