import { infoModal } from './dialogs';
import { mixedLines } from './mixed-text';
import type { ListRow } from './rows';

/** For the row of a record that holds more than its lines: a tap shows the rest as it was written. */
export function wholeText(title: string, ...written: (string | undefined)[]): Pick<ListRow, 'onTap'> {
  const text = written.filter(Boolean).join('\n\n');
  return text ? { onTap: () => infoModal(title, mixedLines(text)) } : {};
}
