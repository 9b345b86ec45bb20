/*
 * The page without the app: the markup and the style sheet that the app shows, and plain handlers for the same taps. Both
 * functions run in a page.
 */

/** What the app's page shows right now, without any script. */
export function bareMarkup(): string {
  const page = document.documentElement.cloneNode(true);
  const nodes = document.createTreeWalker(page);
  const superfluous: ChildNode[] = [];
  while (nodes.nextNode()) {
    const node = nodes.currentNode;
    if (node instanceof Comment || node instanceof HTMLScriptElement) superfluous.push(node);
  }
  for (const node of superfluous) node.remove();
  return `<!doctype html>${(page as Element).outerHTML}`;
}

/** Answers the taps of the bench as the app does, with what the measures need and nothing more. */
export function answerTaps({ stored, emptyChat }: { stored: string; emptyChat: string }) {
  /** An element as its name, its attributes and what stands in it. */
  type Plan = [svg: boolean, name: string, attributes: [string, string][], content: (Plan | string)[]];

  const byId = (id: string) => document.getElementById(id) as HTMLElement;
  const log = byId('chatLog');
  const scroll = byId('homeScroll');
  const note = byId('engineNote');
  const field = byId('composerInput') as HTMLTextAreaElement;
  const sendButton = byId('sendBtn') as HTMLButtonElement;
  const state = JSON.parse(stored);
  const bubbles = [...log.children].map(planOf);
  const newest = (role: string) => bubbles[[...log.children].findLastIndex((bubble) => bubble.matches(role))] as Plan;
  const [question, answer] = [newest('.user'), newest('.bexaro')];
  const typing: Plan = [false, 'div', [['class', 'msg bexaro typing']], Array(3).fill([false, 'i', [], []])];

  byId('splash').remove();
  byId('menuBtn').addEventListener('click', () => showDrawer(true));
  byId('drawer').addEventListener('click', ({ target }) => {
    const empty = (target as Element).textContent?.trim() === emptyChat;
    showDrawer(false);
    byId('welcomeCard').hidden = byId('suggestions').hidden = !empty;
    log.replaceChildren(...(empty ? [] : bubbles.map(build)));
    scroll.scrollTop = scroll.scrollHeight;
  });
  sendButton.addEventListener('click', () => {
    const bubble = build(question);
    const text = bubble.querySelector('.text > div');
    if (text) text.textContent = field.value;
    field.value = '';
    append(bubble);
    log.append(build(typing));
    showTurn(true);
    setTimeout(() => {
      log.lastChild?.remove();
      append(build(answer));
      showTurn(false);
    }, 100);
  });

  return {
    save() {
      state.userName = String(performance.now());
      const text = JSON.stringify(state);
      localStorage.setItem('state', text);
      localStorage.setItem('copy', text);
    },
  };

  function showDrawer(shown: boolean): void {
    byId('drawer').hidden = byId('drawerScrim').hidden = !shown;
  }

  /** The log holds a hundred messages; of these, the browser skips the older ones while they are off screen. */
  function append(bubble: Element): void {
    log.querySelector('.older')?.remove();
    log.querySelector('.older ~ :not(.older)')?.classList.add('older');
    log.append(bubble);
  }

  function showTurn(underWay: boolean): void {
    sendButton.disabled = underWay;
    byId('avatarWrap').dataset.state = underWay ? 'working' : 'waiting';
    note.hidden = !underWay;
    note.textContent = 'بكسارو يفكر…';
    scroll.scrollTop = scroll.scrollHeight;
  }

  function planOf(element: Element): Plan {
    const content = [...element.childNodes].filter((node) => node instanceof Element || node.textContent?.trim());
    return [
      element instanceof SVGElement,
      element.localName,
      [...element.attributes].map(({ name, value }) => [name, value]),
      content.map((node) => (node instanceof Element ? planOf(node) : (node.textContent ?? ''))),
    ];
  }

  function build([svg, name, attributes, content]: Plan): Element {
    const element = svg ? document.createElementNS('http://www.w3.org/2000/svg', name) : document.createElement(name);
    for (const [attribute, value] of attributes) element.setAttribute(attribute, value);
    for (const part of content) element.append(typeof part === 'string' ? part : build(part));
    return element;
  }
}
