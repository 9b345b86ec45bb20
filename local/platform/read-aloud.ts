/** What a language model is told in a call. */
export const READ_ALOUD = 'Your answer is read aloud in a call: two or three sentences are enough.';
