/*
 * Edits the heating nodes of the selected period: a target temperature and a list of nodes with
 * address, control mode and curve. All periods' configs sit in one signal keyed by period number,
 * and the panel shows the entry of the selected one. Edits to a node go through changeNode and
 * change, which build new objects and pass them to the form that tracks what was typed. When the
 * arrangement of the periods is replaced, only the config on screen is carried over.
 */
import { Component, ElementRef, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CurveTableComponent } from '@core/ui/curve-table.component';
import { IconComponent } from '@core/ui/icon.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { PeriodEditor } from '../period-editor';
import {
  EMPTY_HEATING,
  EMPTY_NODE,
  HeatingConfig,
  HeatingControlMode,
  HeatingCurveRow,
  HeatingNode,
  controlModeFault,
  isAddressTaken,
  sortedCurve,
  withCurve,
} from './heating';
import { perOpening } from './per-opening';

/**
 * What the kept configs depend on. The arrangement is compared by identity, so a new object means
 * that period numbers may stand for other periods.
 */
interface Place {
  readonly arrangement: object;
  readonly period: number;
  readonly isOpen: boolean;
}

/**
 * The heating nodes of the selected period. Controllers do not take them yet: they last while the page is
 * open and the periods stay as they are. Hide the panel while it is not wanted.
 */
@Component({
  selector: 'app-heating',
  imports: [
    IconComponent,
    CurveTableComponent,
    InputFieldComponent,
    PhraseFieldComponent,
    RuleActionsComponent,
  ],
  templateUrl: './heating.component.html',
  styleUrls: ['./panels.scss', './heating.component.scss'],
})
export class HeatingComponent {
  private readonly periods = inject(PeriodEditor);
  private readonly message = inject(AlertToastPresenter);

  /** By the number of their period. The one on screen stays when its period gets another start. */
  private readonly configs = linkedSignal<Place, Readonly<Record<number, HeatingConfig>>>({
    // Without a selected period the key is 0, here as well as in config and change.
    source: () => ({
      arrangement: this.periods.arrangement(),
      period: this.periods.selected() ?? 0,
      isOpen: this.periods.isOpen(),
    }),
    // Within one arrangement all configs stay, and the returned value is remembered together with
    // the new period number. After a rearrangement the shown config moves to the new number: with
    // period 2 on screen that is now period 3, the result is { 3: shown }. The others go, as their
    // numbers no longer identify them.
    computation: ({ arrangement, period, isOpen }, previous) => {
      if (previous?.source.arrangement === arrangement) return previous.value;
      // Looks under the old number, since the new one may have belonged to another period. On the
      // first run there is no previous value, and the result is empty.
      const shown = isOpen && previous?.value[previous.source.period];
      return shown ? { [period]: shown } : {};
    },
  });
  /** Who leaves the page is told that they go. */
  private readonly typed = new EntryForm<Readonly<Record<number, HeatingConfig>>>(() => ({}), {
    fields: this.configs,
    // Periods without target and nodes drop out, so one that was typed and emptied again comes to
    // the same as one never touched.
    stored: (configs) =>
      Object.values(configs).filter(
        ({ targetTemperatureC, nodes }) => targetTemperatureC !== '' || nodes.length > 0,
      ),
  });
  protected readonly config = computed(
    () => this.configs()[this.periods.selected() ?? 0] ?? EMPTY_HEATING,
  );
  /**
   * -1 stands for no node; indexing with it gives undefined, which disables the buttons and locks
   * the curve's columns.
   */
  protected readonly selected = perOpening(() => -1);
  protected readonly node = computed(() => this.config().nodes[this.selected()]);

