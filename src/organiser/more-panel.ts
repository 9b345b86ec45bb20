import { refreshOutfitCard } from '../avatar/outfit-of-the-day';
import { writeProfession } from '../rooms/account/profession-rows';
import type { IconName } from '../shell/kit/icon';
import { t } from '../shell/kit/language';
import { byId } from '../shell/kit/page';
import { listRow, rowList } from '../shell/kit/rows';
import type { TextKey } from '../shell/strings';
import { isGuest } from '../store/roles';
import { type DockSection, panels, setDock } from './dock';
import { revealHomeBlock } from './home-blocks';

/** What the home screen keeps out of the way, and the panels without a button of their own. */
const rows: { label: TextKey; icon: IconName; open: () => void }[] = [
  { label: 'moreModes', icon: 'place', open: () => revealHomeBlock(['modesBar']) },
  { label: 'moreStarters', icon: 'start', open: () => revealHomeBlock(['starters']) },
  { label: 'moreSkills', icon: 'workshop', open: () => revealHomeBlock(['skillsChip']) },
  { label: 'moreOutfit', icon: 'outfit', open: revealOutfit },
  { label: 'moreProfession', icon: 'profession', open: revealProfession },
  { label: 'moreCustom', icon: 'buttons', open: () => revealHomeBlock(['customButtonsStrip']) },
  { label: 'sug4', icon: 'mail', open: checkMail },
  section('savings', 'dockSavings', 'savings'),
  section('shop', 'dockShop', 'shop'),
  section('ideas', 'dockIdeas', 'ideas'),
  section('brief', 'dockBrief', 'brief'),
  section('translate', 'dockTranslate', 'language'),
];

panels.more.content = () =>
  rowList(rows, ({ label, icon, open }) => listRow({ title: t(label), icon, look: 'more-row', onTap: open }));

function section(name: DockSection, label: TextKey, icon: IconName) {
  return { label, icon, open: () => setDock(name) };
}

function revealOutfit(): void {
  void refreshOutfitCard();
  revealHomeBlock(['outfitCard'], isGuest() ? {} : { noteKey: 'moreOutfitNote', action: revealOutfit });
}

function revealProfession(): void {
  revealHomeBlock(
    ['professionChips', 'professionIdeas', 'smallBusinessIdeas'],
    isGuest() ? {} : { noteKey: 'moreProfessionNote', actionLabel: 'professionReminderAdd', action: writeProfession },
  );
}

/** The chip sends its own text. */
function checkMail(): void {
  setDock('chat');
  byId('sug4').click();
}
