import { DAY_MS } from '../src/util/time';

const MB = 1024 ** 2;

/** Apps as a phone has them. The system does not tell the size, the name and the last use of each. */
export const SAMPLE_APPS = [
  { name: 'خرائط عمّان', packageName: 'com.example.maps', sizeBytes: 1536 * MB, lastUsedAt: Date.now() - DAY_MS },
  { name: 'Family Photos', packageName: 'com.example.photos', sizeBytes: 734 * MB, lastUsedAt: Date.now() },
  { name: 'حاسبة', packageName: 'com.example.calculator', sizeBytes: 900 * 1024, lastUsedAt: 0 },
  { name: '', packageName: 'com.example.updater', sizeBytes: 48.5 * MB },
  { name: 'Radio', packageName: 'com.example.radio', lastUsedAt: Date.now() - 40 * DAY_MS },
];
