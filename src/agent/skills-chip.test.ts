import { beforeEach, expect, test, vi } from 'vitest';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { renderAll } from '../shell/redraw';
import { currentRoom, openRoom } from '../shell/rooms';
import { replaceState } from '../store/live-state';
import { blankState } from '../store/state-fields';
import { showPage } from '../testing/page';
import { setSkillsCatalog } from './skills-chip';

beforeEach(() => {
  showPage();
  replaceState(blankState());
});

const chip = () => byId('skillsChip').querySelector('button');

test('the chip opens the guide until the catalogue of skills has come', async () => {
  const fetchGuide = vi.fn(async () => ({ total: 12 }));
  window.BexaroPlatform = { fetchGuide } as unknown as Window['BexaroPlatform'];
  for (let drawing = 0; drawing < 3; drawing++) renderAll();
  expect(chip()?.ariaDisabled).toBe('true');
  await vi.waitFor(() => expect(chip()?.textContent).toContain(t('guideServicesCount', { n: 12 })));
  expect(fetchGuide).toHaveBeenCalledTimes(1);
  chip()?.click();
  expect(currentRoom).toBe('guide');

  setSkillsCatalog({ count: 516, download: () => openRoom('workshop') });
  expect(chip()?.textContent).toContain(`516 — ${t('skillsCatalogCount')}`);
  expect(currentRoom).toBe('guide');
  chip()?.click();
  expect(currentRoom).toBe('workshop');
});
