/** Events for a page of this app in a frame: the frame was hidden, or is shown again. */
export const FRAME_HIDDEN = 'app-frame-hidden';
export const FRAME_SHOWN = 'app-frame-shown';

/** What the page around a frame is told when the user's sites are edited there. */
export const SITES_CHANGED = 'app-sites-changed';
