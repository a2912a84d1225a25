import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { acceptedReply, packMessage, unpackFields } from '@core/codec/packed-message';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

/** What can be dosed: the mother liquors and the acid */
export const LIQUORS = ['a', 'b', 'c', 'd', 'e', 'f', 'acid'] as const;
export type Liquor = (typeof LIQUORS)[number];

/** An amount of each liquor. Messages carry them in the machine's own units, see `DOSE_PER_LITRE`. */
export type Doses = Readonly<Record<Liquor, string>>;

export const DOSE_PER_LITRE = 840;

/** Two of the boards that a recycler switches, 16 outputs each */
export type Board = 'recycler' | 'machine';

export interface RecyclerCommand {
  /** See `MACHINE_COMMAND`. */
  readonly command: number;
  readonly boards?: Readonly<Record<Board, string>>;
  readonly waterBoard?: string;
  readonly showsEcPh?: boolean;
  readonly doses?: Doses;
  readonly nextBatch?: boolean;
  readonly tank?: string;
  /** Continuous feeding, repeated at this interval while EC and pH call for it */
  readonly feed?: { readonly isOn: boolean; seconds: string; ec: string; ph: string };
  readonly isOffToday?: boolean;
}

const flag = (isSet: boolean | undefined) => (isSet ? '1' : '0');

export function packRecyclerCommand(usercode: string, command: RecyclerCommand): string {
  const { boards, doses, feed } = command;
  const dose = (liquor: Liquor) => [F.ldata, doses?.[liquor] ?? '0'] as const;
  return packMessage(
    '444',
    [F.usercode, usercode],
    [F.switchboard, boards?.recycler],
    [F.switchboard, boards?.machine],
    [F.switchboard, command.waterBoard],
    [F.mode, command.command],
    [F.showEcPh, flag(command.showsEcPh)],
    ...(['a', 'b', 'c', 'acid'] as const).map(dose),
    [F.mode, flag(command.nextBatch)],
    [F.mode, command.tank || '0'],
    [F.mode, flag(feed?.isOn)],
    [F.ldata, feed?.seconds ?? '0'],
    [F.ec, feed?.ec ?? '0'],
    [F.ph, feed?.ph ?? '0'],
    ...(['d', 'e', 'f'] as const).map(dose),
    [F.onebyte0, flag(command.isOffToday)],
  );
}

export interface RecyclerState {
  readonly mode: string;
  /** Thousandths */
  readonly ec: string;
  /** Tenths */
  readonly ph: string;
  readonly machineEc: string;
  readonly machinePh: string;
  /** What has been dosed; E, F and acid only while the outputs are tested */
  readonly dosed: Partial<Doses>;
  readonly test?: {
    readonly tank: string;
    readonly layout: string;
    readonly boards: Readonly<Record<Board, string>>;
    /** What is set to be dosed */
    readonly doses: Doses;
  };
}

const [L, B] = [F.ldata, F.switchboard];

/** The reply names the liquors in other orders than the command. */
export function readRecyclerState(reply: string): RecyclerState {
  const body = unpackFields(acceptedReply(reply, '444'), {
    mode: F.mode,
    a: L,
    b: L,
    c: L,
    d: L,
    ec: F.ec,
    ph: F.ph,
    machineEc: F.ec,
    machinePh: F.ph,
  });
  const { a, b, c, d, ...state } = body.values;
  if (body.rest === '') return { ...state, dosed: { a, b, c, d } };
  const head = unpackFields(body.rest, { tank: L, layout: F.onebyte0, recycler: B, machine: B });
  const dosed = unpackFields(head.rest, { e: L, f: L, acid: L });
  const set = unpackFields(dosed.rest, { a: L, b: L, c: L, acid: L, d: L, e: L, f: L });
  const { tank, layout, ...boards } = head.values;
  return {
    ...state,
    dosed: { a, b, c, d, ...dosed.values },
    test: { tank, layout, boards, doses: set.values },
  };
}

/** Whether the recycler is idle: only then can it begin something else. */
export const isAtRest = (mode = '') => mode === WAITING || mode === STOPPED;

const WAITING = '0';
const STOPPED = '11';

/** Commands the recycler of a fertigation machine; it answers each command with its state. */
@Injectable()
export class RecyclerCommandService {
  private readonly transport = inject(TransportService);

  async send(machine: Device, command: RecyclerCommand): Promise<RecyclerState> {
    const message = packRecyclerCommand(machine.usercode, command);
    return readRecyclerState(await this.transport.requestFertilizer(machine, message));
  }
}

/** Goes on to the recycler's next recipe. */
@Injectable()
export class RecyclerSkipService {
  private readonly transport = inject(TransportService);

  async send(machine: Device): Promise<void> {
    const message = packMessage('443', [F.usercode, machine.usercode]);
    acceptedReply(await this.transport.requestFertilizer(machine, message), '443');
  }
}
