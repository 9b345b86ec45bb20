/** A page of the platform for people, such as one that asks for their consent. The texts are taken as markup. */
export function page(title: string, content: string, script: string): string {
  return `<!doctype html>
<html lang="ar" dir="rtl">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <link rel="icon" href="data:,">
  <title>${title}</title>
  <style>
    body { max-width: 30rem; margin: 2rem auto; padding: 0 1rem; font: 1.1rem/1.7 system-ui; color-scheme: light dark }
    button { display: block; width: 100%; margin-block: 0.5rem; padding: 0.6rem 1rem; font: inherit }
  </style>
  <h1>${title}</h1>
  ${content}
  <p role="status"></p>
  <script type="module">${script}</script>
</html>`;
}
