import { html } from 'lit-html';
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
  inBody('expertsBody', {
    module: () => window.BexaroExperts,
    open: (experts) => experts.showMain(),
    draw: (experts, place) => experts.render(place),
    missing: 'expNoEngine',
  }),
);

Object.assign(
  screens.integrations,
  inBody('integrationsBody', {
    module: () => window.BexaroIntegrations,
    open(centre) {
      centre.showList();
      return centre.refresh();
    },
    draw: (centre, place) => centre.renderCentre(place),
    missing: 'intNoEngine',
  }),
);

/** A screen's module draws into a body that has a name of its own, as a room's does. */
function inBody<Module>(id: string, hosted: Parameters<typeof hostModule<Module>>[0]) {
  const { onOpen, content } = hostModule(hosted);
  return { onOpen, content: () => html`<div id=${id}>${content()}</div>` };
}
