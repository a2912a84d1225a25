import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { HouseSession } from '@core/session/house-session';
import { CommandDirective } from '@core/ui/command.directive';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { valveName } from '../valve-names';
import { groupStates, irrigationGroups } from './fertilizer.texts';
import { Garden } from './garden';
import {
  GroupStatus,
  GroupStatusQueryService,
  IrrigationGroup,
  IrrigationJobCancelService,
  LastIrrigationTimeUpdateService,
} from './irrigation-groups';
import { LastTime, lastTimeText, readLastTime } from './last-time';

const QUEUED = '1';
const RUNNING = '2';

/** One irrigation group: how it stands, its valves, and what can be done with its next watering. */
@Component({
  selector: 'app-group-panel',
  imports: [CommandDirective, IonButton, LiveValuesComponent, TimeFieldComponent],
  providers: [IrrigationJobCancelService, LastIrrigationTimeUpdateService],
  templateUrl: './group-panel.component.html',
  styleUrls: ['../../core/ui/cards.scss', './group-panel.component.scss'],
})
export class GroupPanelComponent {
  private readonly page = inject(DevicePage);
  private readonly garden = inject(Garden);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly statusQuery = inject(GroupStatusQueryService);
  private readonly cancel = inject(IrrigationJobCancelService);
  private readonly timeUpdate = inject(LastIrrigationTimeUpdateService);

  readonly group = input.required<IrrigationGroup>();
  readonly closed = output();
  readonly configured = output();

  protected readonly uis = textsOf(irrigationGroups);
  private readonly states: Readonly<Record<string, string>> = textsOf(groupStates);

  /** Undefined until this group has answered. */
  protected readonly status = this.garden.group;
  protected readonly isOld = this.garden.isGroupOld;
  /** While the user changes it. */
  protected readonly lastTime = linkedSignal<string, LastTime | undefined>({
    source: () => this.group().id,
    computation: () => undefined,
  });

  protected readonly state = computed(() => this.states[this.status()?.state ?? ''] ?? '');
  protected readonly valves = computed(() => {
    const names = this.session.getValvesName(this.page.device());
    const valves = this.status()?.valves ?? [];
    return valves.map((valve) => ({ ...valve, name: valveName(valve.key, names[valve.key]) }));
  });
  protected readonly values = computed(() => {
    const { uis } = this;
    const status = this.status();
    const hundredths = (text = '') => status && fromScaled(text || '0', 100);
    const value = (label: string, text = '', unit = '') => ({ label, text, unit });
    return [
      value(uis.radi_intensity, hundredths(status?.radi_intensity), 'w/m^2'),
      value(uis.radiation, status?.radiation, 'J/cm^2'),
      value(uis.last_end_radiation, status?.last_end_radiation, 'J/cm^2'),
      value(uis.soil_humi, hundredths(status?.soil_humi), '%'),
      value(uis.last_soil_humi, hundredths(status?.last_soil_humi), '%'),
      value(uis.cur_irri_time, status?.cur_irri_time),
      value(uis.last_irri_time, status?.last_irri_time),
      value(uis.last_irri_end_time, status?.last_irri_end_time),
    ];
  });

  protected readonly order = computed(() => this.page.orderOf(objectOf(this.group())));

  /** Whether it has a job is asked of the machine: what stands here may be old. */
  protected async onSkipThisTime(): Promise<void> {
    const { uis } = this;
    await this.command(uis.skipped, {
      name: 'skip',
      lookUp: (machine, id) => this.statusQuery.send(machine, id),
      send: async (machine, id, { state }: GroupStatus) => {
        // The next one would be skipped.
        if (state !== QUEUED && state !== RUNNING) throw new Refusal('', uis.nothingToSkip);
        await this.cancel.send(machine, id);
      },
    });
  }

  protected changeLastTime(): void {
    this.lastTime.set(readLastTime(this.status()?.last_irri_end_time ?? ''));
  }

  protected async onChangeLastTime(): Promise<void> {
    const { uis } = this;
    const time = lastTimeText(this.lastTime() ?? { date: '', time: '' });
    if (!time) {
      void this.message.mention(uis.failed, uis.timeRefused);
      return;
    }
    const isChanged = await this.command(
      uis.timeChanged,
      { name: 'last time', send: (machine, id) => this.timeUpdate.send(machine, id, time) },
      uis.timeRefused,
    );
    if (isChanged) this.lastTime.set(undefined);
  }

  /** True when the machine has accepted and the group still shows. */
  private async command<Known>(
    done: string,
    { name, lookUp, send }: GroupCommand<Known>,
    refused?: string,
  ): Promise<boolean> {
    const { uis } = this;
    if (this.page.refusesVisitor(uis.visitor)) return false;
    const group = this.group();
    const { id } = group;
    const isCurrent = this.page.moment();
    const isShown = () => id === this.garden.opened()?.id;
    // In passing: a dialog that comes late would lie over a stop.
    const tell = (header: string, text: string) =>
      void this.message.toast(`${isShown() ? '' : `${group.name}: `}${header}\n${text}`);
    const sent = await this.page.command<void, Known>(
      objectOf(group),
      {
        name,
        lookUp: lookUp && ((machine) => lookUp(machine, id)),
        send: (machine, known) => send(machine, id, known),
      },
      (why, failure) => {
        if (failure instanceof Refusal) tell(uis.failed, refused ?? why);
        else tell(uis.statusFailed, changeFailureText(failure));
      },
    );
    if (sent) tell(uis.done, done);
    // Also after a lost answer: the machine may have done it.
    if (isCurrent() && isShown()) this.garden.readGroup();
    return !!sent && isShown();
  }
}

interface GroupCommand<Known> {
  readonly name: string;
  readonly lookUp?: (machine: Device, id: string) => Promise<Known>;
  readonly send: (machine: Device, id: string, known: Known) => Promise<void>;
}

const objectOf = ({ id }: IrrigationGroup) => `group ${id}`;
