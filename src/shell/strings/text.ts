/** One text of the interface in both languages; no row may have only one. */
export interface Text {
  ar: string;
  en: string;
}

export type TextTable = Record<string, Text>;
