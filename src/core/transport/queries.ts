const QUERIES = new RegExp(
  '^(?:001|009|01[023]|04[012]|05[0124]|308|31[01578]|320|40[246]|41[168]|45[569]|46[01]|70[129]|710|903' +
    // With other options these are commands. In 016 and 047 the zone and its length precede the option.
    '|016(?:0|1.|2..)0|047(?:0|1.|2..)1|321#[01]#)',
);

/** The zone with its length, then the option: "0" lists and "1" loads stored copies, all others change them. */
const COPY_READING = /^(?:0|1.|2..)[01]/;

/**
 * Returns whether a message only asks, so that it can be given up and sent again without harm. An unknown
 * message counts as a command, which is never held back and never dropped.
 */
export function isQuery(message: string): boolean {
  // In 046 and 048 the user code and its length precede the zone.
  const [head, length] = /^04[68](\d\d)/.exec(message) ?? [];
  if (head) return COPY_READING.test(message.slice(head.length + Number(length)));
  return QUERIES.test(message);
}
