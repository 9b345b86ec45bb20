import motions from '../../public/signs/motion-map.json';
import signs from '../../public/signs/sign-map.json';

/** A page that was itself opened from files, as in the phone's host app, may fetch none. */
export function canFetchFiles(): boolean {
  return location.protocol !== 'file:';
}

/** The maps as the app was built with them, for such a page alone: elsewhere a map that can't be had is missing. */
export function mapCopies(): { motions: unknown; signs: unknown } | undefined {
  return canFetchFiles() ? undefined : { motions, signs };
}
