/**
 * Writes what is dictated at the end of a text, while the user goes on editing it. Each result replaces the dictated
 * part alone. Where the user has corrected that part, it stays as it is now, and only further words are added.
 */
export function dictateInto(field: HTMLTextAreaElement): (text: string) => void {
  let shown = field.value;
  let start = shown.length;
  let end = start;
  let heard = 0;
  /** How many words of the dictation are the user's own now. */
  let settled = 0;

  function followEdits(): void {
    const { value } = field;
    if (value === shown) return;
    const [from, to] = changedPart(shown, value);
    const moved = value.length - shown.length;
    if (to <= start) {
      start += moved;
      end += moved;
    } else if (from < end) {
      settled = heard;
      end = Math.max(end, to) + moved;
      start = end;
    }
  }

  return (text) => {
    if (!text.trim()) return;
    followEdits();
    const words = text.trim().split(/\s+/);
    const fresh = settled ? words.slice(settled).join(' ') : text.trim();
    const needsSpace = fresh !== '' && /\S$/.test(field.value.slice(0, start));
    const written = needsSpace ? ` ${fresh}` : fresh;
    if (written !== field.value.slice(start, end)) {
      const { selectionStart, selectionEnd } = field;
      // Who writes at its end goes on there.
      const follows = selectionStart === end && selectionEnd === end;
      field.setRangeText(written, start, end, follows ? 'end' : 'preserve');
      // Whoever keeps what is typed there keeps this too.
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }
    end = start + written.length;
    heard = words.length;
    shown = field.value;
  };
}

/** Between which places of the old text the new one differs. */
function changedPart(before: string, after: string): [from: number, to: number] {
  const shorter = Math.min(before.length, after.length);
  let from = 0;
  while (from < shorter && before[from] === after[from]) from++;
  let same = 0;
  while (same < shorter - from && before.at(-1 - same) === after.at(-1 - same)) same++;
  return [from, before.length - same];
}
