import { onPlatformBack } from '../../shell/kit/account/platform-back';
import { cameOf, triedAgain } from '../../shell/kit/account/tried-again';
import { fetchServerBlob, type PlatformFile } from './file-addresses';

interface Picture {
  file: PlatformFile | undefined;
  /** Gets the address of the bytes; an empty one when they can't be had. */
  show: (address: string) => void;
}

/** The pictures that are to be fetched, by the elements that stand for them until then. */
const pictures = new WeakMap<Element, Picture>();
const inView = new Set<Element>();
/** Those that got no answer wait behind the others: one may never get any. */
let lost = new WeakSet<Element>();
let fetching = false;
const settle = triedAgain(fetchAll);
onPlatformBack(fetchAll);

const observer = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting } of entries) {
      if (isIntersecting) inView.add(target);
      else inView.delete(target);
    }
    void fetchAll();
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

/** One after the other: side by side, all of them would come late over a weak network. */
async function fetchAll(): Promise<void> {
  if (fetching) return;
  fetching = true;
  while (inView.size) {
    const place = nextInView();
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
    observer.unobserve(place);
    inView.delete(place);
  }
  fetching = false;
}

function nextInView(): Element {
  const places = [...inView];
  const others = places.filter((place) => !lost.has(place));
  if (others.length === 0) lost = new WeakSet();
  return (others.length ? others : places).reduce(lower);
}

/** Whoever follows the conversation looks at its end, and what comes there pushes the others out of view. */
function lower(one: Element, other: Element): Element {
  return one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING ? other : one;
}
