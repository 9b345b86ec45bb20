const drawings = {
  sunrise:
    '<rect width="320" height="200" fill="#1f4a43"/><circle cx="160" cy="130" r="46" fill="#f2c14e"/>' +
    '<path d="M0 140q80-40 160 0t160 0v60H0z" fill="#0a6b5b"/><path d="M0 165q80-30 160 0t160 0v35H0z" fill="#06231d"/>',
  shapes:
    '<rect width="320" height="200" fill="#eeece5"/><circle cx="110" cy="90" r="60" fill="#5cc8b0"/>' +
    '<rect x="150" y="70" width="110" height="90" fill="#f2c14e" opacity=".8"/><path d="M60 180 130 60l70 120z" fill="#0a6b5b" opacity=".7"/>',
};

/** A small vector drawing as a data URL. */
export function picture(name: keyof typeof drawings): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="200" viewBox="0 0 320 200">${drawings[name]}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
