/**
 * The window that the user looks at: for a page of this app in a frame that of the page around it. Undefined
 * where this one is it, or stands in a page of another host.
 */
export function outerWindow(): Window | undefined {
  try {
    // Throws for a frame on a page of another host.
    return window !== top && top?.location.origin === location.origin ? top : undefined;
  } catch {
    return undefined;
  }
}
