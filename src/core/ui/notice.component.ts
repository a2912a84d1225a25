import { Component, ElementRef, effect, inject } from '@angular/core';
import { ownNotices } from './notices';

/** Least width of the gap between a bar's buttons in which a notice can be read. */
const LEAST_PX = 120;

interface Gap {
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly height: number;
}

/**
 * Shows the app's passing notices in the page's bar, over the heading, where they cover no button that commands
 * or saves. Only the notice's own button takes taps: all others go to what lies beneath.
 */
@Component({
  selector: 'app-notice',
  template: `
    @if (notices.shown(); as text) {
      <div class="notice">
        <span role="status">{{ text }}</span>
        <button type="button" (click)="notices.close()">关闭</button>
      </div>
    }
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 70000;
      display: flex;
      align-items: flex-start;
      justify-content: center;
      pointer-events: none;
    }
    .notice {
      display: flex;
      align-items: center;
      max-width: var(--app-form-width);
      min-height: 100%;
      padding-inline-start: var(--app-space-s);
      border: 1px solid var(--app-accent);
      border-radius: var(--app-radius);
      background: var(--app-raised);
      box-shadow: 0 2px 8px var(--app-shade);
      font-size: var(--app-font-small);
      line-height: 1.3;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    @media (width >= 700px) {
      .notice {
        font-size: var(--app-font);
      }
    }
    button {
      flex: none;
      align-self: start;
      min-width: var(--app-touch);
      color: var(--app-accent);
      pointer-events: auto;
    }
  `,
})
export class NoticeComponent {
  protected readonly notices = ownNotices;
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  constructor() {
    effect((onCleanup) => {
      if (!this.notices.shown()) return;
      // The page beneath may change, and its bar with it, while the notice is shown.
      let frame = 0;
      const follow = () => {
        const { left, right, top, height } = gap();
        const { style } = this.host;
        [style.left, style.top] = [`${left}px`, `${top}px`];
        [style.width, style.height] = [`${right - left}px`, `${height}px`];
        frame = requestAnimationFrame(follow);
      };
      follow();
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }
}

/**
 * Returns the gap between the buttons of the visible page's bar. Pages without a toolbar mark another element
 * as their bar by the class `app-bar`.
 */
function gap(): Gap {
  const pages = '.ion-page:not(.ion-page-hidden)';
  const bars = document.querySelectorAll(`${pages} ion-toolbar, ${pages} .app-bar`);
  const isInSight = (one: Element) =>
    one.clientHeight > 0 && one.getBoundingClientRect().bottom > 0;
  const bar = [...bars].filter(isInSight).at(-1);
  const { left, right, top, height } = (bar ?? document.body).getBoundingClientRect();
  const whole = { left: left + 8, right: right - 8, top: top + 4, height: bar ? height - 8 : 48 };
  const edge = (slot: string) => bar?.querySelector(`[slot=${slot}]`)?.getBoundingClientRect();
  const inner = {
    ...whole,
    left: Math.max(whole.left, edge('start')?.right ?? 0),
    right: Math.min(whole.right, edge('end')?.left ?? Infinity),
  };
  return inner.right - inner.left < LEAST_PX ? whole : inner;
}
