/** The platform's origin without a trailing slash; empty for the one that serves the page. */
declare const __PLATFORM_ORIGIN__: string;
/** The e-mail of the account that the assistant addresses as the owner; empty for none. */
declare const __OWNER_EMAIL__: string;
