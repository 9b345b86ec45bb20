/** What a model wrote, without its thoughts and without the marks that the conversation would show as they stand. */
export function plainAnswer(written: string): string {
  return written
    .replace(/^.*<\/think>/s, '')
    .replace(/^\s*<think>.*/s, '')
    .replace(/^ *#{2,} +/gm, '')
    .replace(/(?<![\w)*])\*\*(?=[^\s*])(.*?[^\s*])\*\*(?![\w*])/g, '$1')
    .trim();
}
