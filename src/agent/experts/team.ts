import { html } from 'lit-html';
import { remoteSource } from '../../shell/kit/account/remote-source';
import { cardSection } from '../../shell/kit/card-section';
import type { IconName } from '../../shell/kit/icon';
import { t } from '../../shell/kit/language';
import { failureNote } from '../../shell/kit/remote-view';
import { listRow, rowButton, rowList } from '../../shell/kit/rows';
import { coordinatorStatusText, fetchCoordinatorStatus } from './live-state';
import { COORDINATOR, EXPERTS, type ExpertProfile } from './roster';
import { redrawExperts } from './runs';

const ICONS: Record<string, IconName> = {
  architect: 'workspace',
  fullstack: 'code',
  mobile: 'device',
  security: 'privacy',
  data: 'chart',
  research: 'search',
  education: 'learning',
  business: 'profession',
  uiux: 'design',
  automation: 'cycle',
  marketing: 'megaphone',
  'web-builder': 'public',
  'code-writer': 'code',
  'web-search': 'search',
  logic: 'memory',
};

export const coordinator = remoteSource(() => fetchCoordinatorStatus(), redrawExperts);

/** Who the experts are, below the one who knows what they all do. */
export function team(showWork: () => void) {
  const { reply, told } = coordinator;
  return cardSection({ title: 'expRoster' }, [
    listRow({
      ...profile(COORDINATOR, 'experts'),
      details: [
        COORDINATOR.specialty,
        COORDINATOR.limits,
        html`<span id="coordinatorStatus" role="status">${
          told ? failureNote(t('expCoordError'), coordinator) : reply ? coordinatorStatusText(reply) : ''
        }</span>`,
      ],
      controls: rowButton(t('expertsNowBtn'), showWork, { of: COORDINATOR.name }),
    }),
    rowList(EXPERTS, (expert) => listRow(profile(expert, ICONS[expert.id]))),
  ]);
}

function profile({ name, specialty, limits }: Pick<ExpertProfile, 'name' | 'specialty' | 'limits'>, icon?: IconName) {
  return { title: name, details: [specialty, limits], ...(icon && { icon }) };
}
