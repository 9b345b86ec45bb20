/*
 * Builds a button that reads the live state anew and takes its busy look from isReading, whoever
 * began the reading.
 */
import { busyButton } from '../../shell/kit/busy';
import { t } from '../../shell/kit/language';
import { isReading, refresh } from './live-state';

/** Reads anew how every service stands. */
export function recheckButton(look: 'main' | 'plain') {
  return busyButton(
    { isRunning: isReading },
    { id: 'intRecheck', look, label: t('intRecheck'), busyLabel: t('intChecking'), onTap: () => void refresh() },
  );
}
