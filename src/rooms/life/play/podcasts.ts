import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import type { PodcastChange, PodcastEpisode, PodcastSeries } from '../../../platform/endpoints/play';
import { act, causeKnown } from '../../../shell/kit/account/act';
import { remoteSource } from '../../../shell/kit/account/remote-source';
import { busy } from '../../../shell/kit/busy';
import { cardSection } from '../../../shell/kit/card-section';
import { entryForm } from '../../../shell/kit/entry-form';
import { longField, needed, patternField, textField } from '../../../shell/kit/form-fields';
import { label } from '../../../shell/kit/label';
import { t } from '../../../shell/kit/language';
import { mixedLines, mixedText } from '../../../shell/kit/mixed-text';
import { failureNote, loadingSign } from '../../../shell/kit/remote-view';
import { emptyNote, iconButton, rowButton } from '../../../shell/kit/rows';
import { openAddress } from '../../../shell/open-address';
import { redrawScreen } from '../../../shell/screens';
import type { TextKey } from '../../../shell/strings';
import { webAddress } from '../../../util/address';
import { oneForEach } from '../../../util/one-for-each';
import { recordsOf } from '../../../util/record';

const STATUSES = { draft: 'podDraft', verified: 'podVerifiedSt', published: 'podPublishedSt' } as const;

const source = remoteSource(() => window.BexaroPlatform?.fetchPlayPodcasts(), redrawScreen);
const changing = busy(redrawScreen);

/** Series that the user writes. An episode is a text, which is published only once its writer has verified it. */
export const podcasts = {
  load: source.load,
  view: () => cardSection({ title: 'podTitle', sub: 'podSub' }, [seriesList(), newSeries.view()]),
};

const newSeries = entryForm(
  {
    fields: {
      title: textField('podSeriesTitlePh', { ...needed('podSeriesFailed'), maxLength: 120, asTyped: true }),
      topic: textField('podSeriesTopicPh', { maxLength: 80, wide: true, asTyped: true }),
    },
    button: 'podCreateSeries',
    opener: 'podSeriesOpen',
    save: (series) => send({ action: 'createSeries', ...series }),
  },
  { texts: { saved: 'podSeriesCreated', failed: 'podSeriesFailed' }, source, redraw: redrawScreen },
);

const newEpisode = oneForEach((seriesId: PodcastSeries['id']) =>
  entryForm(
    {
      fields: {
        title: textField('podEpTitlePh', { ...needed('podEpisodeFailed'), maxLength: 120, asTyped: true }),
        script: longField('podEpScriptPh', { ...needed('podEpisodeFailed'), maxLength: 5000, asTyped: true }),
      },
      button: 'podAddEpisode',
      opener: 'podEpisodeOpen',
      of: seriesId,
      save: (episode) => send({ action: 'addEpisode', seriesId, ...episode }),
    },
    { texts: { saved: 'podEpisodeAdded', failed: 'podEpisodeFailed' }, source, redraw: redrawScreen },
  ),
);

const audioLink = oneForEach((episodeId: PodcastEpisode['id']) =>
  entryForm(
    {
      fields: { audioUrl: patternField('podAudioPh', /^/, { type: 'link' }) },
      start: () => ({ audioUrl: placeOf(episodeId)?.episode.audioUrl ?? '' }),
      button: 'podSaveAudio',
      opener: 'podAudioOpen',
      icon: 'link',
      of: episodeId,
      plain: true,
      save({ audioUrl }) {
        const place = placeOf(episodeId);
        return place && send({ action: 'setAudio', ...place.ids, audioUrl: audioUrl || null });
      },
    },
    { texts: { saved: 'podAudioSaved', failed: 'podAudioFailed' }, source, redraw: redrawScreen },
  ),
);

function seriesList(): unknown {
  const { reply, told } = source;
  if (!reply && !told) return loadingSign();
  const all = seriesOf(reply);
  return [
    told ? failureNote(t('playLoadFailed'), source) : nothing,
    reply && all.length === 0 ? emptyNote(t('podEmpty')) : nothing,
    repeat(all, ({ id }) => id, seriesView),
  ];
}

