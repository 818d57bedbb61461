import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import type { Simulator } from '../../simulator/startSimulator';
import { FuncCommandCode, LayerCommandCode } from '../../web/veskos/foundation/enums/commands';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openCanvasPage } from '../support/canvasPage';
import { startHosted } from '../support/hostedConsole';
import { A, B, MAIN } from '../support/showBench';
import { fillScreen, SINGLE_LINK_INPUT, WINDOWS } from './fillScreen';
import { median } from './measure';

const KEYS_PER_SECOND = 100;
const header = { sn: '', seq: 0, source: '' };
const KEY = { tag: DeviceReportTag.deskKeyTag, header, body: { command: FuncCommandCode.screenFreeze, index: 1 } };
/** A key under a tag from which the console takes none. */
const BARE_KEY = { tag: DeviceReportTag.tag090109, header, body: { bareKey: 1 } };

/** Starts two bare workers: one holds a socket and passes each key on to the other, which sends a request. */
function startBareWorkers(screenGuid: string): Promise<unknown> {
  const start = (code: string) => new Worker(URL.createObjectURL(new Blob([code], { type: 'text/javascript' })));
  const listener = start(`onmessage = ({ ports: [port] }) => {
    const socket = Object.assign(new WebSocket('ws://${location.host}/vesko/v1/vexhub/ws'), { binaryType: 'arraybuffer' });
    const decoder = new TextDecoder();
    socket.onopen = () => postMessage('open');
    socket.onmessage = ({ data }) => decoder.decode(data).includes('bareKey') && port.postMessage(0);
  }`);
  const sender = start(`let count = 0; onmessage = ({ ports: [port] }) => port.onmessage = () =>
    fetch('${location.origin}/vesko/v1/vexhub/screen/freeze', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ freeze: count++ >> 2 & 1, screenGuidList: ['${screenGuid}'] }),
    }).then((answer) => answer.text())`);
  const { port1, port2 } = new MessageChannel();
  listener.postMessage(0, [port1]);
  sender.postMessage(0, [port2]);
  Object.assign(globalThis, { bareWorkers: [listener, sender] });
  return new Promise((resolve) => listener.addEventListener('message', () => resolve(true)));
}

/** Times each key, from the moment its frame leaves the service until its request arrives there. */
async function pressFor({ service, sockets }: Simulator, key: typeof KEY | typeof BARE_KEY, seconds: number) {
  const [sentAt, arrivedAt]: [number[], number[]] = [[], []];
  const { answer } = service;
  service.answer = (command) => {
    if (command.name === 'POST vexhub/screen/freeze') arrivedAt.push(performance.now());
    return answer.call(service, command);
  };
  const start = performance.now();
  while (sentAt.length < seconds * KEYS_PER_SECOND) {
    await sleep(start + (sentAt.length * 1000) / KEYS_PER_SECOND - performance.now());
    sentAt.push(performance.now());
    sockets.broadcast(key);
  }
  await expect.poll(() => arrivedAt.length, { timeout: 10_000 }).toBe(sentAt.length);
  service.answer = answer;
  return arrivedAt.map((at, place) => at - (sentAt[place] ?? Number.NaN));
}

test('100 desk keys a second', async () => {
  const { page, simulator } = await (await startHosted()).openConsole();
  const { desk } = simulator;
  await page.waitForNetworkIdle({ idleTime: 1000 });
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens'), { timeout: 30_000 }).toHaveProperty('Main');
  await page.evaluate(startBareWorkers, MAIN);

  for (const warmUp of [KEY, BARE_KEY]) await pressFor(simulator, warmUp, 3);
  // The two take turns, so that whatever else the machine does meets both.
  const [ours, bare]: [number[], number[]] = [[], []];
  for (let turn = 0; turn < 6; turn++) {
    ours.push(...(await pressFor(simulator, KEY, 5)));
    bare.push(...(await pressFor(simulator, BARE_KEY, 5)));
  }

  const figures = {
    median,
    '99th percentile': (times: number[]) =>
      times.toSorted((a, b) => a - b)[Math.floor(times.length * 0.99)] ?? Number.NaN,
    slowest: (times: number[]) => Math.max(...times),
  };
  for (const [name, read] of Object.entries(figures)) {
    const [ourMs, bareMs] = [read(ours), read(bare)];
    console.log(
      `Desk key to request, 100 a second for 6 x 5 s, against bare workers, ${name}: ` +
        `${(ourMs / bareMs).toFixed(2)} x (${ourMs.toFixed(2)} ms against ${bareMs.toFixed(2)} ms)`,
    );
  }
});

const HALF_OF_MAIN_PX = 1920;
const SOURCE_KEYS = 60;

test('a source key with 64 layers on the screen', async () => {
  const { page, simulator, send, device } = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { desk, service, sockets } = simulator;
  for (const [at, sn] of [A, B].entries()) {
    const windows = WINDOWS.map((window) => ({ ...window, x: window.x + at * HALF_OF_MAIN_PX }));
    fillScreen({ service, send }, sn, 1, windows);
  }
  await page.waitForNetworkIdle({ idleTime: 1000 });
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens'), { timeout: 30_000 }).toHaveProperty('Main');

  const layer = device(A).layerList.findLast(
    ({ layerIdObj: { type, screenGuid, sceneType } }) =>
      type === LayerTypeBit.normal && screenGuid === MAIN && sceneType === RegionFlag.PVW,
  );
  const press = (command: number, payload = {}) =>
    sockets.broadcast({ ...KEY, body: { command, index: 1, payload } as never });
  press(LayerCommandCode.layerSelect, { id: layer?.layerId, deviceSN: A });

  const { answer } = service;
  async function time(name: string, pressKey: () => void): Promise<number> {
    let arrivedAt = 0;
    service.answer = (command) => {
      if (command.name === name) arrivedAt ||= performance.now();
      return answer.call(service, command);
    };
    const start = performance.now();
    pressKey();
    await expect.poll(() => arrivedAt, { interval: 20, timeout: 5000 }).toBeGreaterThan(0);
    // This is long enough for all that follows from the key, such as the lights of the desk.
    await sleep(500);
    return arrivedAt - start;
  }
  const [sources, freezes]: [number[], number[]] = [[], []];
  for (let count = 0; count <= SOURCE_KEYS; count++) {
    const id = count % 2 === 0 ? SINGLE_LINK_INPUT + 1 : SINGLE_LINK_INPUT;
    const payload = { id, deviceSN: A, type: LayerSourceType.input };
    sources.push(await time('PUT layers/source', () => press(LayerCommandCode.inputSwitch, payload)));
    freezes.push(await time('POST vexhub/screen/freeze', () => press(FuncCommandCode.screenFreeze)));
  }
  const [sourceMs, freezeMs] = [median(sources.slice(1)), median(freezes.slice(1))];
  console.log(
    `Source key to request with 64 layers on the screen, against FREEZE, median: ` +
      `${(sourceMs / freezeMs).toFixed(2)} x (${sourceMs.toFixed(2)} ms against ${freezeMs.toFixed(2)} ms)`,
  );
});
