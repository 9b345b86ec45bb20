/** Remembers the rows and cards on view. The call that it gives scrolls to one that has come since, if it is out of sight. */
export function newRowWatch(): () => void {
  const rows = () => [...document.querySelectorAll('.list-row, article')];
  const before = new Set(rows());
  return () =>
    rows()
      .find((row) => !before.has(row))
      ?.scrollIntoView({ block: 'nearest' });
}
