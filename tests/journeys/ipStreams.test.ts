import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parse } from 'sdp-transform';
import { expect, test } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { verbsOn } from '../support/show/verbs';

const BOX = 'SIM25116A';
const ROOM = 'SIM30006M';
const [FEED, BACKUP] = [5, 6];

const SDP = [
  'v=0',
  'o=- 1 1 IN IP4 10.0.1.5',
  's=Camera',
  't=0 0',
  'm=video 5010 RTP/AVP 96',
  'c=IN IP4 239.7.0.1/32',
  'a=source-filter: incl IN IP4 239.7.0.1 10.0.1.5',
  'a=rtpmap:96 raw/90000',
  'a=fmtp:96 sampling=YCbCr-4:2:2; width=1280; height=720; exactframerate=50; depth=10',
  '',
].join('\r\n');

/** Opens the stream of an IP input, on a desktop whose dialogs choose the file `path`. */
async function openStream() {
  const folder = makeFolder();
  const choice = { path: '' };
  const { openConsole } = await startHosted({
    dialogs: { showOpenDialog: async () => [choice.path], showSaveDialog: async () => choice.path },
  });
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const operator = operate(page);
  await operator.text(`[data-sn=${BOX}] .device-activity`).toBe('Online');
  await operator.enter(BOX);
  await operator.click('[data-tester--id=device-home-inputs]');
  await operator.click(`.interface-card[data-interface="${FEED}"]`);
  await operator.click('.attribute-panel [data-tester--id="device-attribute-video"]');
  const { service } = simulator;
  const read = (id: number) =>
    service.state.devices[BOX]?.interfaceList.find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable();

  /** Types a port's own address, whose fields have ids. */
  async function typeAddress(role: string, field: string, address: string): Promise<void> {
    const place = `[data-role=${role}] :is([data-field=${field}], div:has(> fieldset #${field})) input`;
    for (const [at, octet] of address.split('.').entries()) {
      await operator.retype(`${place}:nth-of-type(${at + 1})`, octet);
    }
    await page.keyboard.press('Tab');
  }
  return { ...operator, page, service, choice, folder, read, typeAddress };
}

test('a stream comes in as its file says or as it is typed, and goes out into a file that says the same', async () => {
  const { click, text, page, choice, folder, read, typeAddress } = await openStream();
  await text('[data-field=pullState]').toContain('No signal');

  choice.path = join(folder, 'broken.sdp');
  writeFileSync(choice.path, 'no stream');
  await click('[data-field=sdpFile] button');
  await text('.stream-tab').toContain('Failed to parse the file.');
  expect(read(FEED).streamInfo?.destIp).toBe('239.0.20.1');
  choice.path = join(folder, 'camera.sdp');
  writeFileSync(choice.path, SDP);
  await click('[data-field=sdpFile] button:enabled');
  await text('[data-field=pullState]').toContain('Pulling');
  await text('[data-field=pullState]').toContain('Successful');
  await text('[data-field=sdpFile]').toContain('camera.sdp');

  await click('.stream-tab .fenn-section-title');
  await text('[data-role=main]').toContain('Destination IP');
  await typeAddress('main', 'destIp', '127.0.0.1');
  await click('.stream-tab .ant-btn-primary:enabled');
  await text('[data-role=main] [role=alert]').toBe('Incorrect IP address');
  expect(read(FEED).streamInfo?.destIp).toBe('239.7.0.1');
  await typeAddress('main', 'destIp', '239.8.0.9');
  await typeAddress('backup', 'destIp', '239.8.0.10');
  const sender = '[data-role=backup] [data-field=srcIp] input';
  for (const octet of await page.$$(sender)) {
    await octet.click({ count: 3 });
    await page.keyboard.press('Backspace');
  }
  await page.locator('[data-field=frame] input').click({ count: 3 });
  await page.keyboard.type('59.94');
  await click('.stream-tab .ant-btn-primary:enabled');
  await text('body').toContain('Stream set successfully.');
  expect(read(BACKUP).streamInfo).toMatchObject({ destIp: '239.8.0.10', srcIp: '0.0.0.0' });
  await expect.poll(() => page.$$eval(sender, (octets) => octets.map(({ value }) => value).join('.'))).toBe('0.0.0.0');
  await text('[data-field=pullState]').toContain('Successful');

  choice.path = join(folder, 'out.sdp');
  await click('[data-sdp=export]');
  await text('body').toContain('File name: out.sdp');
  const [video] = parse(readFileSync(choice.path, 'utf8')).media;
  expect(video).toMatchObject({
    port: 5010,
    connection: { ip: '239.8.0.9/32' },
    sourceFilter: { destAddress: '239.8.0.9', srcList: '10.0.1.5' },
    fmtp: [
      { config: expect.stringContaining('sampling=YCbCr-4:2:2; width=1280; height=720; exactframerate=60000/1001') },
    ],
  });
});

