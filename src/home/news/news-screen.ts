/*
 * Fills the news screen and keeps its countdowns moving. Opening it starts a 30-second timer,
 * shows the list and sets off the browser-status and news loads without waiting for them, so the
 * markup is built from whatever those modules know when it is drawn.
 */
import { html, nothing } from 'lit-html';
import { icon } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { currentScreen, screens } from '../../shell/screens';
import { isGuest } from '../../store/roles';
import { browserStatus, loadBrowserStatus } from './browser-status';
import { updateCountdowns } from './news-card';
import { newsForm } from './news-form';
import { knownNews, loadNews } from './news-keeper';
import { newsFilterBar, newsList, showAllNews } from './news-list';

const TICK_MS = 30_000;
let newsTimer: ReturnType<typeof setInterval> | undefined;

screens.news.onOpen = () => {
  // Opening the screen again before a tick has ended the old timer would otherwise leave two
  // running, the first with its handle lost.
  clearInterval(newsTimer);
  newsTimer = setInterval(tick, TICK_MS);
  showAllNews(false);
  loadBrowserStatus();
  void loadNews();
};
/** Who has cards comes to see them, so the form for a new one is folded then. */
screens.news.content = () => html`
  <p class="meta note-box">${t('newsSub')}</p>
  <div id="newsBrowserBox">${browserStatus()}</div>
  <div id="newsFilterBar">${newsFilterBar()}</div>
  <div id="newsAddBox" class="card room-card">
    <details ?open=${knownNews()?.cards.length === 0}>
      <summary class="quiet">${icon('add')}${t('newsAddNew')}</summary>
      ${newsForm.view()}
    </details>
    ${isGuest() ? html`<p class="meta">${t('newsGuest')}</p>` : nothing}
  </div>
  <div id="newsList">${newsList()}</div>`;

/**
 * The timer ends itself: the first tick that finds another screen current clears it, up to 30
 * seconds after the user has left.
 */
function tick(): void {
  if (currentScreen === 'news') updateCountdowns();
  else clearInterval(newsTimer);
}
