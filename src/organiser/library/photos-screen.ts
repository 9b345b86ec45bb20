import { html } from 'lit-html';
import { t } from '../../shell/kit/language';
import { screens } from '../../shell/screens';
import { mediaTile } from '../media-grid';
import { deviceFiles, deviceFilesView, fileRows, isMedium } from './device-files';
import { fileButtons } from './open-file';

screens.photos.onOpen = () => void deviceFiles.load();
screens.photos.content = () => html`
  <div id="photosList" class="stack">
    <p id="photosPermNote" class="note">${t('mediaOnlyChosen')} — ${t('mediaPermNote')}</p>
    ${deviceFilesView((files) => fileRows(files.filter(isMedium), 'mediaEmpty', fileButtons, mediaTile))}
  </div>`;
