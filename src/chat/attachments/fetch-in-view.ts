import { once } from '../../shell/kit/account/once';
import { onPlatformBack } from '../../shell/kit/account/platform-back';
import { cameOf, triedAgain } from '../../shell/kit/account/tried-again';
import { fetchServerBlob, keptBlobUrlFor, type PlatformFile } from './file-addresses';
import { refreshSessionFiles } from './session-files';

interface Picture {
  file: PlatformFile | undefined;
  /** Gets the address of the bytes; an empty one when they can't be had. */
  show: (address: string) => void;
}

/** The pictures that are to be fetched, by the elements that stand for them until then. */
const pictures = new WeakMap<Element, Picture>();
const inView = new Set<Element>();
/** Those of which this phone turned out to have no copy. */
const missing = new WeakSet<Element>();
/** Those that got no answer wait behind the others: one may never get any. */
let lost = new WeakSet<Element>();
let fetching = false;
const settle = triedAgain(fetchAll);
/** A picture that was deleted on another phone shows here until the next start. */
const dropDeleted = once(async () => {
  await refreshSessionFiles();
  return true;
});
onPlatformBack(fetchAll);

const observer = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) inView.add(target);
      else inView.delete(target);
    }
    const come = entries.filter(({ isIntersecting }) => isIntersecting);
    void Promise.all(come.map(({ target }) => showKept(target))).then(fetchAll);
  },
  { rootMargin: '100px' },
);

/** Has a picture of the platform's fetched once the element that stands for it is near the view. */
export function fetchInView(file: Picture['file'], show: Picture['show']) {
  return (place?: Element) => {
    if (!place) return;
    pictures.set(place, { file, show });
    observer.observe(place);
  };
}

/** What has to be fetched waits for its turn. */
async function showKept(place: Element): Promise<void> {
  const { file, show } = pictures.get(place) as Picture;
  const address = await keptBlobUrlFor(file);
  if (address) {
    end(place);
    show(address);
    dropDeleted();
  } else missing.add(place);
}

/** One after the other: side by side, all of them would come late over a weak network. */
async function fetchAll(): Promise<void> {
  if (fetching) return;
  fetching = true;
  for (let place = nextInView(); place; place = nextInView()) {
    const { file, show } = pictures.get(place) as Picture;
    try {
      const address = await fetchServerBlob(file);
      settle(true);
      show(address);
    } catch (error) {
      const came = cameOf(error);
      settle(came);
      if (came === false) {
        lost.add(place);
        break;
      }
      show('');
    }
    end(place);
  }
  fetching = false;
}

function end(place: Element): void {
  observer.unobserve(place);
  inView.delete(place);
}

function nextInView(): Element | undefined {
  const places = [...inView].filter((place) => missing.has(place));
  if (places.length === 0) return undefined;
  const others = places.filter((place) => !lost.has(place));
  if (others.length === 0) lost = new WeakSet();
  return (others.length ? others : places).reduce(lower);
}

/** Whoever follows the conversation looks at its end, and what comes there pushes the others out of view. */
function lower(one: Element, other: Element): Element {
  return one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING ? other : one;
}
