/*
 * What the oldest web views that the app runs in lack. `lib` in tsconfig.json lists what the language has from here, and
 * the type check names whatever is newer. Of the page's own objects it knows no age: those have to be looked up.
 */

// The page itself says so then, and nothing may cover that.
if (document.getElementById('tooOld')) throw new Error('The app does not run in a web view this old');

export const ofLists = {
  at(place: number) {
    return this[place < 0 ? this.length + place : place];
  },
  findLastIndex(fits: (entry: unknown, place: number, list: unknown[]) => unknown) {
    let place = this.length - 1;
    while (place >= 0 && !fits(this[place], place, this)) place--;
    return place;
  },
  findLast(fits: (entry: unknown, place: number, list: unknown[]) => unknown) {
    return this[this.findLastIndex(fits)];
  },
  toReversed: onCopy('reverse'),
  toSorted: onCopy('sort'),
  toSpliced: onCopy('splice'),
  with(place: number, entry: unknown) {
    const copy = this.slice();
    copy[place < 0 ? copy.length + place : place] = entry;
    return copy;
  },
} as Record<string, unknown> & ThisType<unknown[]>;

standIn(Array.prototype, ofLists);
standIn(Object.getPrototypeOf(Uint8Array.prototype), ofLists);
standIn(String.prototype, { at: ofLists.at });
const { hasOwnProperty: has } = Object.prototype;
standIn(Object, { hasOwn: (thing: object, key: PropertyKey) => has.call(thing, key) });
standIn(Element.prototype, {
  get role() {
    return this.getAttribute('role');
  },
  set role(role) {
    this.setAttribute('role', role ?? '');
  },
  checkVisibility() {
    return this.getClientRects().length > 0;
  },
});

if (!Reflect.has(HTMLElement.prototype, 'inert')) {
  standIn(HTMLElement.prototype, {
    get inert() {
      return this.hasAttribute('inert');
    },
    // What lies over the page takes the taps. Screen readers and the keyboard have to be kept off it.
    set inert(on) {
      this.toggleAttribute('inert', on);
      this.ariaHidden = on ? 'true' : null;
    },
  });
  const isCovered = (place: HTMLElement) => place.closest('[inert]') !== null;
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    if (!isCovered(target as HTMLElement)) return;
    (target as HTMLElement).blur();
    if (relatedTarget instanceof HTMLElement && !isCovered(relatedTarget)) relatedTarget.focus();
  });
}

if (!CSS.supports('field-sizing', 'content')) growFields();

/** Keeps each field of several lines as high as its text, whoever writes there. */
export function growFields(): void {
  const { prototype } = HTMLTextAreaElement;
  for (const name of ['value', 'defaultValue'] as const) {
    const own = Object.getOwnPropertyDescriptor(prototype, name) as PropertyDescriptor;
    Object.defineProperty(prototype, name, {
      ...own,
      set(text) {
        own.set?.call(this, text);
        fitSoon(this);
      },
    });
  }
  const { setRangeText } = prototype;
  prototype.setRangeText = function (...change: unknown[]) {
    Reflect.apply(setRangeText, this, change);
    fitSoon(this);
  };
  for (const type of ['input', 'focusin', 'reset']) {
    document.addEventListener(type, ({ target }) => {
      // The field itself, or those of the form that is emptied.
      for (const field of document.querySelectorAll('textarea')) if ((target as Node).contains(field)) fitSoon(field);
    });
  }
}

/** Before the next frame, in which a field that is being drawn stands in the page. */
function fitSoon(field: HTMLTextAreaElement): void {
  requestAnimationFrame(() => {
    field.style.blockSize = 'auto';
    const { offsetHeight, clientHeight, scrollHeight } = field;
    if (offsetHeight) field.style.blockSize = `${scrollHeight + offsetHeight - clientHeight}px`;
  });
}

function onCopy(change: 'reverse' | 'sort' | 'splice') {
  return function (this: unknown[], ...how: unknown[]) {
    const copy = this.slice();
    Reflect.apply(copy[change], copy, how);
    return copy;
  };
}

function standIn<Owner extends object>(owner: Owner, members: object & ThisType<Owner>): void {
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(members))) {
    if (!(name in owner)) Object.defineProperty(owner, name, { ...member, enumerable: false });
  }
}