  protected readonly modes = [
    { value: 'opening', text: '开度' },
    { value: 'waterTemperature', text: '水温' },
  ] as const;
  /**
   * The chosen mode locks the other mode's column: 'opening' locks the water temperature. While no
   * mode is chosen, both can be filled.
   */
  protected readonly columns = computed(() => {
    const node = this.node();
    const isLocked = (mode: HeatingControlMode) =>
      !node || (node.controlMode !== '' && node.controlMode !== mode);
    return [
      { field: 'temperatureDifferenceC', heading: '温差', locked: !node },
      { field: 'openingPercent', heading: '开度', locked: isLocked('opening') },
      { field: 'waterTemperatureC', heading: '水温', locked: isLocked('waterTemperature') },
    ] as const;
  });
  protected readonly emptyCurve = EMPTY_NODE.curve;

  protected readonly actions = computed(() => [
    { text: '+ 添加', run: () => this.add() },
    { text: '− 删除', run: () => this.delete(), disabled: !this.node(), isDanger: true },
    { text: '− 修改', run: () => this.modify(), disabled: !this.node() },
  ]);

  /**
   * Its child elements must match the nodes one to one, because modify picks the row by the node's
   * index.
   */
  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  /**
   * Set when editing of an address starts, so that a duplicate can be undone when it ends.
   */
  private addressBefore = '';

  protected change(part: Partial<HeatingConfig>): void {
    const changed = { ...this.config(), ...part };
    this.typed.change({ [this.periods.selected() ?? 0]: changed });
  }

  /**
   * Selects the node as well, so that a change in any row makes that row the current one. An index
   * of -1 matches no node and leaves the list as it was.
   */
  protected changeNode(part: Partial<HeatingNode>, index = this.selected()): void {
    this.selected.set(index);
    const nodes = this.config().nodes.map((node, i) => (i === index ? { ...node, ...part } : node));
    this.change({ nodes });
  }

  private add(): void {
    if (this.config().targetTemperatureC.trim() === '') {
      void this.message.toast('请先设置目标温度');
      return;
    }
    // The node has to be in the list before the selection is computed: with two nodes before, the
    // length is now 3 and index 2 is the new one.
    this.change({ nodes: [...this.config().nodes, EMPTY_NODE] });
    this.selected.set(this.config().nodes.length - 1);
  }

  private delete(): void {
    // Filtering needs the old selection, so it is reset only afterwards.
    this.change({ nodes: this.config().nodes.filter((_, i) => i !== this.selected()) });
    this.selected.set(-1);
  }

  /**
   * Changes nothing itself but moves the focus to the first input of the selected row.
   */
  private modify(): void {
    this.list().nativeElement.children[this.selected()]?.querySelector('input')?.focus();
  }

  protected startAddress(index: number): void {
    this.selected.set(index);
    this.addressBefore = this.config().nodes[index]!.address;
  }

  /**
   * The typed address is already in the config at this point, so a duplicate is replaced by the
   * one noted at the start.
   */
  protected endAddress(index: number): void {
    if (!isAddressTaken(this.config(), index)) return;
    this.changeNode({ address: this.addressBefore }, index);
    void this.message.toast('485地址不能重复');
  }

  /**
   * Without a node there is no fault either, and changeNode with index -1 then has no effect on
   * the nodes.
   */
  protected choose(controlMode: HeatingControlMode): void {
    const node = this.node();
    const fault = node && controlModeFault(node, controlMode);
    if (fault === undefined) this.changeNode({ controlMode });
    else void this.message.toast(fault);
  }

  protected changeCurve(curve: readonly HeatingCurveRow[]): void {
    const node = this.node();
    if (node) this.changeNode(withCurve(node, curve));
  }

  /** Not before the table is left: a row must not move away while its cells are being filled. */
  protected sort(table: HTMLElement, { relatedTarget }: FocusEvent): void {
    const node = this.node();
    // relatedTarget is the element that receives the focus. Moving to another cell is no reason to
    // sort; if it is null, the focus went nowhere in the page and the table counts as left.
    if (!node || (relatedTarget instanceof Node && table.contains(relatedTarget))) return;
    this.changeNode({ curve: sortedCurve(node.curve) });
  }
}
