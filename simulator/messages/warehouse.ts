/*
 * Keeps the cloud's code tables and stock lines: it lists and edits table entries, moves stock in
 * or out and searches the stock. Tables 1, 2 and 3 hold the stores, racks and goods, and a
 * quantity is moved only for codes found in them. The stock search turns name patterns into codes
 * through codesLike and then filters the lines by these codes.
 */
import type { CloudHandlers, Exchange } from '../exchange';
import type { Cloud, Parameter } from '../state/cloud';

const RACKS = '2';
const GOODS = '3';
const REASON_TO_DELETE = '222';

function entries(cloud: Cloud, table: string): Parameter[] {
  return cloud.tables.get(table)?.entries ?? [];
}

/** A name pattern in which "%" stands for any run of characters; an empty one takes every name. */
function matches(pattern: string, name: string): boolean {
  // Each part is escaped so that signs such as a dot match literally: a.b% becomes ^a\.b.*$,
  // compared without regard to case.
  const parts = pattern.split('%').map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  return pattern === '' || new RegExp(`^${parts.join('.*')}$`, 'i').test(name);
}

function codesLike(cloud: Cloud, table: string, pattern: string): number[] {
  return entries(cloud, table)
    .filter((entry) => matches(pattern, entry.name))
    .map((entry) => entry.value);
}

function moveStock({ message, world }: Exchange, direction: 1 | -1): string {
  const { cloud } = world;
  const [code, storeText, rackText, goodsText, , reason, quantityText] = message.split('^');
  const [store, rack, goods, quantity] = [storeText, rackText, goodsText, quantityText].map(Number);
  // The position picks the table: the store at place 0 is looked up in table 1, the goods at place
  // 2 in table 3.
  const known = [store, rack, goods].every((value, place) =>
    entries(cloud, String(place + 1)).some((entry) => entry.value === value),
  );
  const line = cloud.stock.find(
    (one) => one.store === store && one.rack === rack && one.goods === goods,
  );
  // Deleting comes before the checks on codes and quantity, so it drops the whole line whatever
  // amount the message carries.
  if (direction === 1 && reason === REASON_TO_DELETE) {
    if (!line) return `S${code}01`;
    cloud.stock.splice(cloud.stock.indexOf(line), 1);
    return `S${code}00`;
  }
  const after = (line?.quantity ?? 0) + direction * quantity!;
  // The comparisons are negated so that NaN from unreadable text fails as well. Taking 7 from a
  // line of 5 gives -2 and is refused; taking 5 leaves the line at 0. Past this check a missing
  // line implies an incoming move, so the push below stores a positive amount.
  if (!known || !(quantity! > 0) || !(after >= 0)) return `S${code}01`;
  if (line) line.quantity = after;
  else cloud.stock.push({ store: store!, rack: rack!, goods: goods!, quantity: quantity! });
  return `S${code}00`;
}

export const warehouseMessages: CloudHandlers = {
  '701': ({ world }) => {
    const data = [...world.cloud.tables].map(([id, { name }]) => ({
      p_id: Number(id),
      p_name: name,
    }));
    return 'S701' + JSON.stringify({ data });
  },

  '702': ({ message, world }) => {
    const data = message
      .split('^')
      .slice(1)
      .map((table) => ({
        code: Number(table),
        data: entries(world.cloud, table).map(({ value, name, remark }) => ({
          p_value: value,
          p_desc: name,
          p_remark: remark,
        })),
      }));
    return 'S702' + JSON.stringify({ data });
  },

  '706': (exchange) => moveStock(exchange, 1),
  '707': (exchange) => moveStock(exchange, -1),

  '708': ({ message, world }) => {
    const [, table = '', code, name = '', remark = '', operation] = message.split('^');
    const list = world.cloud.tables.get(table)?.entries;
    const value = Number(code);
    const place = list?.findIndex((entry) => entry.value === value) ?? -1;
    // An empty code must be caught by itself, because Number('') is 0 and would pass as an
    // integer.
    if (!list || !code || !Number.isInteger(value)) return 'S70801';
    if (operation === '0') {
      if (place >= 0 || !name) return 'S70801';
      list.push({ value, name, remark });
      return 'S70800';
    }
    if (place < 0) return 'S70801';
    if (operation === '1') list.splice(place, 1);
    else list[place] = { value, name, remark };
    return 'S70800';
  },

  '709': ({ message, world }) => {
    const { cloud } = world;
    const [, store, goodsPattern = '', rackPattern = ''] = message.split('^');
    // An empty pattern yields every code of its table, while stock whose goods or rack has no
    // entry there is left out.
    const goods = codesLike(cloud, GOODS, goodsPattern);
    const racks = codesLike(cloud, RACKS, rackPattern);
    const data = cloud.stock
      .filter(
        (line) =>
          line.store === Number(store) && goods.includes(line.goods) && racks.includes(line.rack),
      )
      .map((line) => ({
        store_id: line.store,
        rack_id: line.rack,
        goods_id: line.goods,
        num: line.quantity,
      }));
    return 'S709' + JSON.stringify({ data });
  },

  '710': ({ message, world }) => {
    const [, table = '', pattern = ''] = message.split('^');
    const data = entries(world.cloud, table)
      .filter((entry) => matches(pattern, entry.name))
      .map(({ value, name }) => ({ p_value: value, p_desc: name }));
    return 'S710' + JSON.stringify({ code: '00', data });
  },
};
