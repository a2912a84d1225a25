/** A device of the installation, as the machine's own list names it. */
export interface MachineListEntry {
  name: string;
  ip: string;
  port: string;
  user: string;
}

/** Throws when the text is no list. */
export function readMachineList(text: string): MachineListEntry[] {
  const list: unknown = JSON.parse(text);
  if (!Array.isArray(list)) throw new Error('The file holds no list.');
  return list.map((entry: Record<string, unknown> | null) => {
    const member = (key: string) => String(entry?.[key] ?? '');
    return { name: member('name'), ip: member('ip'), port: member('port'), user: member('user') };
  });
}
