/** What leads to the sign-in from the kit's own notes; its screen fills it in. */
export const signInDoor = { open: () => {} };
