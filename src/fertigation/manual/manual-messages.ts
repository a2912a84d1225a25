/*
 * Turns requests to a fertigation machine into text, sends them through
 * TransportService.requestFertilizer and reads the answers. Commands 404, 406, 411 and 412 use
 * packed fields whose meaning rests on their order alone; 419 separates its parts with # and ^,
 * and 001 and 002 with |. The queries for the run and for the valves throw CutReply where a
 * shortened answer could be taken for another state. The services keep no readings between calls;
 * only the names of valves come from the HouseSession.
 */
import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import {
  acceptedReply,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '@core/codec/packed-message';
import { CutReply, Refusal } from '@core/failure';
import { Device } from '@core/device';
import { parseNumber } from '@core/numbers';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { RunSettings } from './manual-command';
import { RunReading, Valve, ValveState, ValvesReading } from './manual-state';

/**
 * One valve takes two numbers with their lengths in front and a single character for its state:
 * 11131 is board 1, index 3, state 1.
 */
const valveFields = { board: F.ldata, index: F.ldata, state: F.onebyte0 };

/** The run that goes on, or the last one */
@Injectable()
export class ManualStatusQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Device): Promise<RunReading> {
    const message = packMessage('411', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    // Without its head, S4110015600001010 leaves state 1, then 60000 behind its length 5, then 0
    // behind its length 1. What remains, 10, is kept in rest for the next step.
    const { values, rest, isWhole } = unpackFields(acceptedReply(reply, '411'), {
      state: F.type,
      milliseconds: F.ldata,
      quantity: F.ldata,
    });
    // Machines without a queue end with the quantity.
    const turn = unpackFields(rest, { valvesPerTurn: F.ldata });
    // One that stands still may leave out the rest.
    const isCut = !isWhole || (rest !== '' && !turn.isWhole);
    // A missing duration matters only while something runs: 0 alone passes, but 1560, which
    // announces five digits and brings two, is thrown out.
    if (isCut && values.state !== '0') throw new CutReply();
    return { ...values, ...turn.values };
  }
}

/** The machine's valves, and those that wait for their turn */
@Injectable()
export class GroupSwitchQueryService {
  private readonly transport = inject(TransportService);
  private readonly session = inject(HouseSession);

  async send(machine: Device): Promise<ValvesReading> {
    const message = packMessage('404', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    const names = this.session.getValvesName(machine);
    // The session keys names as board_index, for example 1_3. A valve without an entry keeps an
    // undefined name, which callers must expect.
    const named = (board: string, index: string): Valve => ({
      board,
      index,
      name: names[`${board}_${index}`],
    });
    const { values, rest } = unpackFields(acceptedReply(reply, '404'), { size: F.size });
    // An empty or unreadable count becomes 0, so no records are taken.
    const size = Number(values.size) || 0;
    const { records, rest: tail } = unpackRecords(rest, size, valveFields);
    // What is missing at its end would read as a machine without a queue.
    if (records.length < size) throw new CutReply();
    // The mark ^ tells whether the machine has a queue at all. A tail of ^ gives an empty queue
    // and hasQueue true; an empty tail gives undefined and hasQueue false.
    const [, queue] = tail.split('^');
    if (queue && !queue.endsWith('#')) throw new CutReply();
    // The closing # leaves an empty last item: 1,3#2,7# splits into 1,3 and 2,7 and an empty text.
    // That one has no board and is dropped below.
    const queued = (queue ?? '').split('#').map((item) => item.split(','));
    return {
      hasQueue: queue !== undefined,
      valves: records.map(({ board, index, state }) => ({
        ...named(board, index),
        open: state === '1',
      })),
      queued: queued.flatMap(([board, index = '']) => (board ? [named(board, index)] : [])),
    };
  }
}

/** The machine's common switches, and those of its liquids */
@Injectable()
export class SwitchListQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Device) {
    const message = packMessage('406', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    const head = unpackFields(acceptedReply(reply, '406'), { normal: F.size, liquid: F.size });
    const count = (size: string) => Number(size) || 0;
    // The common switches come first, and the liquids start where these records end. The two calls
    // cannot change places, as the second reads the rest left by the first.
    const normal = unpackRecords(head.rest, count(head.values.normal), valveFields);
    const liquid = unpackRecords(normal.rest, count(head.values.liquid), {
      ldata: F.ldata,
      ldata_clone1: F.ldata,
      ldata_clone2: F.ldata,
      onebyte0: F.onebyte0,
    });
    return { normal: normal.records, liquid: liquid.records };
  }
}

