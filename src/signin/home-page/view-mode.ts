/*
 * Holds the chosen view mode in a signal and in localStorage, and turns mode and card count into
 * the arrangement to draw.
 */
import { Injectable, signal } from '@angular/core';

const MODES = ['list', 'compact', 'detail'] as const;
export type ViewMode = (typeof MODES)[number];

const KEY = 'HOME_PAGE_VIEW_MODE';

export const VIEW_MODE_LABELS: Readonly<Record<ViewMode, string>> = {
  list: '列表模式（默认）',
  compact: '紧凑模式',
  detail: '详细模式',
};

/** How the home page arranges its cards; kept across restarts. */
@Injectable({ providedIn: 'root' })
export class ViewModeChoice {
  /**
   * A missing or unknown stored text matches no mode and falls back to 'list'.
   */
  private readonly chosen = signal<ViewMode>(
    MODES.find((mode) => mode === localStorage.getItem(KEY)) ?? 'list',
  );
  readonly mode = this.chosen.asReadonly();

  choose(mode: ViewMode): void {
    localStorage.setItem(KEY, mode);
    this.chosen.set(mode);
  }
}

/** Few cards are shown large, many small. */
export function arrangement(mode: ViewMode, count: number): string {
  if (mode !== 'compact') return mode;
  if (count === 2) return 'medium';
  // Two cards are settled above, so 5 give 'large' and 6 give 'compact'.
  return count < 6 ? 'large' : 'compact';
}