test('the ports of a stream take addresses of their own, and none that is wrong or taken', async () => {
  const { click, text, until, service, read, typeAddress } = await openStream();
  await click('.attribute-panel [data-tester--id="device-attribute-fiber"]');
  const before = read(BACKUP).netInfo;
  const apply = () => click('[data-role=backup] .ant-btn-primary:enabled');
  await typeAddress('backup', 'inputMask', '255.0.255.0');
  await apply();
  await text('[data-role=backup] [role=alert]').toBe('The subnet mask is incorrect.');
  await typeAddress('backup', 'inputMask', '255.255.255.0');
  const taken = service.state.devices.SIM25116B?.interfaceList.find(({ interfaceId }) => interfaceId === FEED);
  await typeAddress('backup', 'inputIp', taken?.netInfo?.ip ?? '');
  await apply();
  await text('body').toContain('IP addresses conflict and setting failed.');
  expect(read(BACKUP).netInfo).toEqual(before);

  await until('[data-role=backup] .ant-btn-primary:disabled');
  await typeAddress('backup', 'inputIp', '192.168.50.222');
  await apply();
  await text('body').toContain('Network parameters set successfully.');
  expect(read(BACKUP).netInfo?.ip).toBe('192.168.50.222');
  await until('[data-field=fecEnable] button:enabled');
  await click('[data-field=fecEnable] button');
  await until('[data-field=fecEnable] button[aria-checked=true]');
  expect(service.state.devices[BOX]?.subcardList[0]?.fecEnable).toBe(1);
});

test('an output sends its stream elsewhere, and warns of a clock that it cannot follow', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const operator = operate(page);
  const { click, text, until } = operator;
  const hands = verbsOn(page);
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');
  await text(`[data-sn=${ROOM}] .device-activity`).toBe('Online');
  await operator.enter(ROOM);
  await click('[data-tester--id=device-home-outputs]');
  // A copy has the colours of the screen that it sends.
  await click('.interface-card[data-interface="164"]');
  await text('.attribute-panel').toContain('The screen is created. Please adjust on the screen configuration page.');
  await click('.interface-card[data-interface="161"]');
  await text('.attribute-panel').toContain('Output 4-1-2');
  await click('.attribute-panel [data-tester--id="device-attribute-video"]');
  await click('.stream-tab .fenn-section-title');
  await click('[data-role=backup] button[aria-label^=Reset]');
  await click('.stream-tab .ant-btn-primary:enabled');
  await text('body').toContain('Stream set successfully.');
  const read = (id: number) =>
    simulator.service.state.devices[ROOM]?.interfaceList.find(({ interfaceId }) => interfaceId === id)?.streamInfo;
  expect([161, 162].map((id) => read(id)?.destIp)).toEqual(['239.0.20.1', '239.0.20.2']);

  await click('.attribute-panel [data-tester--id="device-attribute-fiber"]');
  await click('[aria-label="PTP Synchronization"]');
  await until('[aria-label="PTP Synchronization"][aria-checked=true]');
  simulator.service.cause(ROOM, 'ptpLock', { slotId: 9, isLocked: false });
  await text('.attribute-panel').toContain('Locking the output to PTP may result in display abnormalities.');
});
