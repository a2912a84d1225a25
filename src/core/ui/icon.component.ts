/*
 * Draws one icon from a fixed table as inline SVG. The name selects a path string, and a new name
 * only swaps the `d` attribute of the one path element. The drawing is hidden from screen readers,
 * so whatever surrounds it has to supply the words.
 */
import { Component, computed, input } from '@angular/core';

/** Strokes on a 24 × 24 ground, drawn in the colour of the text around them. */
const PATHS = {
  back: 'M15 5l-7 7 7 7',
  menu: 'M4 6h16M4 12h16M4 18h16',
  refresh: 'M20 11a8 8 0 1 0-2.3 6.3M20 4v7h-7',
  language: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM3 12h18M12 3c5 5 5 13 0 18M12 3c-5 5-5 13 0 18',
  add: 'M12 5v14M5 12h14',
  remove: 'M5 7h14M10 7V4h4v3M7 7l1 13h8l1-13M10 11v5M14 11v5',
  edit: 'M4 20l1-5L16 4l4 4L9 19z',
  save: 'M5 4h11l3 3v13H5zM8 4v5h7V4M8 20v-6h8v6',
  close: 'M6 6l12 12M18 6L6 18',
  exit: 'M14 4H5v16h9M10 12h11M17 8l4 4-4 4',
  next: 'M9 5l7 7-7 7',
  up: 'M5 15l7-7 7 7',
  down: 'M5 9l7 7 7-7',
  warning: 'M12 4l9 16H3zM12 10v4M12 17v.5',
  check: 'M5 13l4 4L19 7',
  home: 'M4 11l8-7 8 7v9h-5v-6H9v6H4z',
  settings:
    'M12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM12 3v3M12 18v3M3 12h3M18 12h3M5.6 5.6l2.2 2.2M16.2 16.2l2.2 2.2M18.4 5.6l-2.2 2.2M7.8 16.2l-2.2 2.2',
  mail: 'M4 6h16v12H4zM4 7l8 6 8-6',
  user: 'M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM4 20c1-8 15-8 16 0',
  lock: 'M6 11h12v9H6zM8 11V8a4 4 0 0 1 8 0v3',
  time: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 7v5l3 3',
  stop: 'M7 7h10v10H7z',
  power: 'M12 3v9M6.5 7a8 8 0 1 0 11 0',
  temperature: 'M14 14V5a2 2 0 0 0-4 0v9a4 4 0 1 0 4 0zM12 9v8',
  sun: 'M12 8a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM12 2v3M12 19v3M2 12h3M19 12h3M5 5l2 2M17 17l2 2M19 5l-2 2M7 17l-2 2',
  valve: 'M3 9l9 5-9 5zM21 9l-9 5 9 5zM12 14V6M8 6h8',
  lamp: 'M9 17c0-3-3-4-3-8a6 6 0 0 1 12 0c0 4-3 5-3 8zM10 21h4',
  bell: 'M6 17v-6a6 6 0 0 1 12 0v6l2 2H4zM10 21h4',
  energy: 'M13 3L5 14h6l-1 7 8-11h-6z',
  cloud: 'M7 19a4.5 4.5 0 0 1-.5-9 6 6 0 0 1 11.5.5A4.3 4.3 0 0 1 17 19z',
} as const;

/**
 * Follows the table's keys: a new entry there is a valid name at once, and a name without a
 * drawing does not compile.
 */
export type IconName = keyof typeof PATHS;

/**
 * The size follows the font. At 16px the icon is 24px wide, one pixel for each unit of the view
 * box, with strokes 2px thick; at 32px both double.
 */
@Component({
  selector: 'app-icon',
  template: `<svg viewBox="0 0 24 24" aria-hidden="true"><path [attr.d]="path()" /></svg>`,
  styles: `
    :host {
      display: inline-flex;
    }
    svg {
      width: 1.5em;
      height: 1.5em;
      fill: none;
      stroke: currentColor;
      stroke-width: 2;
      stroke-linecap: round;
      stroke-linejoin: round;
    }
  `,
})
export class IconComponent {
  readonly name = input.required<IconName>();
  /**
   * Needs no fallback, as the type admits only keys of the table. "close" gives two strokes, from
   * 6,6 to 18,18 and from 18,6 to 6,18.
   */
  protected readonly path = computed(() => PATHS[this.name()]);
}
