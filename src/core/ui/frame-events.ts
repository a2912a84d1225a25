/** What a page of this app in a frame is told when the frame goes out of sight, and when it is back. */
export const FRAME_HIDDEN = 'app-frame-hidden';
export const FRAME_SHOWN = 'app-frame-shown';

/** What the page around a frame is told when the user's sites are edited there. */
export const SITES_CHANGED = 'app-sites-changed';
