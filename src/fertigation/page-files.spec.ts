/*
 * Checks how page files are fetched, copied to local storage and dropped again, and how valve
 * names and variables are read from them. `filesWith` builds a service whose machine gives a
 * prepared reply, and `sent` shows how often it was asked. Local storage is shared by all tests,
 * so it is cleared before each.
 */
import { beforeEach, expect, it } from 'vitest';
import { deviceOf } from '@core/device';
import { MachineFileQueryService } from '@core/services/machine-files';
import { serviceWith } from '@core/testing/service';
import { PageFilesService } from './page-files';
import { displayVariables, valveNames } from './valve-names';

const machine = deviceOf({ series: 'A/1', usercode: 'admin' });
/**
 * The arguments of `properties` after the machine: kind, path, and the key whose value must be a
 * valid size.
 */
const MENU = ['menu', 'config/menu.properties', 'size'] as const;

function filesWith(text: string) {
  // The length counts UTF-8 bytes, not characters, in six digits: "size=0^#$" has 9 and gives
  // 000009.
  const reply = `S40200${String(new TextEncoder().encode(text).length).padStart(6, '0')}${text}`;
  const queries = {
    provide: MachineFileQueryService,
    useFactory: () => new MachineFileQueryService(),
  };
  return serviceWith(PageFilesService, reply, [queries]);
}

beforeEach(() => localStorage.clear());

it('asks a machine for a file once, until its copies are cleared', async () => {
  const { service, sent } = filesWith('size=0^#$');
  await service.properties(machine, ...MENU);
  expect((await service.properties(machine, ...MENU)).get('size')).toBe('0');
  expect(sent).toHaveLength(1);
  // Slashes inside the parts are encoded, and so would be a colon, so the plain colons only
  // separate.
  expect(localStorage.key(0)).toBe('fertilizer_menu_config:A%2F1:config%2Fmenu.properties');

  localStorage.setItem('fertilizer_ui:B:main.json', '{}');
  service.clear(machine);
  expect(localStorage).toHaveLength(1);
  expect(localStorage.key(0)).toBe('fertilizer_ui:B:main.json');
});

// A fraction, a negative number, an empty value and a missing one: none is a size, so the file
// would be fetched again next time.
it.each(['size=2.5^#$', 'size=-1^#$', 'size=^#$', '#$'])('keeps no copy of "%s"', async (text) => {
  const { service } = filesWith(text);
  await service.properties(machine, ...MENU);
  expect(localStorage).toHaveLength(0);
});

it('neither shows nor keeps broken screens, and replaces a broken copy', async () => {
  // JSON that breaks off: the copy counts as none, and the machine is asked instead.
  localStorage.setItem('fertilizer_ui:A%2F1:main.json', '{"list":');
  await expect(filesWith('{"list":^#$').service.screens(machine, 'main.json')).rejects.toThrow();
  const { service } = filesWith('{"list":[]}^#$');
  expect(await service.screens(machine, 'main.json')).toEqual({ list: [] });
  expect(localStorage.getItem('fertilizer_ui:A%2F1:main.json')).toContain('"list":[]');
});

it('names valves by board and output, counted from 0', () => {
  const file = new Map(
    Object.entries({
      'switch.size': '1',
      'switch.0.board': '2',
      'switch.0.index': '5',
      'switch.0.name': '*总阀',
      'switch.1.board': '2',
      vars: 'a||b',
      a: 'EC值',
    }),
  );
  // Board 2 and output 5 make the key. The size is 1, so `switch.1` is left out.
  expect(valveNames(file)).toEqual({ '2_5': '*总阀' });
  // The gap in 'a||b' yields no variable, and `b`, which has no text, gets an empty one.
  expect(displayVariables(file)).toEqual({ a: 'EC值', b: '' });
  expect(displayVariables(new Map())).toBeUndefined();
});
