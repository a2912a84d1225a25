import { Injectable, inject } from '@angular/core';
import { isErrorReply, readJson, replyBody } from '@core/codec/packed-message';
import { CutReply, Refusal } from '@core/failure';
import { CLOUD, Peer } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { TransportService } from '@core/transport/transport.service';
import { warehouse } from './warehouse.texts';

/** The cloud keeps the spare parts: tables that name things, and what lies where. */

/** The numbers by which the cloud knows its tables. */
export const TABLE = { stores: 1, racks: 2, goods: 3, reasonsIn: 4, reasonsOut: 5 } as const;

/** Codes come as numbers or as texts. */
export type Code = string | number;

/** Replies may write one code in different cases. */
export function isSameCode(one: Code, other: Code): boolean {
  return String(one).toLowerCase() === String(other).toLowerCase();
}

export interface ParameterTypeEntry {
  readonly p_id: Code;
  readonly p_name: string;
}

export interface ParameterEntry {
  readonly p_value: Code;
  readonly p_desc: string;
  /** Searches leave it out. */
  readonly p_remark?: string;
}

export interface ParameterTable {
  readonly code: Code;
  readonly data: readonly ParameterEntry[];
}

export interface StockLine {
  readonly store_id: Code;
  readonly rack_id: Code;
  readonly goods_id: Code;
  readonly num: Code;
}

/** What moves in or out of the stock. */
export interface StockMove {
  readonly store: Code;
  readonly rack: Code;
  readonly goods: Code;
  readonly usercode: string;
  readonly reason: Code;
  readonly num: string;
}

export const CHANGE = { add: 0, delete: 1, save: 2 } as const;
export type ParameterChange = (typeof CHANGE)[keyof typeof CHANGE];

/** The reason that takes a line out of the list. */
const DELETED = 222;

/** The code of the message stands before each answer. */
const HEAD = 3;

abstract class WarehouseMessage {
  private readonly transport = inject(TransportService);

  /** The answer behind its lead character. A field that holds the separator would become two. */
  protected async send(fields: readonly Code[], cloud = CLOUD): Promise<string> {
    if (fields.some((field) => String(field).includes('^'))) {
      throw new Refusal('^', textsOf(warehouse).breaks);
    }
    const answer = replyBody(await this.transport.request(cloud, fields.join('^')));
    if (isErrorReply(answer)) throw answer;
    return answer;
  }

  protected async read<T>(fields: readonly Code[], cloud?: Peer): Promise<readonly T[]> {
    const answer = await this.send(fields, cloud);
    const { code = '00', data } = readJson(answer.slice(HEAD), lowerKeys);
    if (code !== '00') throw new Refusal(String(code), answer);
    if (!Array.isArray(data)) throw new CutReply();
    return data;
  }

  protected async move(code: string, move: StockMove): Promise<void> {
    const { store, rack, goods, usercode, reason, num } = move;
    const answer = await this.send([code, store, rack, goods, usercode, reason, num]);
    accept(answer.slice(HEAD));
  }
}

/** An answer without a whole code says nothing: the change may have been made. */
function accept(content: string, reason = content): void {
  const code = content.slice(0, 2);
  if (code.length < 2) throw new CutReply();
  if (code !== '00') throw new Refusal(code, reason);
}

/** Keys come in any case. Texts keep theirs: an entry goes back with what was not edited. */
function lowerKeys(_: string, value: unknown): unknown {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, one]) => [key.toLowerCase(), one]));
}

@Injectable()
export class ParameterTypeQueryService extends WarehouseMessage {
  query(): Promise<readonly ParameterTypeEntry[]> {
    return this.read(['701']);
  }
}

@Injectable()
export class ParameterQueryService extends WarehouseMessage {
  query(types: readonly Code[], cloud?: Peer): Promise<readonly ParameterTable[]> {
    return this.read(['702', ...types], cloud);
  }
}

@Injectable()
export class StockStoreService extends WarehouseMessage {
  store(move: StockMove): Promise<void> {
    return this.move('706', move);
  }

  /** Takes the line out of the list, however much it holds. */
  delete(line: Omit<StockMove, 'reason' | 'num'>): Promise<void> {
    return this.move('706', { ...line, reason: DELETED, num: '0' });
  }
}

@Injectable()
export class StockOutService extends WarehouseMessage {
  deliver(move: StockMove): Promise<void> {
    return this.move('707', move);
  }
}

@Injectable()
export class ParameterUpdateService extends WarehouseMessage {
  async update(
    type: Code,
    { p_value, p_desc, p_remark = '' }: ParameterEntry,
    change: ParameterChange,
  ): Promise<void> {
    const answer = await this.send(['708', type, p_value, p_desc, p_remark, change]);
    accept(answer.slice(HEAD), answer);
  }
}

@Injectable()
export class StockQueryService extends WarehouseMessage {
  /** In the patterns of names "%" stands for any characters; an empty one takes every name. */
  query(store: Code, goods: string, rack: string): Promise<readonly StockLine[]> {
    return this.read(['709', store, goods, rack, '!']);
  }
}

@Injectable()
export class NameSearchService extends WarehouseMessage {
  query(table: Code, pattern: string): Promise<readonly ParameterEntry[]> {
    return this.read(['710', table, pattern, '']);
  }
}
