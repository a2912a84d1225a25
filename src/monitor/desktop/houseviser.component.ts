import { Component, computed, input } from '@angular/core';
import { HouseNet, HouseViewData } from './house-data';

/** Where the bar of each net or curtain lies in the drawing, and its label. */
const NET_PLACES = [
  { x: 110, y: 34, width: 160, height: 6, textX: 195, textY: 68 },
  { x: 130, y: 170, width: 130, height: 6, textX: 195, textY: 160 },
  { x: 435, y: 185, width: 130, height: 6, textX: 525, textY: 218 },
  { x: 97, y: 230, width: 6, height: 130, textX: 97, textY: 220 },
  { x: 505, y: 90, width: 46, height: 6, textX: 525, textY: 80 },
  { x: 435, y: 170, width: 130, height: 6, textX: 525, textY: 160 },
  { x: 115, y: 250, width: 6, height: 130, textX: 185, textY: 392 },
  { x: 600, y: 230, width: 6, height: 130, textX: 620, textY: 392 },
] as const;

const FAN_PLACES = [
  { fan: 'circle_fan', x: 200, y: 222, textY: 270 },
  { fan: 'fan1', x: 260, y: 342, textY: 302 },
  { fan: 'fan2', x: 365, y: 342, textY: 302 },
  { fan: 'fan3', x: 470, y: 342, textY: 302 },
] as const;

/** Schematic drawing of one greenhouse zone with the state of its nets, curtains and fans. */
@Component({
  selector: 'app-houseviser',
  templateUrl: './houseviser.component.html',
  styleUrl: './houseviser.component.scss',
})
export class HouseviserComponent {
  readonly viser_data = input.required<HouseViewData>();

  protected readonly nets = computed(() =>
    this.viser_data().nets.map((net, i) => {
      const place = NET_PLACES[i]!;
      const open = net.value / 100;
      // Lying bars fill from the left, standing ones from the top.
      const lies = place.width > place.height;
      return {
        place,
        filledWidth: lies ? place.width * open : place.width,
        filledHeight: lies ? place.height : place.height * open,
        label: netLabel(net),
      };
    }),
  );

  protected readonly fans = computed(() =>
    FAN_PLACES.map((place) => ({ ...place, ...this.viser_data()[place.fan] })),
  );

  protected readonly curton = computed(() => {
    const { name, onoff } = this.viser_data().curton;
    return { onoff, label: onoff ? name : '湿帘' };
  });
}

function netLabel({ name, value, forward, backward }: HouseNet): string {
  const motion = forward ? '>>>' : backward ? '<<<' : '';
  return `${motion}${name} ${value}%`;
}
