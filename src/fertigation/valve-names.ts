import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { acceptedReply, packMessage } from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { Device } from '@core/device';
import { TextSection, textsOf } from '@core/i18n/language';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { PageFilesService, Properties, isSize } from './page-files';

const GARDEN_UI = 'config/garden_ui.properties';

const texts = { unnamed: ['未定义', 'no name'] } as const satisfies TextSection;

/** On a new machine no valve has a name yet: its board and output tell it from the others. */
export function valveName(valve: string, name?: string): string {
  return name?.trim() || `${textsOf(texts).unnamed} ${valve}`;
}

/** Valves by board and output, "2_5". Names of shared valves begin with "*". */
export function valveNames(file: Properties): Record<string, string> {
  const size = file.get('switch.size');
  // A damaged size names no more valves than the file can hold.
  const count = isSize(size) ? Math.min(Number(size), file.size) : 0;
  const valve = (i: number, part: string) => file.get(`switch.${i}.${part}`) ?? '';
  return Object.fromEntries(
    Array.from({ length: count }, (_, i) => [
      `${valve(i, 'board')}_${valve(i, 'index')}`,
      valve(i, 'name'),
    ]),
  );
}

/** What screens show for their texts that begin with "@"; undefined when the file lists none. */
export function displayVariables(file: Properties): Record<string, string> | undefined {
  const keys = file.get('vars')?.split('|').filter(Boolean);
  return keys && Object.fromEntries(keys.map((key) => [key, file.get(key) ?? '']));
}

/** Brings the names that a machine gave its valves and variables into the session. */
@Injectable()
export class ValveNameConfigService {
  private readonly transport = inject(TransportService);
  private readonly files = inject(PageFilesService);
  private readonly session = inject(HouseSession);

  /** The valves' names as the machine has them now. Older machines keep them in their file alone. */
  async load(machine: Device): Promise<void> {
    try {
      await this.inquiryAndLoadNameConfig(machine);
    } catch {
      await this.inquiryAndLoadNameConfig2(machine);
    }
  }

  async inquiryAndLoadNameConfig2(machine: Device): Promise<void> {
    const file = await this.files.properties(machine, 'names', GARDEN_UI, 'switch.size');
    const variables = displayVariables(file);
    if (variables) this.session.setVars(machine, variables);
    this.session.setValvesName(machine, valveNames(file));
  }

  /** The valves' names alone, as the machine holds them now. */
  async inquiryAndLoadNameConfig(machine: Device): Promise<void> {
    const message = packMessage('418', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    const list = F.lllllldata.unpack(acceptedReply(reply, '418')).value;
    const names = list.split('|').flatMap((item) => {
      const [valve, name] = item.split('=');
      return valve !== undefined && name !== undefined ? [[valve, name] as const] : [];
    });
    // Some machines know the message but keep the names in their file alone.
    if (names.length === 0) throw new CutReply();
    this.session.setValvesName(machine, Object.fromEntries(names));
  }
}
