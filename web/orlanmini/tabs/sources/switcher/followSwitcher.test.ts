import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { Report } from '../../../../../simulator/model/command';
import { startModel } from '../../../../../tests/support/modelBench';
import type { EndpointName } from '../../../../veskos/api/contract/index';
import { BoardModelId, DeviceBusinessState } from '../../../../veskos/foundation/enums/device';
import { RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import { SignalState } from '../../../../veskos/foundation/enums/interface';
import { IpcDecoderError } from '../../../../veskos/foundation/enums/ipCamera';
import { DeviceReportTag } from '../../../../veskos/foundation/enums/reportTags';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import { DBManager } from '../../../../veskos/foundation/storage/dbManager';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { PageReport } from '../../../../veskos/foundation/types/pageReport';
import { getPageSource } from '../../../client/pageSource';
import type { RequestOptions } from '../../../client/request';
import { useMiniPageStore } from '../../../stores/miniPageStore';
import { isOrigin } from './followOrigins';
import { followSwitcher } from './followSwitcher';
import { windowSetting } from './layerSettings';
import { playStreams } from './playStreams';
import { selectLayers } from './selection';
import { doubt, doubtLayers, useSwitcherStore } from './switcherStore';

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'] as const;
const LAPTOP = 3;

const service = vi.hoisted(() => ({
  answer: async (_name: string, _options: object): Promise<unknown> => undefined,
  listeners: new Set<(report: PageReport) => void>(),
}));
vi.mock('../../../client/request', () => ({ request: (name: string, options = {}) => service.answer(name, options) }));
vi.mock('../../../link/serviceLink', () => ({
  onEveryReport(listener: (report: PageReport) => void) {
    service.listeners.add(listener);
    return () => service.listeners.delete(listener);
  },
}));
vi.mock('./playStreams', () => ({ playStreams: vi.fn(), endStreams() {} }));

// The clock goes on between the tests, as that of a page never begins anew.
beforeAll(() => void vi.useFakeTimers());
afterEach(() => vi.advanceTimersByTimeAsync(1000));

function connect() {
  const model = startModel();
  const asked: string[] = [];
  const refused = new Set<string>();
  /** The promises for which the replies of a device wait. */
  const held = new Map<string, Promise<void>>();
  service.answer = async (name, { device, ...options }: RequestOptions<EndpointName>) => {
    asked.push(name);
    await held.get(device?.sn ?? '');
    if (refused.has(name)) return { code: 4711, message: 'no', data: '' };
    return model.send(name as EndpointName, { sn: device?.sn, ...options } as never);
  };
  const devices = [A, B].map((sn) => ({ sn, modelId: 0, deviceName: sn, ip: '' }));
  useMiniPageStore.setState({ service: 'connected', deviceBaseList: devices });
  function follow(sn: string) {
    const stop = followSwitcher(sn);
    onTestFinished(stop);
    return stop;
  }
  const hear = (reports: readonly Report[]) => {
    for (const { tag, header, body } of reports) {
      for (const listener of service.listeners) listener({ tag, protocolHeader: header, protocolData: body });
    }
  };
  return { ...model, asked, refused, held, follow, hear, read: useSwitcherStore.getState };
}

const settle = () => vi.advanceTimersByTimeAsync(0);

test.for([
  ['shows an address of its own', { port: 30_001 }],
  ['is listed at that of this computer', { ip: '127.0.0.1' }],
] as const)('a virtual switcher that %s is told from a real one', async ([, address]) => {
  const { follow, read, device } = connect();
  const { baseInfo } = device(A);
  vi.spyOn(DBManager.getInstance(), 'getItem').mockResolvedValue([{ ip: baseInfo.ip }]);
  onTestFinished(() => void vi.restoreAllMocks());
  Object.assign(baseInfo, address);
  for (const [sn, isVirtual] of [
    [A, true],
    [B, false],
  ] as const) {
    const stop = follow(sn);
    await settle();
    expect(read()).toMatchObject({ stage: 'ready', device: { sn }, isVirtual });
    stop();
  }
});

test('what a switcher answers after another one was chosen is dropped', async () => {
  const { held, follow, read, device } = connect();
  let release = () => {};
  const answered = new Promise<void>((resolve) => {
    release = resolve;
  });
  held.set(A, answered);
  const stop = follow(A);
  await settle();
  stop();
  follow(B);
  await settle();
  release();
  await settle();
  expect([read().stage, read().device?.sn]).toEqual(['ready', B]);
  expect(read().screens).toEqual(device(B).screenList);
});

test('a switcher that cannot be read whole is tried again until it can', async () => {
  const { refused, follow, read } = connect();
  refused.add('GET layers/list-detail');
  follow(A);
  await settle();
  expect(read().stage).toBe('unreadable');
  refused.clear();
  await vi.advanceTimersByTimeAsync(2000);
  expect(read()).toMatchObject({ stage: 'ready', readingCount: 1 });
});

test('a camera that breaks down shows without a report', async () => {
  const { follow, read, cause, device } = connect();
  const [camera] = device(A).ipCameraList;
  follow(A);
  await settle();
  const state = IpcDecoderError.EN_REQUEST_TIMEOUT;
  cause(A, 'camera', { sourceId: camera?.sourceId ?? 0, state });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(read().cameras).toEqual([{ ...camera, state }]);
});

/** Follows device A with one layer in the preview of its screen "Left wing". */
async function followWing({ follow, read, send, device }: ReturnType<typeof connect>) {
  const screen = device(A).screenList.find(({ general }) => general.name === 'Left wing') ?? expect.unreachable();
  const { window } = screen.mosaic;
  const layerIdObj = { type: 2, sceneType: RegionFlag.PVW, attachScreenId: screen.screenId };
  const source = { general: { sourceId: 1, sourceType: 2 } };
  send('PUT layers/create', { sn: A, body: [{ layerIdObj, source, window: { ...window, width: 400, height: 200 } }] });
  follow(A);
  await settle();
  const findLayer = () =>
    read().layers.find(({ layerIdObj: { screenGuid, sceneType, type } }) => {
      return screenGuid === screen.guid && sceneType === RegionFlag.PVW && type === 2;
    }) ?? expect.unreachable();
  return { screen, findLayer };
}

test('a layer whose move was carried out without an answer shows where the switcher has it', async () => {
  const bench = connect();
  const { findLayer } = await followWing(bench);
  const answer = service.answer;
  service.answer = async (name, options) => {
    const reply = await answer(name, options);
    return name === 'PUT layers/window' ? { code: 500, message: '', data: '' } : reply;
  };
  const { x } = findLayer().window;
  const move = windowSetting.set([findLayer()], (now) => ({ ...now, x: x + 10 }));
  await vi.advanceTimersByTimeAsync(1000);
  expect(await move).toBe(false);
  expect(findLayer().window.x).toBe(x + 10);
});

test('each section that is in doubt is read, without the others, until the switcher answers', async () => {
  const bench = connect();
  const { findLayer } = await followWing(bench);
  const { layerId, window } = findLayer();
  bench.send('PUT layers/window', { sn: A, body: [{ layerId, window: { ...window, x: window.x + 10 } }] });
  const sections = ['GET layers/list-detail', 'GET picture/list-detail'];
  for (const name of sections) bench.refused.add(name);
  doubtLayers();
  doubt('pictures');
  await vi.advanceTimersByTimeAsync(1000);
  bench.refused.clear();
  bench.asked.length = 0;
  await vi.advanceTimersByTimeAsync(5000);
  expect(findLayer().window.x).toBe(window.x + 10);
  expect(bench.asked).toEqual(expect.arrayContaining(sections));
  expect(bench.asked).not.toContain('GET screen/detail');
});

test('a report that comes late does not bring an old place of a layer back', async () => {
  const bench = connect();
  const { findLayer } = await followWing(bench);
  const answer = service.answer;
  const reports: Report[] = [];
  service.answer = (name, options) => {
    const { body, headers } = options as RequestOptions<'PUT layers/window'>;
    const header = { sn: A, source: getPageSource(), seq: Number(headers?.seq) };
    if (name === 'PUT layers/window') reports.push({ tag: DeviceReportTag.layerWindowTag, header, body });
    return answer(name, options);
  };
  const { x } = findLayer().window;
  for (const step of [10, 20]) {
    const move = windowSetting.set([findLayer()], (now) => ({ ...now, x: x + step }));
    await vi.advanceTimersByTimeAsync(200);
    expect(await move).toBe(true);
  }
  bench.hear(reports.toReversed());
  expect(findLayer().window.x).toBe(x + 20);
  await vi.advanceTimersByTimeAsync(1000);
  expect(findLayer().window.x).toBe(x + 20);
  bench.hear([{ ...reports[0], header: { sn: A } } as Report]);
  expect(findLayer().window.x).toBe(x + 10);
});

test.each([0, 2000])('a refused move that is carried out %i ms later is shown all the same', async (lateMs) => {
  const bench = connect();
  const { findLayer } = await followWing(bench);
  const { layerId, window } = findLayer();
  const answer = vi.spyOn(service, 'answer');
  bench.refused.add('PUT layers/window');
  expect(await windowSetting.set([findLayer()], (now) => ({ ...now, x: now.x + 10 }))).toBe(false);
  expect(findLayer().window.x).toBe(window.x);
  const [, sent] = answer.mock.calls.find(([name]) => name === 'PUT layers/window') ?? expect.unreachable();
  const seq = Number((sent as RequestOptions<'PUT layers/window'>).headers?.seq);
  await vi.advanceTimersByTimeAsync(lateMs);
  const { reports } = bench.send('PUT layers/window', {
    sn: A,
    body: [{ layerId, window: { ...window, x: window.x + 10 } }],
  });
  bench.hear(reports.map((report) => ({ ...report, header: { ...report.header, source: getPageSource(), seq } })));
  await vi.advanceTimersByTimeAsync(1000);
  expect(findLayer().window.x).toBe(window.x + 10);
});

test('a switcher that is free again while it is first read is not taken for a busy one', async () => {
  const { follow, hear, read, device } = connect();
  const answer = service.answer;
  device(A).baseInfo.status = DeviceBusinessState.inTheProjectFileApplication;
  let isFree = false;
  service.answer = async (name, options) => {
    const reply = structuredClone(await answer(name, options)) as { data: { list: DeviceRecord[] } };
    if (name !== 'GET node/list-detail') return reply;
    const body = { sn: A, status: DeviceBusinessState.businessFree };
    if (isFree) Object.assign(reply.data.list.find(({ sn }) => sn === A) ?? {}, body);
    else hear([{ tag: DeviceReportTag.BLOCK_STATUS_TAG, header: { sn: A } as never, body }]);
    isFree = true;
    return reply;
  };
  follow(A);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read()).toMatchObject({ stage: 'ready', device: { status: DeviceBusinessState.businessFree } });
});

