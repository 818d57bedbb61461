import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { readText } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { handsOn } from '../support/show/hands';
import { signInAtFactory } from '../support/signInAtFactory';

const MACHINE_ROOM = 'SIM30006M';
const PROJECTION_ROOM = 'SIM30006N';
const INPUT_CARD = 3;

const listMarks = (page: Page) =>
  page.$$eval('.test-list .state', (marks) => marks.map(({ textContent }) => textContent));

test('three devices after each other, by two operators, have each their own results and no others', async () => {
  const run = await claimRun();
  const { factory, service } = await simulate(run);
  allowAttaching(run);
  const env = { VESKO_FACTORY_SYSTEM: `http://127.0.0.1:${run.ports.http}/factory` };
  startConsole(run, { command: 'npm start -- APP=production-board', env });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  await page.setViewport({ width: 1440, height: 900 });
  const { click, until } = handsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  // The scanner types wherever the focus is.
  const scan = async (sn: string) => {
    await page.keyboard.type(sn);
    await page.keyboard.press('Enter');
    await until(`[data-device=${sn}][aria-pressed=true]`);
    await until('[data-command=start-test]:enabled');
  };
  const judgeLooks = async () => {
    await until('[data-test=lcdTest][aria-current=true]');
    await click('[data-command=pass-test]:enabled');
  };

  await signInAtFactory(page);
  await click('.production-header ::-p-text(Overall Auto Test)');
  await until(`[data-device=${MACHINE_ROOM}]:enabled`);
  await scan(MACHINE_ROOM);
  const count = (await listMarks(page)).length;
  const all = (mark: string) => Array.from({ length: count }, () => mark);
  expect(await listMarks(page)).toEqual(all('Not Started'));
  await click('[data-command=start-test]');
  await judgeLooks();
  await expect.poll(() => listMarks(page)).toEqual(all('Pass'));
  await click('[data-command=upload-results]');
  await text('.result-upload').toContain('Results uploaded');

  await scan(PROJECTION_ROOM);
  expect(await listMarks(page)).toEqual(all('Not Started'));
  await click('[data-command=start-test]');
  await until('[data-test=lcdTest][aria-current=true]');
  service.cause(PROJECTION_ROOM, 'card', { slotId: INPUT_CARD, online: SubcardOnlineState.pullOut });
  await text('[role=dialog]').toContain('Input card');
  // Another scan answers no question.
  await page.keyboard.type(MACHINE_ROOM);
  await page.keyboard.press('Enter');
  await text('[role=dialog]').toContain('Input card');
  await click('::-p-xpath(//*[@role="dialog"]//button[.="Continue Test"])');
  await text('[role=dialog]').toContain('Input card');
  await click('::-p-xpath(//*[@role="dialog"]//button[.="Continue Test"])');
  await text('.result-upload').toContain('2 × Fail');
  await click('[data-command=upload-results]');
  await text('.result-upload').toContain('Results uploaded');

  await click('[data-command=sign-out]');
  await until('[name=employeeId]');
  await signInAtFactory(page);
  await click('.production-header ::-p-text(Overall Auto Test)');
  await scan(MACHINE_ROOM);
  expect(await listMarks(page)).toEqual(all('Not Started'));
  await click('[data-command=upload-results]');
  await text('.production-log').toContain('There is nothing to report yet.');
  const passed = factory.results.map(({ sn, isWhole, testResults }) => [
    sn,
    isWhole,
    testResults.filter(({ isPassed }) => isPassed).length,
  ]);
  expect(passed).toEqual([
    [MACHINE_ROOM, true, count],
    [PROJECTION_ROOM, true, count - 2],
  ]);
}, 240_000);
