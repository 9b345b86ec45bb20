import { hostModule } from '../kit/host-module';
import { rooms } from '../rooms';
import { screens } from '../screens';

/** The screens and rooms whose whole content is another module's. */

Object.assign(
  rooms.support,
  hostModule({
    module: () => window.BexaroSupport,
    open: (support) => support.showList(),
    draw: (support, place) => support.render(place),
    missing: 'supNoEngine',
  }),
);

Object.assign(
  screens.experts,
  hostModule({
    module: () => window.BexaroExperts,
    open: (experts) => experts.showMain(),
    draw: (experts, place) => experts.render(place),
    missing: 'expNoEngine',
  }),
);

Object.assign(
  screens.integrations,
  hostModule({
    module: () => window.BexaroIntegrations,
    open(centre) {
      centre.showList();
      return centre.refresh();
    },
    draw: (centre, place) => centre.renderCentre(place),
    missing: 'intNoEngine',
  }),
);
