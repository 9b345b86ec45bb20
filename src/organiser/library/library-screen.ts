import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { byId } from '../../shell/kit/page';
import { toast } from '../../shell/kit/toast';
import { toastUnkept } from '../../shell/kit/toast-unkept';
import { touchMark } from '../../shell/kit/touch-mark';
import { onRedraw } from '../../shell/redraw';
import { currentScreen, screens } from '../../shell/screens';
import { libraryAdd } from '../../store/file-library';
import { state } from '../../store/live-state';
import { accountNotebooks } from '../notebooks/account-notebooks';
import { accountPins } from '../space-pins';
import { spaceView } from '../space-view';
import { deviceFiles, deviceFilesView, fileRows, showAdded } from './device-files';
import { fileButtons } from './open-file';

screens.library.onOpen = () => {
  void deviceFiles.load();
  void accountNotebooks.load();
  void accountPins.load();
};
// What draws the whole app anew may have made a notebook.
onRedraw(() => {
  if (currentScreen === 'library') void accountNotebooks.load();
});
screens.library.content = () => html`
  <p class="meta">${t('librarySub')}</p>
  <button id="uploadBtn" class="btn main wide" @click=${() => byId('libraryInput').click()}>${t('uploadFile')}</button>
  <input id="libraryInput" type="file" multiple hidden @change=${addPicked}>
  <div id="libraryList">${deviceFilesView((files) => fileRows(files, 'noFiles', fileButtons))}</div>
  <section id="libraryNotebooks" class="stack">
    <h2>${t('libraryNotebooks')}</h2>
    <p class="meta">${t('libraryNotebooksSub')}</p>
    ${accountNotebooks.view()}
  </section>
  <section id="librarySpace" class="stack">
    <h2>${t('spaceTab')}</h2>
    ${spaceView()}
  </section>`;

async function addPicked({ target }: Event): Promise<void> {
  const picker = target as HTMLInputElement;
  const files = [...(picker.files ?? [])];
  // So that the same file can be picked again, whatever becomes of it now.
  picker.value = '';
  if (files.length === 0) return;
  const began = state;
  const isStillHere = touchMark();
  try {
    for (const file of files) {
      // Wiped meanwhile: the rest was for who has gone.
      if (state !== began) return;
      await libraryAdd(file);
    }
    toast(t('fileAdded'));
  } catch {
    toastUnkept('libraryAddFailed');
  }
  await (isStillHere() ? showAdded() : deviceFiles.load());
}
