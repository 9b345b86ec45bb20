/** One text of the interface in both languages; no row may have only one. */
export interface Text {
  ar: string | Forms;
  en: string | Forms;
}

/**
 * A text whose words change with the number `{n}` in it. Arabic has a form for 1, for 2, for 3 to 10 (`few`), for 11 to
 * 99 (`many`) and for whole hundreds and broken numbers (`other`), and may say 0 in words (`zero`).
 */
export type Forms = Partial<Record<Intl.LDMLPluralRule, string>> & { other: string };

export type TextTable = Record<string, Text>;
