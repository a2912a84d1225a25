import { Injectable, inject } from '@angular/core';
import { ScreenFile, readScreenFile } from '@core/canvas/screen-file';
import { Peer, deviceKey } from '@core/device';
import { parseNumber } from '@core/numbers';
import { MachineFileQueryService } from '@core/services/machine-files';
import { isTextRecord } from '@core/session/stored-by-device';

/** Copies in local storage, one kind for each use. */
const KINDS = {
  screens: 'fertilizer_ui',
  menu: 'fertilizer_menu_config',
  names: 'fertilizer_switch_config',
} as const;

type Kind = keyof typeof KINDS;

export type Properties = ReadonlyMap<string, string>;

/**
 * The files by which a machine describes its pages. They hardly ever change: each is read from the machine
 * once, then from its copy until the user clears the copies.
 */
@Injectable()
export class PageFilesService {
  private readonly files = inject(MachineFileQueryService);

  async screens(machine: Peer, name: string): Promise<ScreenFile> {
    const kept = keptText(machine, 'screens', name, readScreenFile);
    if (kept) return kept;
    const text = await this.files.queryDescription(machine, `config/ui/${name}`);
    const file = readScreenFile(text);
    keep(machine, 'screens', name, text);
    return file;
  }

  /** A file is worth its copy when the size of its list is one. */
  async properties(machine: Peer, kind: Kind, path: string, size: string): Promise<Properties> {
    const isWhole = (file: Properties) => isSize(file.get(size));
    const kept = keptText(machine, kind, path, readProperties);
    if (kept && isWhole(kept)) return kept;
    const file = await this.files.queryAnother(machine, path);
    if (isWhole(file)) keep(machine, kind, path, JSON.stringify(Object.fromEntries(file)));
    return file;
  }

  /** Only this machine's copies: others keep theirs. */
  clear(machine: Peer): void {
    const prefixes = (Object.keys(KINDS) as Kind[]).map((kind) => keyOf(machine, kind, ''));
    const isCopy = (key: string) => prefixes.some((prefix) => key.startsWith(prefix));
    const keys = Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? '');
    for (const key of keys.filter(isCopy)) localStorage.removeItem(key);
  }
}

/** Sizes of lists in these files; undefined for what is none. */
export function isSize(text: string | undefined): boolean {
  const size = parseNumber(text);
  return size !== undefined && size >= 0 && Number.isInteger(size);
}

function keyOf(machine: Peer, kind: Kind, path: string): string {
  return [KINDS[kind], ...[deviceKey(machine), path].map(encodeURIComponent)].join(':');
}

/** A copy that cannot be read counts as none. */
function keptText<T>(
  machine: Peer,
  kind: Kind,
  path: string,
  read: (text: string) => T,
): T | undefined {
  try {
    const text = localStorage.getItem(keyOf(machine, kind, path));
    return text === null ? undefined : read(text);
  } catch {
    return undefined;
  }
}

function keep(machine: Peer, kind: Kind, path: string, text: string): void {
  try {
    localStorage.setItem(keyOf(machine, kind, path), text);
  } catch {
    // Without room for a copy the machine is asked again next time.
  }
}

function readProperties(text: string): Properties {
  const entries: unknown = JSON.parse(text);
  if (!isTextRecord(entries)) throw new Error('no properties');
  return new Map(Object.entries(entries));
}
