import { deviceList } from '../../store/device-list';
import { defineBareRecord, type RecordOf } from '../../store/records/define';
import { filledOr, optionalText } from '../../store/records/fields';
import { textOf, textsOf } from '../../util/text';
import { nowIso } from '../../util/time';

const asItCame = (value: unknown) => value ?? null;

/** A request that the platform knows under a key, with what it last said of it. */
export const foundryRequest = defineBareRecord({
  key: textOf,
  description: textOf,
  kindHint: optionalText(),
  inputs: textsOf,
  outputs: textsOf,
  tools: textsOf,
  permissions: textsOf,
  stage: filledOr(() => 'requested'),
  status: filledOr(() => 'proposed'),
  requestedAt: filledOr(nowIso),
  lastCheckedAt: optionalText(),
  live: asItCame,
  testResults: asItCame,
  /** Why the last refresh by itself brought nothing. */
  lastAutoError: optionalText(),
});
export type FoundryRequest = RecordOf<typeof foundryRequest>;

const requests = deviceList('bexaro.vorla.foundry', foundryRequest);

/** The user's requests, the newest first. */
export function listFoundryRequests(): FoundryRequest[] {
  return requests.own();
}

export function getFoundryRequest(key: string): FoundryRequest | null {
  return listFoundryRequests().findLast((request) => request.key === key) ?? null;
}

export function removeFoundryRequest(key: string): FoundryRequest[] {
  const removed = listFoundryRequests().filter((request) => request.key === key);
  requests.replace((all) => all.filter((request) => !removed.includes(request)));
  return listFoundryRequests();
}

/** Follows a request from now on. Its owner is who asked, whoever uses the app by now. */
export function trackRequest(request: FoundryRequest): void {
  const known = requests
    .all()
    .findLast(({ key, ownerEmail }) => key === request.key && ownerEmail === request.ownerEmail);
  if (known) updateRequest(known, request);
  else requests.replace((all) => [request, ...all]);
}

/** Takes over what became known of a request. One that was removed meanwhile stays away. */
export function updateRequest(request: FoundryRequest, news: Partial<FoundryRequest>): void {
  Object.assign(request, news);
  requests.save();
}
