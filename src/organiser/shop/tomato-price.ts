/*
 * Draws a dock button that asks the platform for the latest market price of tomatoes, and below it
 * a status line with the outcome. A single remote source holds reply, failure and loading flag: a
 * tap starts its load, and each drawing of the panel reads them through `answer`.
 */
import { html } from 'lit-html';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { t } from '../../shell/kit/language';
import { facts } from '../../shell/kit/row-texts';
import { isGuest } from '../../store/roles';
import { displayDate } from '../../util/time';
import { renderDockPanel } from '../dock';

/** The price book is in Arabic, whatever the app speaks. */
const TOMATO = 'بندورة';

const latest = remoteSource(() => window.BexaroPlatform?.fetchLatestMarketPrice(TOMATO), renderDockPanel);

/** The last price that the user noted for tomatoes, asked anew at each tap. */
export function tomatoPrice() {
  const ask = () => {
    void latest.load();
    renderDockPanel();
  };
  return html`<div>
    <button type="button" id="tomatoPriceBtn" class="btn wide" @click=${ask}>${t('tpBtn')}</button>
    <p id="tomatoPriceOut" class="meta" role="status">${answer()}</p>
  </div>`;
}

function answer() {
  const { reply, failure, isLoading } = latest;
  if (isLoading) return t('accountLoading');
  if (failure) return t(isGuest() ? 'moreGuestNote' : 'tpFailed');
  // No reply, as before the first tap, leaves the line empty.
  if (!reply) return '';
  if (reply.found !== true) return t('tpNoPrice');
  const { price, market, createdAt } = reply;
  // Without a market and a time there is no source label either.
  const source = (market || createdAt) && html`${t('tpSource')}: ${facts(market, displayDate(createdAt))}`;
  return facts(String(price), source);
}
