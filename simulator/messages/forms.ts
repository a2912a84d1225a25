import { UnreadableMessage } from '../wire';

const FIELDS = (count: number) => new RegExp(`^\\d{3}(\\^[^^]*){${count}}$`);
const BARE = /^\d{3}$/;

/** The exact forms of messages without packed fields: with a separator missing, peers do not understand them. */
const FORMS: Readonly<Record<string, RegExp>> = {
  '001': BARE,
  '002': /^002\|99\|\d+(\|\d+(\.\d+)?){4}$/,
  '042': BARE,
  '317': BARE,
  '318': /^318#(\d+#)+$/,
  '319': /^319#\d+#[012]#\d+#\d+#\d+#$/,
  '320': /^320#(\d+#)+$/,
  '419': /^419#[^#^]+\^(\d+,\d+#)*$/,
  '459': BARE,
  '460': /^460\^[^^]+(\^\d{6}(\d\d)?){2}\^[01]\^(\d+\|)+$/,
  '461': /^461\|[^|]+\|([^#|]+#)*$/,
  '462': /^462\|[^|]+\|./s,
  '701': BARE,
  '702': /^702(\^\d+)+$/,
  '706': FIELDS(6),
  '707': FIELDS(6),
  '708': FIELDS(5),
  '709': /^709(\^[^^]*){3}\^!$/,
  '710': /^710\^\d+\^[^^]*\^$/,
  '711': /^711#[012]#\d+#/,
  '902': /^902\|[12]\|[^|]+\|(greenhouse|zazidediviv)\|[^|]+$/,
  '903': BARE,
};

/** Messages that carry whole files, whose text may hold anything. */
const FILES = ['011', '020', '046', '048', '316', '403', '415', '417'];

/** Throws for a message that real peers would not understand, even if the simulator could guess its parts. */
export function checkForm(message: string): void {
  const code = message.slice(0, 3);
  if (FORMS[code]?.test(message) === false) throw new UnreadableMessage(`no form of ${code}`);
  const [leak] = /NaN|undefined|\[object/.exec(message) ?? [];
  if (leak && !FILES.includes(code)) throw new UnreadableMessage(`"${leak}" is no value`);
}