test('a card that takes the place of another one is read', async () => {
  const { follow, hear, read } = connect();
  follow(A);
  await settle();
  const slotId = read().device?.subcards[0]?.slotId ?? expect.unreachable();
  const modelId = BoardModelId._31488;
  const answer = service.answer;
  service.answer = async (name, options) => {
    const reply = structuredClone(await answer(name, options)) as { data: { list: DeviceRecord[] } };
    if (name === 'GET node/list-detail') Object.assign(reply.data.list[0]?.subcards[0] ?? {}, { modelId });
    return reply;
  };
  hear([{ tag: DeviceReportTag.subcardTag, header: { sn: A } as never, body: [{ slotId, modelId, online: 1 }] }]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().device?.subcards[0]).toMatchObject({ slotId, modelId });
});

test('a take ends the gesture under way without another request, and clears the selection', async () => {
  const bench = connect();
  const { asked, read, hear } = bench;
  const { screen, findLayer } = await followWing(bench);
  const gesture = windowSetting.begin([findLayer()]);
  selectLayers([findLayer().layerId]);
  expect(gesture.move((now) => ({ ...now, x: now.x + 10 }))).toBe(true);
  await settle();
  const sentCount = asked.filter((name) => name === 'PUT layers/window').length;
  expect(sentCount).toBe(1);

  gesture.move((now) => ({ ...now, x: now.x + 10 }));
  hear([{ tag: DeviceReportTag.screenTakeTag, header: { sn: A } as never, body: { screenGuids: [screen.guid] } }]);
  expect(gesture.move((now) => ({ ...now, x: now.x + 10 }))).toBe(false);
  await gesture.end();
  await vi.advanceTimersByTimeAsync(1000);
  expect(asked.filter((name) => name === 'PUT layers/window')).toHaveLength(sentCount);
  expect(read().selectedLayerIds).toEqual([]);
});

