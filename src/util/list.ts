/** Puts an item first and drops what then lies beyond the cap. */
export function pushFront<Item>(list: Item[], item: Item, cap = Number.POSITIVE_INFINITY): void {
  list.unshift(item);
  if (list.length > cap) list.length = cap;
}

/** Takes an item out of its list in place; false when it is not there. */
export function takeOut<Item>(list: Item[], item: Item | undefined): boolean {
  const place = item === undefined ? -1 : list.indexOf(item);
  if (place >= 0) list.splice(place, 1);
  return place >= 0;
}
