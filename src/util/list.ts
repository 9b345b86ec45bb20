/** Puts an item first and drops what then lies beyond the cap. */
export function pushFront<Item>(list: Item[], item: Item, cap = Number.POSITIVE_INFINITY): void {
  list.unshift(item);
  if (list.length > cap) list.length = cap;
}
