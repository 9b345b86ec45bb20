const KB = 1024;
const MB = KB * KB;

/** A size in bytes as people read it; a missing one is 0. */
export function formatFileSize(size: unknown): string {
  const bytes = Number(size) || 0;
  if (bytes > MB) return `${(Math.round((bytes / MB) * 10) / 10).toFixed(1)} MB`;
  return bytes > KB ? `${Math.round(bytes / KB)} KB` : `${bytes} B`;
}