function seriesView({ id, title, topic, episodes }: PodcastSeries): TemplateResult {
  const written = episodesOf(episodes);
  return html`<section class="pod-series">
    <h3><b>${mixedText(title)}</b> — ${mixedText(topic ?? '')} · ${written.length}</h3>
    ${repeat(
      written,
      (episode) => episode.id,
      (episode) => episodeView(id, episode),
    )}
    ${newEpisode(id).view()}
  </section>`;
}

function episodeView(seriesId: PodcastSeries['id'], { id, title, script, status, audioUrl }: PodcastEpisode) {
  const ids = { seriesId, episodeId: id };
  const running = changing.isRunning(id);
  const button = (name: TextKey, run: () => void, look?: 'main') =>
    rowButton(t(name), run, { look, running, of: title });
  return html`<article class="pod-episode">
    <p><b>${mixedText(title)}</b> · ${label(STATUSES, status, 'podDraft')}</p>
    <div class="pod-script">${mixedLines(script ?? '')}</div>
    <p class="meta sub">${audioUrl ? html`${t('podOwnAudio')}: ${audioView(audioUrl)}` : t('podNoAudio')}</p>
    ${status === 'draft' ? button('podVerify', () => change({ action: 'verifyEpisode', ...ids }, 'podVerified')) : nothing}
    ${status === 'verified' ? button('podPublish', () => publish(ids), 'main') : nothing}
    ${audioLink(id).view()}
    ${iconButton('trash', `${t('podDeleteEp')}: ${title}`, () => remove(ids), { running })}
  </article>`;
}

/** Only a whole address leads anywhere: any other text would point into the app itself. */
function audioView(audioUrl: string): unknown {
  const address = webAddress(audioUrl, '');
  if (!address) return mixedText(audioUrl);
  const open = (event: Event) => {
    if (openAddress(address)) event.preventDefault();
  };
  return html`<a href=${address} target="_blank" rel="noopener noreferrer" @click=${open}>${mixedText(audioUrl)}</a>`;
}

interface EpisodeIds {
  seriesId: PodcastSeries['id'];
  episodeId: PodcastEpisode['id'];
}

function publish(ids: EpisodeIds): void {
  change({ action: 'publishEpisode', ...ids }, 'podPublished', 'podPublishNeedsVerify');
}

function remove(ids: EpisodeIds): void {
  if (window.confirm?.(t('podDeleteConfirm'))) change({ action: 'deleteEpisode', ...ids }, 'podDeleted');
}

function change(body: PodcastChange & EpisodeIds, done: TextKey, failed: TextKey = 'podEpisodeFailed'): void {
  const { episodeId } = body;
  const before = placeOf(episodeId)?.episode;
  const statusNow = () => placeOf(episodeId)?.episode.status;
  void act(changing, {
    key: episodeId,
    send: () => send(body),
    done,
    failed,
    after: source.load,
    onAccount: {
      read: source.load,
      wasMade: () => statusNow() !== before?.status,
      now: () => (placeOf(episodeId) ? undefined : t('goneBefore', { name: before?.title ?? '' })),
    },
  });
}

function send(body: PodcastChange) {
  return causeKnown(window.BexaroPlatform?.savePlayPodcast(body));
}

function placeOf(episodeId: PodcastEpisode['id']) {
  for (const { id: seriesId, episodes } of seriesOf(source.reply)) {
    const episode = episodesOf(episodes).find(({ id }) => id === episodeId);
    if (episode) return { episode, ids: { seriesId, episodeId } };
  }
  return undefined;
}

function seriesOf(reply: typeof source.reply): PodcastSeries[] {
  return recordsOf(reply?.series) as unknown as PodcastSeries[];
}

function episodesOf(episodes: unknown): PodcastEpisode[] {
  return recordsOf(episodes) as unknown as PodcastEpisode[];
}
