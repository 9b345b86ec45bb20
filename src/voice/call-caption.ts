import { render } from 'lit-html';
import { mixedLines } from '../shell/kit/mixed-text';

/** What is being said in a call, to read along: a long reply moves on with the voice, sentence by sentence. */

/** How far into the text the voice has come. */
let spokenTo = 0;
/** Where the voice has brought the text; who has scrolled on by hand reads at their own pace. */
let followedTo = 0;

export function showCaption(text: string): void {
  const line = captionLine();
  if (!line) return;
  render(mixedLines(text), line);
  line.scrollTop = 0;
  spokenTo = 0;
  followedTo = 0;
}

/** Shows the sentence that is spoken now. The voice leaves out what nobody reads aloud, so its first words are looked for. */
export function followVoice(sentence: string): void {
  const line = captionLine();
  const words = sentence.match(/[\p{L}\p{M}\p{N}]+/gu)?.slice(0, 4);
  if (!line || !words || Math.abs(line.scrollTop - followedTo) > 1) return;
  const start = new RegExp(words.join('[^\\p{L}\\p{N}]*'), 'gu');
  start.lastIndex = spokenTo;
  const found = start.exec(line.textContent ?? '');
  if (!found) return;
  spokenTo = start.lastIndex;
  line.scrollTop += topOfLetter(line, found.index) - line.getBoundingClientRect().top;
  followedTo = line.scrollTop;
}

function topOfLetter(line: HTMLElement, place: number): number {
  const texts = document.createTreeWalker(line, NodeFilter.SHOW_TEXT);
  let before = 0;
  for (let text = texts.nextNode() as Text | null; text; text = texts.nextNode() as Text | null) {
    if (before + text.length > place) {
      const letter = new Range();
      letter.setStart(text, place - before);
      letter.setEnd(text, place - before + 1);
      return letter.getBoundingClientRect().top;
    }
    before += text.length;
  }
  return line.getBoundingClientRect().top;
}

/** A page without a call screen has none. */
function captionLine(): HTMLElement | null {
  return document.getElementById('callLive');
}
