import { DestroyRef, Directive, ElementRef, afterNextRender, inject, input } from '@angular/core';

export type Point = readonly [x: number, y: number];

const LEG_MS = 600;

/**
 * Returns the steps of the arrow's animation. Each leg of the way is a move that is slow at both ends, and
 * between two legs the arrow turns.
 */
function flowKeyframes(way: readonly Point[]): Keyframe[] {
  const legs = way.length - 1;
  return way.slice(1).flatMap(([x, y], i) => {
    const [fromX, fromY] = way[i]!;
    const angle = (Math.atan2(y - fromY, x - fromX) * 180) / Math.PI;
    const at = (px: number, py: number) => `translate(${px}px, ${py}px) rotate(${angle}deg)`;
    return [
      { offset: i / legs, transform: at(fromX, fromY), easing: 'ease-in-out' },
      { offset: (i + 1) / legs, transform: at(x, y) },
    ];
  });
}

/** Sends its element along a pipe, over and over, for as long as the element is there. */
@Directive({ selector: '[appFlowArrow]' })
export class FlowArrowDirective {
  readonly way = input.required<readonly Point[]>({ alias: 'appFlowArrow' });

  constructor() {
    const arrow = inject<ElementRef<SVGElement>>(ElementRef).nativeElement;
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const keyframes = flowKeyframes(this.way());
      if (matchMedia('(prefers-reduced-motion: reduce)').matches) {
        arrow.style.transform = String(keyframes[0]?.['transform']);
        return;
      }
      const flow = arrow.animate(keyframes, {
        duration: LEG_MS * (this.way().length - 1),
        iterations: Infinity,
      });
      // An animation without an end keeps its element, and the whole page with it, in memory.
      destroyed.onDestroy(() => flow.cancel());
    });
  }
}
