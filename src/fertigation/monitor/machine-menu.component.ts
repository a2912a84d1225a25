/*
 * Draws the menu as two sections that open and close, followed by rows for refreshing and closing.
 * The first section lists the entries handed in for this machine, the second the fixed PAGES and a
 * row for clearing the cache. The component does nothing about a choice itself: a click on such a
 * row is emitted, and the parent has to act on it. Its only own state is which sections are open.
 */
import { Component, input, output, signal } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { MenuEntry } from '@core/canvas/device-menu';
import { textsOf } from '@core/i18n/language';
import { IconComponent } from '@core/ui/icon.component';
import { fertilizer, fertilizerMenu } from './fertilizer.texts';

/** Pages that every machine has, by their routes; "system" depends on the user. */
const PAGES = [
  ['manual-operation', 'manual_operation'],
  ['water-group-manage', 'grouping'],
  ['curve', 'curve'],
  ['history', 'history'],
  ['system', 'system'],
] as const;

/**
 * Taken from the first parts of PAGES, so a row added there widens this type, and code that
 * handles the routes is checked against it.
 */
export type SystemPage = (typeof PAGES)[number][0];

/** What the machine adds to the menu, and what all machines have. */
@Component({
  selector: 'app-machine-menu',
  imports: [IconComponent, IonItem, IonList],
  template: `
    <h2>{{ title }}</h2>
    <ion-list>
      <ion-item
        button
        [detail]="false"
        [attr.aria-expanded]="activeMachine()"
        (click)="activeMachine.set(!activeMachine())"
      >
        {{ uis.machineMenu }}
        <app-icon slot="end" [name]="activeMachine() ? 'down' : 'back'" />
      </ion-item>
      @if (activeMachine()) {
        @for (entry of entries(); track $index) {
          <ion-item class="inner" button detail (click)="entryChosen.emit(entry)">
            {{ entry.name }}
          </ion-item>
        }
      }
      <ion-item
        button
        [detail]="false"
        [attr.aria-expanded]="activeSystem()"
        (click)="activeSystem.set(!activeSystem())"
      >
        {{ uis.systemMenu }}
        <app-icon slot="end" [name]="activeSystem() ? 'down' : 'back'" />
      </ion-item>
      @if (activeSystem()) {
        @for (page of pages; track page[0]) {
          <ion-item class="inner" button detail (click)="pageChosen.emit(page[0])">
            {{ uis[page[1]] }}
          </ion-item>
        }
        <ion-item class="inner" button [detail]="false" (click)="cacheCleared.emit()">
          {{ uis.clearCache }}
        </ion-item>
        @if (failed()) {
          <ion-item class="inner" button [detail]="false" (click)="closed.emit()">
            {{ uis.closemenu }}
          </ion-item>
        }
      }
      <ion-item button [detail]="false" (click)="refreshed.emit()">{{ uis.refresh }}</ion-item>
      <ion-item button [detail]="false" (click)="closed.emit()">{{ uis.closemenu }}</ion-item>
    </ion-list>
  `,
  styles: `
    h2 {
      margin: 0;
      padding: var(--app-space-m);
      font-size: var(--app-font-large);
    }
    ion-item {
      --min-height: var(--app-touch);
    }
    .inner {
      --background: var(--app-raised);
      --padding-start: var(--app-space-l);
    }
  `,
})
export class MachineMenuComponent {
  /**
   * May be empty, and then the opened section has no rows. The rows are tracked by position, so
   * two entries with the same name do no harm.
   */
  readonly entries = input.required<readonly MenuEntry[]>();
  /** The machine's own rows could not be read. */
  readonly failed = input.required<boolean>();

  readonly entryChosen = output<MenuEntry>();
  /**
   * Emits the route, such as "water-group-manage", not the text key "grouping" beside it.
   */
  readonly pageChosen = output<SystemPage>();
  readonly cacheCleared = output();
  readonly refreshed = output();
  readonly closed = output();

  protected readonly title = textsOf(fertilizer).menu;
  /**
   * The second part of each PAGES row is looked up here, so it must be a key of these texts.
   */
  protected readonly uis = textsOf(fertilizerMenu);
  /**
   * The template reaches only members of the class, not constants of the module.
   */
  protected readonly pages = PAGES;
  /**
   * Independent of activeSystem: both sections start closed and both may be open at once.
   */
  protected readonly activeMachine = signal(false);
  protected readonly activeSystem = signal(false);
}
