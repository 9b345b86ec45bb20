import { html, nothing, type TemplateResult } from 'lit-html';
import { remoteSource } from '../../../shell/kit/account/remote-source';
import { noteFailure } from '../../../shell/kit/account/told-failure';
import { t } from '../../../shell/kit/language';
import { mixedText } from '../../../shell/kit/mixed-text';
import { loadingSign } from '../../../shell/kit/remote-view';
import { rowButton } from '../../../shell/kit/rows';
import { toast } from '../../../shell/kit/toast';
import { onAccountChange } from '../../../store/account';
import type { TravelEvent } from '../../../store/records/travel';
import { isGuest } from '../../../store/roles';
import { calendarRows } from '../calendar-rows';
import { events, trvRefresh } from './lists';
import { confirmChange } from './travel-card';

/** What is known of an event's day in the calendar. */
export const CALENDAR = { linked: 'trvCalLinked', manual: 'trvCalManual', none: 'trvCalNone' } as const;

/** The event whose check was tapped last. */
let checked: TravelEvent | undefined;
onAccountChange(forgetCheck);

const calendar = remoteSource(async () => {
  const reply = await window.BexaroPlatform?.gatherDayPlan(checked?.eventDate ?? '');
  return reply?.calendar ?? null;
}, trvRefresh);

/** Looks into the linked calendar on the event's day. Who has none says that they looked themselves. */
export async function trvCheckCalendar(event: TravelEvent): Promise<void> {
  checked = event;
  const answer = hasCalendar() ? calendar.load() : undefined;
  trvRefresh();
  area()?.scrollIntoView({ block: 'nearest' });
  await answer;
  if (checked !== event) return;
  if (calendar.failure) noteFailure(toast(t('trvCalCheckFailed')), calendar);
  // Who went on to something else meanwhile stays there.
  else if (isInView(area())) area()?.scrollIntoView({ block: 'nearest' });
}

export function forgetCheck(): void {
  checked = undefined;
}

/** The one place below all events where the newest check shows. */
export function calendarResult(): TemplateResult {
  const event = events.records().find((each) => each === checked);
  return html`<div id="trvCalendar" class="sub" aria-live="polite">${event ? resultOf(event) : nothing}</div>`;
}

function resultOf(event: TravelEvent): unknown {
  const { reply, failure, isLoading } = calendar;
  if (!hasCalendar()) return [heading(event), recordButtons(event, false)];
  if (isLoading) return [heading(event), loadingSign()];
  if (failure || !reply) return nothing;
  return [heading(event), calendarRows(reply), recordButtons(event, reply.connected !== false)];
}

/** Says which event is meant, since the list may be long. */
function heading({ title }: TravelEvent): TemplateResult {
  return html`<h3>${t('trvCheckCalendar')}: ${mixedText(title)}</h3>`;
}

function recordButtons(event: TravelEvent, isLinked: boolean): TemplateResult {
  const button = (how: 'linked' | 'manual') => rowButton(t(CALENDAR[how]), () => trvRecordCalendar(event, how));
  return html`<div class="controls">${isLinked ? button('linked') : nothing}${button('manual')}</div>`;
}

function trvRecordCalendar(event: TravelEvent, how: 'linked' | 'manual'): void {
  forgetCheck();
  const taken = events.change(event, { calendarChecked: how, calendarNote: '' }, 'calendar', how);
  void confirmChange(event, taken, 'trvCalChecked');
}

/** Only an account can have one linked. */
function hasCalendar(): boolean {
  return !isGuest() && window.BexaroPlatform !== undefined;
}

function area(): HTMLElement | null {
  return document.getElementById('trvCalendar');
}

function isInView(element: HTMLElement | null): boolean {
  const { top = -1 } = element?.getBoundingClientRect() ?? {};
  return top >= 0 && top < window.innerHeight;
}
