const QUERIES = new RegExp(
  '^(?:001|009|01[023]|04[012]|05[0124]|308|31[01578]|320|40[246]|41[168]|45[569]|46[01]|70[129]|710|903' +
    // With other options these command. The zone stands before the option, behind its length.
    '|016(?:0|1.|2..)0|047(?:0|1.|2..)1|321#[01]#)',
);

/** The zone, and the options that list and load what is kept under names; the others store and delete. */
const COPY_READING = /^(?:0|1.|2..)[01]/;

/**
 * Whether a message only asks, so that it can be given up and sent again without harm. One that is not
 * known here counts as a command: it is never held back, and never dropped.
 */
export function isQuery(message: string): boolean {
  // Here the user stands first, behind the length of the code.
  const [head, length] = /^04[68](\d\d)/.exec(message) ?? [];
  if (head) return COPY_READING.test(message.slice(head.length + Number(length)));
  return QUERIES.test(message);
}
