import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { deviceOfSite } from '@core/device';
import { readSiteList } from '@core/session/site-list';
import { NameQueries } from './name-queries';

const devices = readSiteList('x#1||u|p|a#2||u|p|b#3||u|p|c').map((site) => deviceOfSite(site));
const settled = () => new Promise((resolve) => setTimeout(resolve));

let asked: string[];
let answers: Record<string, { resolve: (reply: string) => void; reject: (reason: string) => void }>;
let learned: string[];
let queries: NameQueries;

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  asked = [];
  answers = {};
  learned = [];
  queries = new NameQueries(
    ({ series }) => {
      asked.push(series);
      return new Promise((resolve, reject) => (answers[series] = { resolve, reject }));
    },
    ({ series }) => learned.push(series),
  );
});
afterEach(() => void vi.restoreAllMocks());

it('asks each controller only until it has answered', async () => {
  for (const device of [...devices, ...devices]) queries.enqueue(device);
  expect(asked).toEqual(['1', '2', '3']);
  answers['1']?.resolve('S00^风机^风机');
  await settled();
  expect(learned).toEqual(['1']);
  for (const device of devices) queries.enqueue(device);
  expect(asked).toEqual(['1', '2', '3']);
});

it('asks again after any failure but that of a missing controller', async () => {
  for (const device of devices.slice(0, 2)) queries.enqueue(device);
  answers['1']?.reject('error:no such machine');
  answers['2']?.reject('abort');
  await settled();
  for (const device of devices.slice(0, 2)) queries.enqueue(device);
  expect(asked).toEqual(['1', '2', '2']);
});
