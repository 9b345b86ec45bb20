import { demos, sentenceFor } from './assistant/demos';
import type { Route } from './route';
import type { Switches } from './switches';
import type { Turns } from './turns';

/** The platform's behaviour, for people (through the page at /local/) and for tests. */
export function switchRoutes(switches: Switches, turns: Turns): Route[] {
  const path = '/local/switch';
  const read = () => ({
    body: {
      ...switches.read(),
      release: switches.release(),
      weather: switches.isWeatherKnown() ? 'known' : 'unknown',
      browser: switches.agentBrowser().active ? 'active' : 'ended',
      sources: switches.documentedHosts().join(' '),
      turns: turns.ran(),
    },
  });
  return [
    { method: 'GET', path, onlyHere: true, handle: read },
    {
      method: 'GET',
      path: '/local/replies',
      handle: () => ({ body: { replies: demos.map((demo) => [sentenceFor(demo, 'ar'), sentenceFor(demo, 'en')]) } }),
    },
    {
      method: 'POST',
      path,
      onlyHere: true,
      handle({ body }) {
        switches.set(body);
        return read();
      },
    },
  ];
}
