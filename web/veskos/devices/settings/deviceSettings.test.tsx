import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { startLivePage } from '../../../../tests/support/livePage';
import { askOperator } from '../../api/changes/askOperator';
import { getGenlockFeatureSupport } from '../../device/capabilities/genlockFeatures';
import { getOnlineConnectorsOfType } from '../../device/cards/subcardConnectors';
import { findDeviceSection } from '../../device/settings/deviceSetting';
import { DeviceXmlConsumeReader } from '../../device/utils/xml/readers';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { FanMode } from '../../foundation/enums/device';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { TIME_ZONE_NAMES } from '../../foundation/tables/timeZoneNames';
import { pickClockDeviceInfo } from './ClockSection';
import { changeGenlock, genlockSetting } from './genlockSetting';
import {
  antiStaticSection,
  fanSection,
  followNodeSettings,
  hdrSection,
  loadNodeSettings,
  preferenceSection,
} from './nodeSettings';

vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

const A = 'SIM30006A';
const REFUSAL = { kind: 'refusal', code: 77, message: 'no', times: 1 } as const;
const { interface: input, internalSync, genlock: external } = GenlockSourceKind;
const findNode = () => findDeviceSection(A, DeviceStoreKey.nodeSettings) ?? expect.unreachable();
const RATES = [2400, 5000, 6000];

test.for([
  [{ frame: 12_000 }, { type: internalSync, frame: 6000 }],
  [{ frame: 1000 }, { type: internalSync, frame: 2400 }],
  [{ type: external }, { type: external, frame: 5000 }],
  [
    { type: input, interfaceId: 3 },
    { type: input, interfaceId: 3, frame: 5000 },
  ],
] as const)('the genlock changed by %j', ([change, expected]) => {
  expect(changeGenlock({ type: internalSync, frame: 5000 }, change, RATES)).toEqual(expected);
});

test('a genlock feature without a flag of its own is there', () => {
  const describe = (Genlock: object) =>
    getGenlockFeatureSupport(
      new DeviceXmlConsumeReader({
        'deviceconfig/device/feature.xml': { Device: { Features: { Genlock } } },
      } as never),
    );
  expect(describe({ InternalFrame: {}, GenlockOut: { Support: 0 } })).toEqual({
    internalFrame: true,
    genlockOut: false,
  });
  expect(getGenlockFeatureSupport(undefined)).toEqual({ internalFrame: false, genlockOut: false });
});

test('every time zone has a name, and no device gives the same empty clock summary', () => {
  expect(Object.keys(TIME_ZONE_NAMES)).toHaveLength(93);
  expect(TIME_ZONE_NAMES['Asia/Calcutta']).toBe(TIME_ZONE_NAMES['Asia/Kolkata']);
  expect(pickClockDeviceInfo({})).toBe(pickClockDeviceInfo({}));
  expect(pickClockDeviceInfo({ deviceDataModel: { SN: 'X' } })).toMatchObject({ sn: 'X' });
});

test('a device takes its settings, and after a refusal the page shows what it holds', async () => {
  const { service, device, toasts } = await startLiveConsole();
  const genlock = () => findDeviceSection(A, DeviceStoreKey.genlockInfo);
  const setGenlock = (change: object) =>
    genlockSetting.set([genlock() ?? expect.unreachable()], (current) => changeGenlock(current, change, RATES));
  expect(genlock()?.genlock.type).toBe(internalSync);

  service.faults.add({ ...REFUSAL, endpoint: 'PUT node/genlock' });
  expect(await setGenlock({ type: external })).toBe(false);
  expect(genlock()?.genlock.type).toBe(internalSync);
  expect(toasts.at(-1)).toContain('no');
  expect(await setGenlock({ type: external })).toBe(true);
  expect(device(A).genlockInfo.genlock.type).toBe(external);

  // The beat is faster than the device's screens can be, which the operator does not want.
  service.cause(A, 'genlockInput', { frame: 24_000 });
  await expect.poll(() => genlock()?.extGenlock.frame).toBe(24_000);
  await setGenlock({ type: internalSync });
  expect(await setGenlock({ type: external })).toBe(false);
  expect(vi.mocked(askOperator).mock.calls[0]?.[0].names).toContain('Main');
  expect([genlock()?.genlock.type, device(A).genlockInfo.genlock.type]).toEqual([internalSync, internalSync]);

  await loadNodeSettings(A);
  const node = findNode();
  expect(await fanSection.setting.set([node], () => 1)).toBe(true);
  expect(device(A).kept.fanMode).toMatchObject({ mode: 1 });
  // Only the answers get lost, so the device has the new settings.
  for (const endpoint of ['POST node/fan/mode', 'POST node/preference'] as const) {
    service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  }
  await fanSection.setting.set([node], () => FanMode.power);
  await preferenceSection.setting.set([node], () => 1);
  await expect
    .poll(() => findDeviceSection(A, DeviceStoreKey.nodeSettings))
    .toMatchObject({ fanMode: FanMode.power, preference: 1 });
  const record = findDeviceSection(A, DeviceStoreKey.baseInfo) ?? expect.unreachable();
  expect(await hdrSection.setting.set([record], () => ({ enable: 1 }))).toBe(false);
  expect(vi.mocked(askOperator).mock.lastCall?.[0].names).toContain('Main');
  expect(device(A).baseInfo.dynamicRangConversion).toEqual({ enable: 0 });
  vi.mocked(askOperator).mockResolvedValueOnce(true);
  expect(await hdrSection.setting.set([record], () => ({ enable: 1 }))).toBe(true);
  expect(device(A).baseInfo.dynamicRangConversion).toEqual({ enable: 1 });

  const change = (duration: number) =>
    antiStaticSection.setting.set([findNode()], (old) => old && { ...old, duration });
  service.faults.add({ ...REFUSAL, endpoint: 'POST node/anti-static' });
  await change(5);
  await expect.poll(() => findNode().antiStatic).toEqual({ enable: 0, duration: 3 });
  await change(5);
  expect(device(A).kept.antiStatic).toMatchObject({ duration: 5 });
  // Only the answer gets lost, so the device has the new setting.
  service.faults.add({ kind: 'cutOff', endpoint: 'POST node/anti-static', times: 1 });
  await change(7);
  await expect.poll(() => findNode().antiStatic?.duration).toBe(7);
});

