import { expect, test } from 'vitest';
import { DEFAULT_PASSWORD } from '../../simulator/startSimulator';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { chooseFromMenu, startHosted } from '../support/hostedConsole';
import { type SimulateOptions, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';

const OK = '[role=dialog] .ant-btn-primary';
const REFUSAL = { kind: 'refusal', code: ReplyCode.badParameter, message: 'no' } as const;

/** Opens the device page on the first project. */
async function openHome(simulation?: SimulateOptions) {
  const { run, openConsole } = await startHosted();
  const { simulator, page } = await openConsole(simulation);
  await page.setViewport({ width: 1280, height: 800 });
  const operator = operate(page);
  const { click, text, untilGone } = operator;
  const state = (sn: string) => text(`[data-sn=${sn}] .device-activity`);
  await state('SIM30006A').toBe('Online');
  return {
    run,
    simulator,
    service: simulator.service,
    ...operator,
    state,
    names: () => expect.poll(() => page.$$eval('[data-sn] .name', (names) => names.map((name) => name.textContent))),
    confirm: () => click(OK).then(() => untilGone('[role=dialog]')),
  };
}

test('projects are created, filled, renamed, closed and opened', async () => {
  const { service, page, click, text, state, names, confirm, answer, untilGone } = await openHome();
  await text('#project strong').toBe('Main stage');

  await chooseFromMenu(page, '#project', 'New project');
  await answer('#project-name', 'foyer');
  await text('[role=dialog]').toContain('already exists');
  await click('.choice:has([value=SIM25116A])');
  await text('[role=dialog]').toContain('Side wall will leave the project Main stage.');
  await page.locator('#project-name').fill('Gala');
  await confirm();
  await names().toEqual(['Side wall']);

  // A device with half a screen cannot move to another project, and the dialog says so.
  await click('#add-devices');
  await click('.choice:has([value=SIM30006B])');
  await click(OK);
  await text('[role=dialog] [role=alert]').toContain('must stay in one project');
  await click('.choice:has([value=SIM30006B])');
  await click('.choice:has([value=SIM29711A])');
  await confirm();
  await state('SIM29711A').toBe('Online');

  await chooseFromMenu(page, '[data-sn=SIM25116A] .commands', 'Remove');
  await confirm();
  await names().toEqual(['Front of house']);
  await chooseFromMenu(page, '#project', 'Rename project');
  await answer('#project-name', 'Gala night');
  await untilGone('[role=dialog]');
  await text('#project strong').toBe('Gala night');
  expect(service.state.projects.map(({ name }) => name)).toEqual([
    'Main stage',
    'Foyer',
    'Technical centre',
    'LED workshop',
    'Hire stock',
    'Gala night',
  ]);

  await page.focus('#project');
  await page.keyboard.press('Enter');
  await page.waitForSelector('[role=menuitem]:focus');
  await page.keyboard.press('End');
  await text('[role=menuitem]:focus').toBe('Close project');
  await page.keyboard.press('Enter');
  await confirm();
  await text('main').toContain('No project is open');
  await click('main ::-p-text(Open project)');
  await click('.choice:has([value=PRJ1])');
  await confirm();
  await names().toEqual(['Stage left', 'Stage right']);
});

test('one of sixty devices is found, entered, renamed and left', async () => {
  const { service, page, click, text, state, names, enter, answer, untilGone } = await openHome({ extraDevices: 56 });
  const sn = 'SIM30006X056';
  const device = () => service.state.devices[sn];
  await text('main').toBe('Please select a device at the top.');

  await page.locator('#device-search').fill('hall 9');
  await text('.no-rows').toBe('No device matches "hall 9".');
  await page.locator('#device-search').fill(device()?.baseInfo.ip ?? '');
  await names().toEqual(['Hall 056']);
  await enter(sn);
  await text('main').toContain(device()?.baseInfo.mac);
  await text('[data-device][aria-current=true]').toBe('Hall 056');
  await state(sn).toBe('Online');
  await expect.poll(() => device()?.occupant).not.toBe('nobody');

  service.faults.add({ ...REFUSAL, endpoint: 'PUT node/general', times: 1 });
  await click('[data-command=renameDevice]');
  await answer('#device-name', 'Balcony');
  await text('[role=dialog] [role=alert]').toContain('Request refused: no');
  await names().toEqual(['Hall 056']);
  await page.keyboard.press('Enter');
  await untilGone('[role=dialog]');
  await text('h1').toBe('Balcony');
  expect(device()?.baseInfo.deviceName).toBe('Balcony');

  await click('[data-command=leave]');
  await expect.poll(() => device()?.occupant).toBe('nobody');
  service.cause(sn, 'condition', { online: 0 });
  await page.waitForSelector('#more-devices[title$="attention: 1"]');
});

test("a device that refuses the console's account is logged in by hand, and saves its parameters", async () => {
  const { service, page, click, text, state, enter, confirm, answer, untilGone } = await openHome();
  service.faults.add({ ...REFUSAL, endpoint: 'POST system/auth/login', sn: 'SIM25116B', times: 1 });
  await click('#add-devices');
  await click('.choice:has([value=SIM25116B])');
  await confirm();
  await state('SIM25116B').toBe('Login needed');

  await enter('SIM25116B');
  await click('[data-command=logIn]');
  await answer('#login-password', 'wrong');
  await text('[role=dialog] [role=alert]').toBe('Login failed. Please check the account and password.');
  await answer('#login-password', DEFAULT_PASSWORD);
  await untilGone('[role=dialog]');
  await state('SIM25116B').toBe('Online');

  service.faults.add({ ...REFUSAL, endpoint: 'PUT cabinet/solid', times: 1 });
  await click('[data-command=saveParameters]');
  await click(OK);
  await text('[role=dialog] [role=alert]').toContain('Request refused: no');
  const request = page.waitForRequest((sent) => sent.url().endsWith('cabinet/solid'));
  await confirm();
  const { baseInfo, screenList = [] } = service.state.devices.SIM25116B ?? {};
  expect((await request).headers().ip).toBe(baseInfo?.ip);
  expect(JSON.parse((await (await request).fetchPostData()) ?? '')).toEqual({
    type: 1,
    screenIds: screenList.map(({ screenId }) => screenId),
  });
});

test('what happens to a device shows at once', async () => {
  const { service, page, click, text, state, enter, untilGone } = await openHome();
  const sn = 'SIM30006A';
  await enter(sn);
  const interfaceId = service.state.devices[sn]?.interfaceList[0]?.interfaceId ?? Number.NaN;
  await text(`[data-interface="${interfaceId}"] .state`).toBe('1920 × 1080 · 60 Hz');
  service.cause(sn, 'signal', { interfaceId, signal: 'none' });
  await text(`[data-interface="${interfaceId}"] .state`).toBe('No signal');

  service.cause(sn, 'card', { slotId: 1, online: SubcardOnlineState.abnormal });
  await text('[data-slot="1"] header .state').toBe('Faulty');
  await page.waitForSelector(`[data-sn=${sn}] [data-icon=deviceList-triangle-warning]`);

  service.cause(sn, 'report', { tag: DeviceReportTag.thermalAlarmTag, body: { fanDiagAlarmList: [{ alarm: 1 }] } });
  await text('#alerts').toMatch(/fan/i);
  await click('#alerts');
  await click('.alert-list [aria-label=Close]');
  await text('#alerts').not.toMatch(/fan/i);

  const upgrade = { deviceStatus: DeviceBusinessState.underUpgrade, deviceSubStatus: [], progress: 42 };
  service.cause('SIM25116A', 'condition', { status: upgrade.deviceStatus });
  service.cause('SIM25116A', 'report', { tag: DeviceReportTag.blockStateInfoTag, body: upgrade });
  await state('SIM25116A').toBe('Updating…42 %');

  service.cause(sn, 'condition', { online: 0 });
  await text('main [role=alert]').toBe('The device is offline. This is its last known state.');
  await text(`[data-device=${sn}]`).toContain('Offline');
  await page.waitForSelector('[data-command=renameDevice]:disabled');

  service.cause(sn, 'condition', { online: 1, status: DeviceBusinessState.invalidState });
  await text('main').toContain('invalid state');
  service.faults.add({ ...REFUSAL, endpoint: 'GET preset', sn });
  service.cause(sn, 'condition', { status: DeviceBusinessState.businessFree });
  await text('main [role=alert]').toContain('could not be loaded: no');
  service.faults.clear();
  await state(sn).toBe('Online');
  await untilGone('main [role=alert]');
});

test('without the service no state is vouched for, and with it everything is true again', async () => {
  const { run, simulator, service, text, state, enter, untilGone } = await openHome();
  await enter('SIM30006A');
  service.cause('SIM30006B', 'condition', { online: 0 });
  await state('SIM30006B').toBe('Offline');

  service.faults.add({ ...REFUSAL, endpoint: 'GET vexhub/screen/normal-screen' });
  simulator.sockets.disconnectAll();
  await text('.service-notice').toContain("The project's data could not be read: no");

  service.faults.add({ ...REFUSAL, endpoint: 'GET vexhub/project' });
  simulator.sockets.disconnectAll();
  await text('.service-notice').toContain(`The device list could not be read: no (${REFUSAL.code})`);
  await state('SIM30006A').toBe('Unknown');

  await simulator.stop();
  await text('.service-notice').toContain('No connection to the device service');
  await simulate(run);
  await state('SIM30006B').toBe('Online');
  await untilGone('.service-notice');
  await text('h1').toBe('Stage left');
});
