import { html } from 'lit-html';
import { applyAccessibility } from '../shell/accessibility';
import { saveSetting } from '../shell/kit/account/save-setting';
import { t } from '../shell/kit/language';
import { choiceRow, settingToggle, toggleRow } from '../shell/kit/setting-row';
import { openRoom, rooms } from '../shell/rooms';
import { state } from '../store/live-state';
import { setReadAloud } from './read-aloud';

/** What makes the app easier to see, to hear and to bear; every change is in force at once. */
rooms.access.content = () => html`
  <div class="card">
    ${choiceRow('fontScale', 'fontScaleSub', {
      id: 'fontScaleSel',
      value: String(state.settings.fontScale || 100),
      options: ['100', '125', '150'].map((value) => ({ value, label: `${value}%` })),
      choose(percent) {
        void saveSetting({ fontScale: Number(percent) || 100 });
        applyAccessibility();
      },
    })}
    ${settingToggle('highContrast', 'highContrastSub', applyAccessibility)}
    ${settingToggle('reducedMotion', 'reducedMotionSub', applyAccessibility)}
    ${toggleRow('readAloud', 'readAloudSub', () => state.settings.readAloud, setReadAloud)}
  </div>
  <p class="note">${t('micRealNote')}</p>
  <p class="note">${t('accessNote')}</p>`;

window.BexaroAccessRoom = { open: () => openRoom('access') };