test('settings that are changed while a device tells the old ones stay changed', async () => {
  const { service } = await startLivePage();
  await loadNodeSettings(A);
  const answer = service.answer.bind(service);
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const result = await answer(command);
    if (command.name === 'GET node/fan/mode' || command.name === 'GET node/anti-static') await setTimeout(300);
    return result;
  });
  const reading = loadNodeSettings(A);
  await setTimeout(100);
  const node = findNode();
  const other = node.fanMode === FanMode.silent ? FanMode.power : FanMode.silent;
  await fanSection.setting.set([node], () => other);
  await antiStaticSection.setting.set([node], (old) => old && { ...old, duration: 17 });
  await reading;
  expect(findNode().fanMode).toBe(other);
  expect(findNode().antiStatic?.duration).toBe(17);
});

test('settings that a device has not answered yet are shown as changed when the page is opened again', async () => {
  const { service } = await startLivePage();
  await loadNodeSettings(A);
  for (const endpoint of ['POST node/fan/mode', 'POST node/anti-static'] as const) {
    service.faults.add({ kind: 'delay', endpoint, delayMs: 200, times: 1 });
  }
  const node = findNode();
  const other = node.fanMode === FanMode.silent ? FanMode.power : FanMode.silent;
  const changes = [
    fanSection.setting.set([node], () => other),
    antiStaticSection.setting.set([node], (old) => old && { ...old, duration: 23 }),
  ];
  await Promise.all([loadNodeSettings(A), ...changes]);
  expect(findNode().fanMode).toBe(other);
  expect(findNode().antiStatic?.duration).toBe(23);
});

test('a setting can be changed though the device does not tell another one', async () => {
  const { service, device } = await startLiveConsole();
  await loadNodeSettings(A);
  service.faults.add({ kind: 'disconnect', endpoint: 'GET node/anti-static' });
  const mode = findNode().fanMode === FanMode.silent ? FanMode.power : FanMode.silent;
  expect(await fanSection.setting.set([findNode()], () => mode)).toBe(true);
  service.faults.clear();
  service.faults.add({ kind: 'disconnect', endpoint: 'GET node/fan/mode' });
  expect(await antiStaticSection.setting.set([findNode()], (old) => old && { ...old, duration: 29 })).toBe(true);
  expect(device(A).kept).toMatchObject({ fanMode: { mode }, antiStatic: { duration: 29 } });
});

test('settings that a device could not tell at first are asked for once more', async () => {
  const { service } = await startLivePage();
  for (const endpoint of ['GET node/fan/mode', 'GET node/anti-static'] as const) {
    service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  }
  onTestFinished(followNodeSettings(A));
  await expect
    .poll(() => findDeviceSection(A, DeviceStoreKey.nodeSettings))
    .toMatchObject({ fanMode: expect.anything(), antiStatic: expect.anything() });
});

test('a device takes its beat only from inputs that are there', async () => {
  const { service } = await startLiveConsole();
  const listSlots = () => new Set(getOnlineConnectorsOfType(A, InterfaceCategory.Input).map(({ slotId }) => slotId));
  const [slotId = expect.unreachable(), ...others] = listSlots();
  service.cause(A, 'card', { slotId, online: SubcardOnlineState.pullOut });
  await expect.poll(listSlots).toEqual(new Set(others));
  service.cause(A, 'card', { slotId, online: SubcardOnlineState.online });
  await expect.poll(listSlots).toContain(slotId);
});
