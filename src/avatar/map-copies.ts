import motions from '../../public/signs/motion-map.json';
import signs from '../../public/signs/sign-map.json';
import { canFetchFiles } from '../shell/kit/page';

/** The maps as the app was built with them, for such a page alone: elsewhere a map that can't be had is missing. */
export function mapCopies(): { motions: unknown; signs: unknown } | undefined {
  return canFetchFiles() ? undefined : { motions, signs };
}
