import { showScreen } from '../shell/screens';
import { displayAmmanMoment } from '../util/time';
import { cycleSteps } from './cycle-screen';
import { newsCountdown, newsCountdownText } from './news/deadlines';
import { filterNewsCards, NEWS_FILTERS } from './news/filters';
import './news/news-screen';

/** The news and the agent's cycle, for tools outside. */
export const newsDoor = {
  countdown: newsCountdown,
  countdownText: newsCountdownText,
  filter: filterNewsCards,
  dateTime: displayAmmanMoment,
  filters: [...NEWS_FILTERS],
  openNews: () => showScreen('news'),
  openCycle: () => showScreen('cycle'),
  cycleSteps: [...cycleSteps.keys()],
  goCycleStep(key: string): boolean {
    const step = cycleSteps.get(key);
    step?.open();
    return step !== undefined;
  },
};
window.BexaroNews = newsDoor;
