import { Injectable, computed, inject } from '@angular/core';
import { DeviceSwitchCode } from '@core/outputs/device-switch-code';
import { EntryForm, OpenForms } from '@core/open-forms';
import { Block, ConfigDraft, ConfigStore } from '../store/config-store';
import { CurtainVentilation } from './panels/curtain-ventilation';
import { pidVentilation } from './panels/pid-ventilation';
import { simpleVentilation } from './panels/simple-ventilation';
import { POLICIES } from './policies';

/** How a rule works, as its `pidenabled` says: by force on the outputs, or with curtains in one of two ways. */
export type ControlMode = '0' | '1' | '2';

/** The mode of the rule in the form, and what was last opened or typed for each of them. */
@Injectable()
export class ControlModes {
  private readonly store = inject(ConfigStore);
  private readonly chosen = new EntryForm<{ mode: ControlMode }>(() => ({ mode: '0' }), {
    choices: ['mode'],
  });
  readonly mode = computed(() => this.chosen.fields().mode);
  /** What a rule's form has within: these settings, that of a curtain and its direction. */
  readonly forms = new OpenForms();
  readonly pid = this.editing(pidVentilation);
  readonly simple = this.editing(simpleVentilation);
  private readonly curtains = { 0: undefined, 1: this.pid, 2: this.simple };

  constructor() {
    const { chosen } = this;
    // Without an opened rule, a mode alone is nothing typed.
    const leave = () => chosen.openSilently(chosen.before());
    this.forms.addFields({ isChanged: () => chosen.isChanged(), revert: leave }, () => true);
  }

  choose(mode: ControlMode): void {
    this.chosen.change({ mode });
  }

  /** Turns to the mode of a stored rule, where the edition has more than one. */
  open(rule: Block, entry: number): void {
    const mode = this.store.get(`${rule}pidenabled`) || '0';
    if (!POLICIES[this.store.edition].hasCurtainModes || !isMode(mode)) return;
    this.chosen.openSilently({ mode }, entry);
    this.curtains[mode]?.open(rule);
  }

  fault(): string | undefined {
    return this.curtains[this.mode()]?.fault();
  }

  /** Curtain rules leave the outputs alone, and keep those of the forced rule that they were. */
  write(draft: ConfigDraft, rule: Block, code: DeviceSwitchCode): void {
    const curtains = this.curtains[this.mode()];
    if (curtains) curtains.write(draft, rule);
    else {
      draft.set(`${rule}pidenabled`, 0);
      draft.set(`${rule}dev`, code);
    }
    // What was typed before the rule got another mode is no part of it, and nothing that is missing.
    this.chosen.openSilently(this.chosen.fields());
    this.pid.markSaved();
    this.simple.markSaved();
  }

  private editing<Settings extends object>(kind: CurtainVentilation<Settings>) {
    const form = new EntryForm(() => kind.initial);
    // The rule's own button stores them.
    this.forms.addFields(form, () => true);
    return {
      settings: form.fields,
      open: (rule: Block) => form.openSilently(kind.read(this.store, rule)),
      fault: () => kind.fault(form.fields()),
      write: (draft: ConfigDraft, rule: Block) => kind.write(draft, rule, form.fields()),
      markSaved: () => form.markSaved(),
    };
  }
}

function isMode(text: string): text is ControlMode {
  return ['0', '1', '2'].includes(text);
}
