import { html, nothing, render } from 'lit-html';
import { openDialog } from '../shell/kit/dialog';
import { icon } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { listRow } from '../shell/kit/rows';
import { toggleRow } from '../shell/kit/setting-row';
import { toast } from '../shell/kit/toast';
import { openRoom, type RoomId } from '../shell/rooms';
import type { TextKey } from '../shell/strings';
import { state } from '../store/live-state';
import { applyProfile, buzz, PROFILES, setAccessMode, shouldConfirmSend } from './access-profiles';

/** The quick way to what people with special needs use most. */
function openMenu(): void {
  const rows = document.createElement('div');
  rows.className = 'rows';
  const dialog = openDialog({
    title: t('accessMenuTitle'),
    content: ({ close }) => html`
      ${rows}
      <div class="buttons"><button class="btn main" @click=${close}>${t('close')}</button></div>`,
  });
  dialog.element.querySelector('.modal')?.setAttribute('id', 'accessMenu');

  const door = (room: RoomId, title: TextKey, details: TextKey, end: unknown = nothing) => {
    const open = () => {
      dialog.close();
      openRoom(room);
    };
    return listRow({ title: t(title), details: t(details), end, onTap: open });
  };
  const draw = () =>
    render(
      html`
        ${toggleRow('accessMode', 'accessModeSub', () => state.settings.accessMode, switchMode)}
        ${PROFILES.map(({ id, label, sub }) =>
          listRow({
            title: t(label),
            details: t(sub),
            end: state.settings.accessProfile === id ? icon('done', 'done') : nothing,
            chosen: state.settings.accessProfile === id,
            onTap() {
              applyProfile(id);
              draw();
            },
          }),
        )}
        ${toggleRow(
          'accessConfirmSend',
          'accessConfirmSendSub',
          () => state.settings.accessConfirmSend,
          (on) => {
            state.settings.accessConfirmSend = on;
          },
        )}
        ${door('sign', 'signRoom', 'signAwaiting', html`<span class="badge soon">${t('signPendingSigner')}</span>`)}
        ${door('access', 'accessRoom', 'accessSub')}
        ${door('support', 'accessHuman', 'accessHumanSub')}`,
      rows,
    );
  const switchMode = (on: boolean) => {
    setAccessMode(on);
    toast(t(on ? 'accessApplied' : 'accessOff'));
    draw();
  };
  draw();
}

/** Accessibility, as other modules reach it. */
export const access = {
  PROFILES,
  isOn: () => state.settings.accessMode,
  setAccessMode,
  applyProfile,
  openMenu,
  buzz,
  shouldConfirmSend,
};
window.BexaroAccess = access;
