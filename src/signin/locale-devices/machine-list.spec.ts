import { expect, it } from 'vitest';
import { readMachineList } from './machine-list';

it('takes ports written as numbers or as texts, in the order of the file', () => {
  const text = `[{"name":"水肥机","ip":"192.168.1.7","port":4005,"user":"admin","x":1},
    {"name":"一号温室","ip":"192.168.1.8","port":"4000","user":"li"}]`;
  expect(readMachineList(text)).toEqual([
    { name: '水肥机', ip: '192.168.1.7', port: '4005', user: 'admin' },
    { name: '一号温室', ip: '192.168.1.8', port: '4000', user: 'li' },
  ]);
});

it.each(['', '{}', '[{'])('refuses %j', (text) => {
  expect(() => readMachineList(text)).toThrow();
});