test('a layout that another console applies ends the gesture under way', async () => {
  const bench = connect();
  const { screen, findLayer } = await followWing(bench);
  const gesture = windowSetting.begin([findLayer()]);
  const body = { screenId: screen.screenId, templateId: 1, templateType: 0 };
  bench.hear([{ tag: DeviceReportTag.screenTemplateTag, header: { sn: A } as never, body }]);
  expect(gesture.move((now) => ({ ...now, x: now.x + 10 }))).toBe(false);
});

test('after work that has blocked the switcher everything is read anew, and nothing is selected', async () => {
  const { asked, follow, read, hear, device } = connect();
  follow(A);
  await settle();
  const [layer] = read().layers;
  selectLayers([layer?.layerId ?? 0]);
  const tell = (status: DeviceBusinessState) =>
    hear([{ tag: DeviceReportTag.BLOCK_STATUS_TAG, header: { sn: A } as never, body: { sn: A, status } }]);
  tell(DeviceBusinessState.inTheProjectFileApplication);
  asked.length = 0;
  tell(DeviceBusinessState.businessFree);
  await settle();
  expect(asked).toContain('GET layers/list-detail');
  expect(read()).toMatchObject({ readingCount: 2, selectedLayerIds: [], layers: device(A).layerList });
});

test('a layer shows the name of its new source, also when the switcher does not tell it', async () => {
  const { follow, read, hear, send } = connect();
  follow(A);
  await settle();
  const [layer] = read().layers;
  const [, , laptop] = read().interfaces;
  const source = { general: { sourceId: laptop?.interfaceId, sourceType: LayerSourceType.input } };
  const findName = () => read().layers.find(({ layerId }) => layerId === layer?.layerId)?.source.general.sourceName;
  hear([
    { tag: DeviceReportTag.layerSourceTag, header: { sn: A } as never, body: [{ layerId: layer?.layerId, source }] },
  ]);
  expect(findName()).toBe(laptop?.general.name);
  const renamed = [{ interfaceId: laptop?.interfaceId, general: { name: 'Lectern' } }];
  hear([{ tag: DeviceReportTag.renameInputSourceTag, header: { sn: A } as never, body: renamed }]);
  expect(findName()).toBe('Lectern');

  const picture = { general: { sourceId: 2, sourceType: LayerSourceType.BKG } };
  const body = [{ layerId: layer?.layerId ?? 0, source: picture }];
  send('PUT layers/source', { sn: A, body });
  hear([{ tag: DeviceReportTag.layerSourceTag, header: { sn: A } as never, body }]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(findName()).toBe('Aurora');
});

test('a shared input that loses its signal while its device is being read shows that', async () => {
  const { follow, read, hear, send, cause } = connect();
  send('PUT interface/link-share', { sn: B, body: [{ interfaceId: LAPTOP, sn: A }] });
  const { answer } = service;
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  service.answer = async (name, options: RequestOptions<EndpointName>) => {
    if (name === 'GET node/echo-status' && options.device?.sn === B) await released;
    return answer(name, options);
  };
  follow(A);
  await vi.advanceTimersByTimeAsync(1000);
  hear(cause(B, 'signal', { interfaceId: LAPTOP, signal: 'none' }));
  release();
  await settle();
  const [origin] = read().origins;
  expect(origin?.interfaces.find(({ interfaceId }) => interfaceId === LAPTOP)?.state).toBe(SignalState.noSignal);
});

test('a device that is silent does not hold up the inputs that another one shares', async () => {
  const { follow, read, send, device, held } = connect();
  for (const sn of [B, BOX]) {
    const interfaceId = device(sn).interfaceList[0]?.interfaceId ?? expect.unreachable();
    send('PUT interface/link-share', { sn, body: [{ interfaceId, sn: A }] });
  }
  held.set(B, new Promise(() => {}));
  follow(A);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().origins.map((origin) => origin.device.sn)).toEqual([BOX]);
});

