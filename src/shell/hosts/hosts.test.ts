/*
 * Tests the rooms and screens whose content comes from modules on the window object. The imports
 * without names matter: they attach content and opening steps to the rooms and screens. Each test
 * puts a fake module on the window, opens its room or screen, lets pending promises run, and reads
 * the page. The fakes are deleted at the end, since the common setup renews only the page and the
 * state.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { replaceState, state } from '../../store/live-state';
import { blankState } from '../../store/state-fields';
import { showPage } from '../../testing/page';
import { t } from '../kit/language';
import { byId } from '../kit/page';
import { openRoom } from '../rooms';
import { redrawScreen, showScreen } from '../screens';
import './apps-room';
import './hosted-views';
import './model-room';
import './sign-room';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

/**
 * A timer runs after the promise callbacks already queued, so a chain of resolved promises has
 * finished by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a module draws into a new place at each opening, and what is half typed there survives a redraw', async () => {
  const places: HTMLElement[] = [];
  window.BexaroSupport = {
    showList: vi.fn(),
    unreadCount: () => 0,
    render(place) {
      places.push(place);
      // The input is added only to an empty place. It therefore survives a redraw into the same
      // place, while a new opening, with its new place, gets another input.
      if (!place.firstChild) place.append(document.createElement('input'));
    },
  };
  openRoom('support');
  await settled();
  const typed = byId('roomBody').querySelector('input');
  typed?.focus();
  redrawScreen();
  await settled();
  expect(document.activeElement).toBe(typed);
  openRoom('guide');
  // The module still holds the place of the first opening. What it writes there must not appear in
  // the room that is open now.
  places[0]?.append('late');
  expect(byId('roomBody').textContent).not.toContain('late');
  openRoom('support');
  await settled();
  expect(byId('roomBody').querySelector('input')).not.toBe(typed);
  // Two openings of the room, two calls: the redraw in between must not send the module back to
  // its list.
  expect(window.BexaroSupport.showList).toHaveBeenCalledTimes(2);
  delete window.BexaroSupport;
  openRoom('support');
  expect(byId('roomBody').textContent).toBe(t('supNoEngine'));
});

test('the integrations centre is drawn again when its refresh ends, but not once the screen has gone', async () => {
  // Stands in until refresh is called, which puts the promise's own reject here. The test can then
  // choose when the refresh fails.
  let refuse = (_: Error) => {};
  const renderCentre = vi.fn();
  window.BexaroIntegrations = {
    SERVICES: [{ id: 'drive', name: 'Google Drive' }],
    // A state that the apps room has no text for, so its row must read as unknown further down.
    serviceState: () => ({ status: 'error' }),
    showList: vi.fn(),
    renderCentre,
    refresh: () =>
      new Promise((_, reject) => {
        refuse = reject;
      }),
  };
  showScreen('integrations');
  await settled();
  expect(renderCentre).toHaveBeenCalledTimes(1);
  // A refresh that fails must lead to a second drawing too, not only one that succeeds.
  refuse(new Error('asleep'));
  await settled();
  expect(renderCentre).toHaveBeenCalledTimes(2);
  expect(byId('integrationsBody').contains(renderCentre.mock.lastCall?.[0])).toBe(true);

  openRoom('apps');
  expect(document.querySelector('[data-service=drive]')?.textContent).toContain(t('intUnknown'));
  delete window.BexaroIntegrations;
});

test('the sign room loads its map before it says that there is none', async () => {
  const signs = {
    map: undefined as unknown,
    loadMap: vi.fn(async () => ({ ok: false })),
    renderSignList: () => ({
      ok: true,
      summary: { recordedSigns: 2, totalSigns: 43, recordedSpeech: 1, totalSpeech: 9 },
    }),
  };
  window.BexaroAvatarEngineInstance = { signEngine: signs } as unknown as Window['BexaroAvatarEngineInstance'];
  openRoom('sign');
  // The load is still pending here, so the room must show that it is loading and not that it
  // failed.
  expect(byId('roomBody').textContent).not.toContain(t('signMapFailed'));
  await settled();
  expect(byId('roomBody').textContent).toContain(t('signMapFailed'));
  // The room goes by the map on the engine, so a successful second try has to set it, and not just
  // answer ok.
  signs.loadMap.mockImplementation(async () => {
    signs.map = {};
    return { ok: true };
  });
  byId('roomBody').querySelector('button')?.click();
  await settled();
  expect(byId('signStatusLine').textContent).toContain('2 / 43');
  expect(document.getElementById('signList')).not.toBeNull();
  delete window.BexaroAvatarEngineInstance;
});

test('only an administrator reads how the platform’s model is set up', async () => {
  const me = vi.fn(async () => ({ ai: { configured: false, missingKeys: { gemini: ['A', 'B'], provider: ['C'] } } }));
  window.BexaroPlatform = { me } as unknown as Window['BexaroPlatform'];
  openRoom('model');
  // The blank state's role may not open the admin panel, so the platform isn't even asked.
  expect(me).not.toHaveBeenCalled();
  state.role = 'admin';
  openRoom('model');
  // Keys of one group are joined by a plus sign and the groups by the Arabic word for "or": A and
  // B together, or C alone.
  await vi.waitFor(() => expect(byId('platformModelLine').textContent).toContain('A + B أو C'));
  delete window.BexaroPlatform;
});
