/** A command whose answer takes longer counts as failed, so that the page can be used again. */
export const COMMAND_TIMEOUT_MS = 15_000;
