/** Events for a page of this app in a frame: the frame was hidden, or is shown again. */
export const FRAME_HIDDEN = 'app-frame-hidden';
export const FRAME_SHOWN = 'app-frame-shown';

/** Sent to the page around a frame when the user's sites were edited in the frame. */
export const SITES_CHANGED = 'app-sites-changed';