/** Starts, changes and stops a run. */
@Injectable()
export class ManualControlCommandService {
  private readonly transport = inject(TransportService);

  run(machine: Device, valves: readonly ValveState[], settings: RunSettings): Promise<void> {
    return this.send(machine, '1', valves, settings);
  }

  /** Closes the valves, too. */
  stop(machine: Device, valves: readonly ValveState[]): Promise<void> {
    // The valves are copied with open set to false, so the caller's objects stay as they are. No
    // settings are passed, which makes send fall back on its defaults.
    return this.send(
      machine,
      '0',
      valves.map((valve) => ({ ...valve, open: false })),
    );
  }

  /**
   * Run and stop share one layout and differ in the type, the open flags and the settings. Absent
   * settings still take up their place, because the fields carry no names.
   */
  private async send(
    machine: Device,
    type: '0' | '1',
    valves: readonly ValveState[],
    settings: Partial<RunSettings> = {},
  ): Promise<void> {
    // The default 0 stands in only for undefined. An empty text is kept and packed as a bare
    // length of 0, as happens to a missing ph.
    const number = (value = '0') => [F.ldata, value] as const;
    // The order is fixed: the size must equal the number of valve triples, and these stand between
    // quantity and d. With one valve, index 3 on board 1 and open, the size is 11 and the triple
    // 11131.
    const message = packMessage(
      '412',
      [F.usercode, machine.usercode],
      [F.type, type],
      [F.size, valves.length],
      [F.onebyte0, settings.mode ?? '5'],
      number(settings.ec ?? '1000'),
      number(settings.ph ?? ''),
      [F.onebyte0, settings.phWay],
      number(settings.water ?? '1'),
      number(settings.a),
      number(settings.b),
      number(settings.c),
      number(settings.acid),
      number(settings.milliseconds),
      number(settings.quantity),
      ...valves.flatMap(({ board, index, open }) => [
        number(board),
        number(index),
        [F.onebyte0, open ? '1' : '0'] as const,
      ]),
      number(settings.d),
      number(settings.e),
      number(settings.f),
      number(settings.motherGroup),
      number(settings.valvesPerTurn),
    );
    const reply = await this.transport.requestFertilizer(machine, message);
    acceptedReply(reply, '412', F.lllllldata);
  }
}

/** Puts other valves into the machine's queue. */
@Injectable()
export class ValveQueueUpdateService {
  private readonly transport = inject(TransportService);

  async send(machine: Device, valves: readonly Valve[]): Promise<void> {
    // Each valve ends with its own #, so 1_3 and 1_4 become 1,3#1,4#. An empty list leaves nothing
    // behind the ^.
    const queue = valves.map(({ board, index }) => `${board},${index}#`).join('');
    const message = `419#${machine.usercode}^${queue}`;
    const body = replyBody(await this.transport.requestFertilizer(machine, message));
    // Only 41900 counts as success. For 41901 the Refusal carries 01, the part behind the command.
    if (body !== '41900') throw new Refusal(body.slice(3));
  }
}

export type ProcessResult = 'done' | 'mixing' | 'invalid' | 'unknown' | 'no answer';

/**
 * Partial makes the lookup admit that a code may have no entry; resetRecipe turns such codes into
 * unknown.
 */
const RESULTS: Partial<Record<string, ProcessResult>> = { 0: 'done', 1: 'mixing', 99: 'invalid' };

/** Reads a machine's status and resets its recipe. */
@Injectable()
export class MachineCommandService {
  private readonly transport = inject(TransportService);

  /** The items of the status as the machine sends them */
  async status(machine: Device): Promise<string[]> {
    return replyBody(await this.transport.requestFertilizer(machine, '001')).split('|');
  }

  /**
   * A reset that the machine turns down is returned as a result, not thrown, so the caller has to
   * tell done from the others.
   */
  async resetRecipe(machine: Device, recipe: readonly string[]): Promise<ProcessResult> {
    const message = ['002', '99', ...recipe].join('|');
    const reply = await this.transport.requestFertilizer(machine, message);
    // The first character is dropped and the second item taken: S002|1 gives 1, hence mixing. The
    // text error has no second item and becomes no answer.
    const [, result] = reply.slice(1).split('|');
    return result === undefined ? 'no answer' : (RESULTS[parseNumber(result) ?? ''] ?? 'unknown');
  }
}
