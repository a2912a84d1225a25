/** How soon a user of many sites sees those that answer, while others hold their connections open. */
import type { Page } from '@playwright/test';
import { signIn } from '../e2e/fixture';
import { CLOUD_USER, type Simulator } from '../simulator';
import type { Bench } from './bench-reports';

const DESKTOP = { width: 1920, height: 1080 };
const SILENT = 20;
const GOOD = 80;
/** The way to a greenhouse and back */
const DELAY_MS = 50;

/** The silent ones stand first. Gives the function that puts the former sites back. */
function connectSites(simulator: Simulator): () => void {
  const before = simulator.readUserRecord(CLOUD_USER.code)!;
  const series = Array.from({ length: SILENT + GOOD }, (_, site) => `${10000100 + site}`);
  const sites = series.map((one, site) => `#${one}||admin|123456|温室${site + 1}|0|`);
  simulator.writeUserRecord(CLOUD_USER.code, 'abc123' + sites.join(''));
  const ends = series.map((one, site) => {
    simulator.addController(one);
    return simulator.intercept({ series: one }, { delayMs: site < SILENT ? Infinity : DELAY_MS });
  });
  return () => {
    ends.forEach((end) => end());
    simulator.writeUserRecord(CLOUD_USER.code, before);
  };
}

/** From the tap that signs in, and from opening the dashboard, until every site that answers has its values */
async function firstValues(page: Page, simulator: Simulator) {
  const before = simulator.messages.length;
  await signIn(page);
  await page.getByRole('button', { name: `在线[${GOOD}]` }).waitFor();
  const tiles = Date.now() - simulator.messages[before]!.at;

  const opened = Date.now();
  await page.goto('#/desktop');
  await page
    .getByRole('button', { name: '23.5℃' })
    .nth(GOOD - 1)
    .waitFor();
  return { tiles, dashboard: Date.now() - opened };
}

/** From the tap on a command in the panel of a site that answers until it has arrived there */
async function commandTime(page: Page, simulator: Simulator): Promise<number> {
  await signIn(page);
  await page.getByRole('button', { name: /^在线/ }).click();
  await page.getByRole('listitem').filter({ hasText: '23.5' }).first().click();
  const panel = page.frameLocator('iframe[title=站点]');
  await panel.getByRole('button', { name: '菜单' }).click();
  const button = panel.getByRole('button', { name: '开泵' }).last();
  await button.evaluate((element) =>
    element.addEventListener('click', () => (document.title = `${Date.now()}`)),
  );
  await button.click();
  await page.getByText('指令[开泵]发送成功').waitFor();
  const tapped = await panel.locator('html').evaluate(() => Number(document.title));
  return simulator.messages.find(({ code }) => code === '462')!.at - tapped;
}

export async function benchSites({ simulator, report, open }: Bench): Promise<void> {
  const disconnect = connectSites(simulator);
  const times = await open(DESKTOP, (page) => firstValues(page, simulator));
  report(`${SILENT} silent sites, then ${GOOD}: all tiles`, times.tiles / 1000, 's', 5);
  report('the same on the dashboard', times.dashboard / 1000, 's', 5);
  const command = await open(DESKTOP, (page) => commandTime(page, simulator));
  report('a command meanwhile', command / 1000, 's', 0.5);
  disconnect();
}
