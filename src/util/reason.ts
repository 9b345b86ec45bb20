/** Why something can't be done now: a code for the app, and a sentence that may be shown. */
export interface ReasonResult {
  available: false;
  reason: string;
  message: string;
}

export function unavailable(reason: string, message: string): ReasonResult {
  return { available: false, reason, message };
}
