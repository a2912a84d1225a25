/**
 * Returns the outermost window when this page stands in a frame of the app. Returns undefined when the page is no
 * frame, or stands in a page of another host.
 */
export function outerWindow(): Window | undefined {
  try {
    // Reading `top.location` throws in a frame on a page of another host.
    return window !== top && top?.location.origin === location.origin ? top : undefined;
  } catch {
    return undefined;
  }
}
