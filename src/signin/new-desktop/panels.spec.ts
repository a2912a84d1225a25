// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { readSiteList } from '@core/session/site-list';
import { readMenu } from './left-menu';
import { drawnPanel, greenhousePanel, machinePanel, menuPanel } from './panels';

const siteOf = (record: string) => readSiteList(`abc123#${record}`)[0]!;

/** Route and query of an address, as the opened page reads them. */
function opened(address: string) {
  const [route = '', query] = address.slice(address.indexOf('#/') + 2).split('?');
  return { route, query: Object.fromEntries(new URLSearchParams(query)) };
}

const DEVICE = { usercode: 'admin', CPYH: 'T', authcode: 'REQUEST' };

it('opens a zone and its chart without any password', () => {
  const site = siteOf('10000001|192.168.1.9|admin|secret|一号 & 二号|0|');
  const { page, chart } = greenhousePanel(site, '2', '10000001^S00^风机1#水帘^A');
  const zone = {
    ...DEVICE,
    address: '192.168.68.200',
    series: '10000001',
    serial: '2',
    name: '一号 & 二号',
  };
  expect(opened(page)).toEqual({
    route: 'house-detail',
    query: { ...zone, type: '0', nameconfig: '10000001^S00^风机1#水帘^A' },
  });
  expect(opened(chart)).toEqual({
    route: 'house-chart',
    query: { ...zone, type: '0', showheader: '1' },
  });
});

it('opens a machine and its chart', () => {
  const { page, chart } = machinePanel(siteOf('20000001||admin|secret|水肥机|1|'));
  const machine = { ...DEVICE, series: '20000001', name: '水肥机', type: '0', showheader: '1' };
  expect(opened(page)).toEqual({
    route: 'fertilizer',
    query: { ...machine, address: '192.168.68.201', isDesktop: '1' },
  });
  expect(opened(chart)).toEqual({
    route: 'fertilizer/ferti-chart',
    query: { ...machine, address: '192.168.68.200' },
  });
});

it('opens drawn screens in the web editor, which signs in to the device itself', () => {
  const house = drawnPanel(siteOf('10000002||admin|secret|二号温室|3|'), '139', '1').address;
  expect(house).toContain(`//${location.host}/pelquineditor/#/show?`);
  expect(opened(house).query).toMatchObject({
    series: '10000002',
    serial: '1',
    json: 'userconf/139/10000002_1.json',
    xpwd: 'secret',
  });
  const machine = drawnPanel(siteOf('20000002||admin|secret|水肥机|4|'), '139').address;
  expect(opened(machine).query).toMatchObject({ json: 'userconf/139/20000002.json' });
});

it('follows the menu file and adds the two entries that every menu has', () => {
  const menu = readMenu(
    `[{"zh":"大屏","en":"Screen","url":"demo.json"},{"zh":"说明","url":"127.0.0.1/help.html"}]^#$`,
  );
  expect(menu.map(({ zh }) => zh)).toEqual(['大屏', '说明', '参数配置', '修改密码']);
  const panels = menu.map((entry) => menuPanel(entry, '139'));
  expect(panels).toMatchObject([
    { kind: 'custom', address: expect.stringMatching(/show\?json=demo\.json&CHG=1$/) },
    { kind: 'custom', address: 'http://127.0.0.1/help.html' },
    { kind: 'house', page: expect.stringMatching(/#\/manage-houses\?CPYH=T&usercode=139$/) },
    { kind: 'house', page: expect.stringMatching(/#\/change-password\?CPYH=T$/) },
  ]);
});

it.each(['', '{}^#$', 'null'])('takes %j for no menu', (text) => {
  expect(() => readMenu(text)).toThrow();
});