test('the devices that share inputs are read again after a failure, and keep their pictures until then', async () => {
  const { follow, read, send, refused } = connect();
  send('PUT interface/link-share', { sn: B, body: [{ interfaceId: LAPTOP, sn: A }] });
  refused.add('GET node/echo-status');
  follow(A);
  await vi.advanceTimersByTimeAsync(600);
  expect(read().origins.map(({ streams }) => streams.length)).toEqual([0]);
  refused.clear();
  await vi.advanceTimersByTimeAsync(5000);
  const { origins } = read();
  expect(origins[0]?.streams).not.toEqual([]);

  refused.add('GET node/list-detail');
  useMiniPageStore.setState(({ deviceBaseList }) => ({ deviceBaseList: deviceBaseList.slice(0, 1) }));
  await vi.advanceTimersByTimeAsync(600);
  expect(read().origins).toEqual(origins);
});

test('a device that leaves just as another one comes shows nothing any more', async () => {
  const { follow, read, send, device } = connect();
  send('PUT interface/link-share', { sn: B, body: [{ interfaceId: LAPTOP, sn: A }] });
  follow(A);
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().origins).toHaveLength(1);
  const { answer } = service;
  service.answer = async (name, options) =>
    name === 'GET node/list-detail' ? { code: 0, data: { list: [device(A).baseInfo] } } : answer(name, options);
  useMiniPageStore.setState(({ deviceBaseList: [a, b] }) => ({
    deviceBaseList: [a ?? expect.unreachable(), { ...(b ?? expect.unreachable()), sn: 'SIM29711B' }],
  }));
  await vi.advanceTimersByTimeAsync(1000);
  expect(read().origins).toEqual([]);
});

