import { t } from '../../shell/kit/language';
import { rowButton } from '../../shell/kit/rows';
import type { TextKey } from '../../shell/strings';
import { renderDockPanel } from '../dock';

/** Of several records at most one is open, below its row. */
export function oneOpen(label: TextKey) {
  let openId: string | undefined;
  const isOpen = ({ id }: { id: string }) => id === openId;
  const open = (record?: { id: string }) => {
    openId = record?.id;
    renderDockPanel();
  };
  return {
    isOpen,
    open,
    button: (record: { id: string }, of: string) =>
      isOpen(record) ? rowButton(t('close'), () => open(), { of }) : rowButton(t(label), () => open(record), { of }),
  };
}