test('the live pictures follow a device to its new address, and the choices of the operator', async () => {
  const { follow, hear, read, send, device } = connect();
  send('PUT interface/link-share', { sn: B, body: [{ interfaceId: LAPTOP, sn: A }] });
  follow(A);
  await vi.advanceTimersByTimeAsync(1000);
  for (const [sn, streams] of [
    [A, read().streams],
    [B, read().origins[0]?.streams],
  ] as const) {
    expect(streams).not.toHaveLength(0);
    vi.mocked(playStreams).mockClear();
    const tell = (changes: object) => {
      const body = { ...device(sn).baseInfo, ...changes };
      hear([{ tag: DeviceReportTag.deviceBaseInfoTag, header: { sn } as never, body }]);
    };
    tell({ deviceBeacon: OnOff.on });
    expect(playStreams).not.toHaveBeenCalled();
    tell({ ip: '192.0.2.77' });
    expect(vi.mocked(playStreams).mock.calls).toEqual([[expect.objectContaining({ sn, ip: '192.0.2.77' }), streams]]);
  }
  vi.mocked(playStreams).mockClear();
  useSwitcherStore.setState({ echoChoices: { projects: {}, devices: { [A]: OnOff.off } } });
  expect(
    vi
      .mocked(playStreams)
      .mock.calls.map(([{ sn }]) => sn)
      .sort(),
  ).toEqual([A, B]);
});

test.each([
  ['AA:BB:CC', true],
  ['bb:cc:dd', false],
  ['', false],
])('an input linked to "%s" comes from the device with that address: %s', (identify, expected) => {
  expect(isOrigin({ mac: '00:11:22:aa:bb:cc' }, identify)).toBe(expected);
});
