import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { A } from '../../../../tests/support/showBench';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { askOperator } from '../../api/changes/askOperator';
import { FACTORY_HDMI, findDriverFamily, toDriverDetail } from '../../device/connectors/outputDriver';
import { deviceManager } from '../../device/core/DeviceManager';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { ColorSpace } from '../../foundation/enums/colour';
import { InterfaceType, LinkState } from '../../foundation/enums/interface';
import { DpSwingMode, HdmiDriverMode, HdmiOutputMode, PortLinkState, PortWorkMode } from '../../foundation/enums/ports';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { TestPatternType as Type } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { stopLocating } from '../maintain/boxMaintainPresenter';
import { readPortState, toggleLocating } from './netPorts';
import { outputColourSections } from './outputColours';
import {
  dpDriverSection,
  hdmiDriverSection,
  hdmiModeSection,
  loadDriverDetail,
  withDriverDetail,
} from './outputDrivers';
import { outputTestPatternSection, pickPattern } from './outputTestPattern';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const BOX = 'SIM25116A';
const [HDMI, SDI, DP] = [103, 105, 213];
/** An HDMI output of the main screen. */
const ON_AIR = 101;

const read = (interfaceId: number): DeviceInterface =>
  withDriverDetail(
    { ...(findInterface(A, interfaceId) ?? expect.unreachable()), sn: A },
    deviceManager.getCachedInterfaceDriverDetail(A, interfaceId),
  );

function change<Value>(section: Section<DeviceInterface, Value>, path: string, shown: unknown, interfaceId: number) {
  const state = readFields(section, [read(interfaceId)]).find(({ field }) => field.path === path);
  const toChange = changeField(state?.field ?? expect.unreachable(), shown) ?? expect.unreachable();
  return section.setting.set([read(interfaceId)], toChange);
}

test('an output keeps all its gears while one changes, and the page learns what no device reports', async () => {
  const { send, device, service, readSent, toasts } = await startLiveConsole();
  const held = (id: number) => device(A).interfaceList.find(({ interfaceId }) => interfaceId === id);
  expect([HDMI, SDI, DP].map((id) => findDriverFamily(read(id)))).toEqual(['hdmi', undefined, 'dp']);

  const gears = { mode: HdmiDriverMode.ENHANCED, deEmphasisLevel: 1, swingLevel: 0, resistanceLevel: 2 };
  send(A, 'PUT interface/hdmi/output/driver', { interfaceId: HDMI, ...gears });
  await loadDriverDetail(read(HDMI));
  expect(read(HDMI).hdmiOutputDriver).toMatchObject(gears);
  expect(await change(hdmiDriverSection, 'swingLevel', 3, HDMI)).toBe(true);
  expect(readSent('PUT interface/hdmi/output/driver').at(-1)).toEqual({ interfaceId: HDMI, ...gears, swingLevel: 3 });

  expect(await change(hdmiModeSection, 'outputMode', HdmiOutputMode.FORCE_DVI, HDMI)).toBe(true);
  expect(held(HDMI)?.hdmiOutputDriver).toEqual({ ...gears, swingLevel: 3, outputMode: 3 });
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT interface/hdmi/output/mode', times: 1 });
  expect(await change(hdmiModeSection, 'outputMode', HdmiOutputMode.HDMI, HDMI)).toBe(false);
  expect(read(HDMI).hdmiOutputDriver?.outputMode).toBe(HdmiOutputMode.FORCE_DVI);
  expect(toasts).toHaveLength(1);

  const listFields = () => readFields(dpDriverSection, [read(DP)]).map(({ unique }) => unique);
  expect(listFields()).toEqual(['mode']);
  await change(dpDriverSection, 'mode', DpSwingMode.MANUAL, DP);
  // A reading that was under way may show the old mode until the next one, which follows each change.
  await expect.poll(listFields).toEqual(['mode', 'preEmphasisLevel']);
  await change(dpDriverSection, 'preEmphasisLevel', '5', DP);
  expect(held(DP)?.dpOutputDriver).toEqual({ mode: 1, preEmphasisLevel: '5' });
});

test('what another console sets while the drivers of outputs are read stays', async () => {
  const { service } = await startLiveConsole();
  await loadDriverDetail(read(DP));
  const answer = service.answer.bind(service);
  service.answer = async (command) => {
    const reply = await answer(command);
    emitReport(A, DeviceReportTag.interfaceDpDriverTag, { interfaceId: DP, mode: 1, preEmphasisLevel: 5 });
    return reply;
  };
  await Promise.all([DP, HDMI].map((id) => loadDriverDetail(read(id))));
  expect(read(DP).dpOutputDriver).toEqual({ mode: DpSwingMode.MANUAL, preEmphasisLevel: '5' });
  expect(read(HDMI).hdmiOutputDriver?.outputMode).toBe(HdmiOutputMode.AUTO);
});

test('an output of which its device tells nothing keeps the page from none of the others', async () => {
  const { service } = await startLiveConsole();
  await Promise.all([DP, HDMI].map((id) => loadDriverDetail(read(id))));
  const dpOutputDriver = { mode: DpSwingMode.MANUAL, preEmphasisLevel: '5' };
  service.happen(({ getDevice }) => {
    const output = getDevice(A).interfaceList.find(({ interfaceId }) => interfaceId === DP);
    Object.assign(output ?? expect.unreachable(), { dpOutputDriver });
  });
  // The drivers are read in the order of their outputs.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'GET interface/list-detail', times: 1 });
  await deviceManager.reloadSections(A, [DeviceStoreKey.interfaceDriverDetails]);
  expect(read(DP).dpOutputDriver).toEqual(dpOutputDriver);
  expect(read(HDMI).hdmiOutputDriver).toEqual(FACTORY_HDMI);
});

test('an output that the audience sees drives its cable in another way only after a question', async () => {
  const { readSent } = await startLiveConsole();
  const choose = (mode: HdmiOutputMode) => change(hdmiModeSection, 'outputMode', mode, ON_AIR);
  vi.mocked(askOperator).mockResolvedValueOnce(false);
  expect(await choose(HdmiOutputMode.DVI)).toBe(false);
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names: ['Main'] }));
  expect(readSent('PUT interface/hdmi/output/mode')).toEqual([]);
  expect(await choose(HdmiOutputMode.DVI)).toBe(true);
  // Nothing changes, so there is nothing to ask.
  expect(await choose(HdmiOutputMode.DVI)).toBe(true);
  expect(askOperator).toHaveBeenCalledTimes(2);
});

test('an output whose device tells nothing of its driver has that of the factory, if it has one', async () => {
  await startLiveConsole();
  expect([HDMI, SDI, DP].map((id) => toDriverDetail(read(id), {}))).toEqual([
    { hdmiOutputDriver: expect.objectContaining({ outputMode: HdmiOutputMode.AUTO }) },
    {},
    { dpOutputDriver: { mode: DpSwingMode.AUTO, preEmphasisLevel: '0' } },
  ]);
});

test('a 4K output that sends 4:2:2 can go back to RGB', async () => {
  const { send } = await startLiveConsole();
  const timing = { ...read(HDMI).presetThumbTiming, width: 3840, height: 2160 };
  send(A, 'PUT interface/preset-thumb-timing', [{ interfaceId: HDMI, presetThumbTiming: timing }]);
  await expect.poll(() => read(HDMI).presetThumbTiming.width).toBe(3840);
  const [space = expect.unreachable()] = outputColourSections;
  for (const preset of [ColorSpace.YCbCr422, ColorSpace.RGB444]) {
    expect(await change(space, 'preset', preset, HDMI)).toBe(true);
  }
});

test("an output of a screen shows the screen's colours, and a stream only those that its connector has", async () => {
  await startLiveReports();
  const [output] = readDeviceScreenList(A)[0]?.mosaic.outputs ?? [];
  const countColours = () =>
    outputColourSections.flatMap((section) => readFields(section, [read(output?.interfaceId ?? 0)])).length;
  expect(countColours()).toBe(4);

  const toStream = <Connector extends Pick<DeviceInterface, 'auxiliaryInfo'>>(one: Connector) => {
    const type = InterfaceType.ETH;
    const { auxiliaryInfo: info } = one;
    return { ...one, type, auxiliaryInfo: { ...info, connectorInfo: { ...info.connectorInfo, type } } };
  };
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (all) => all.map(toStream));
  deviceManager.changeDeviceSection(A, DeviceStoreKey.subcardList, (cards) =>
    cards.map((card) => ({ ...card, connectors: card.connectors?.map(toStream) })),
  );
  expect(countColours()).toBe(0);
});

test('a pattern can be picked while it is shown, and has the sliders of its type', async () => {
  const { device, untilReported } = await startLiveReports();
  const list = () => readFields(outputTestPatternSection, [read(SDI)]);
  expect(list()).toMatchObject([{ unique: 'type', obstacle: 'test-pattern-is-off' }]);
  await outputTestPatternSection.setting.set([read(SDI)], (pattern) => ({ ...pattern, enable: 1 }));
  await change(outputTestPatternSection, 'type', Type.grid, SDI);
  expect(list().map(({ unique }) => unique)).toEqual(['type', 'bright', 'grid', 'gridLineWidth']);
  await untilReported(A);
  const dimmed = change(outputTestPatternSection, 'bright', 50, SDI);
  const { sn: _, ...older } = read(SDI);
  const moving = change(outputTestPatternSection, 'type', Type.movingVerticalLine, SDI);
  // The answer to the first change comes after the second was drawn.
  emitReport(A, DeviceReportTag.interfaceTag, [older], SOURCE_ID);
  expect(list().map(({ unique }) => unique)).toEqual(['type', 'bright', 'speed']);
  expect(await Promise.all([dimmed, moving])).toEqual([true, true]);
  expect(device(A).interfaceList.find(({ interfaceId }) => interfaceId === SDI)?.testPattern).toMatchObject({
    enable: 1,
    type: Type.movingVerticalLine,
    bright: 2,
  });
});

test.each([
  ['a grid stays as it is', Type.grid, 200, Type.grid, 200],
  ['another type starts with the usual spacing', Type.grid, 20, Type.white, 64],
  ['patterns of the whole screen share theirs', Type.circles, 90, Type.gridWithName, 90],
  ['unless it is large', Type.circles, 101, Type.gridWithName, 64],
])('%s', (_what, old, grid, next, outcome) => {
  const pattern = { enable: 1, type: old, grid, bright: 2, gridLineWidth: 90, speed: 3 } as const;
  expect(pickPattern(pattern, next)).toEqual({ ...pattern, type: next, grid: outcome, gridLineWidth: 64 });
});

test('a port behind a fibre port copies or backs up as that does', () => {
  const port = { fiberPortId: 0, linkState: LinkState.normalLink, backupState: 0 } as const;
  const fibers = [{ fiberPortId: 2, workMode: PortWorkMode.Copy }];
  expect(readPortState(port, fibers)).toBe(PortLinkState.link);
  expect(readPortState({ ...port, backupState: 1 }, fibers)).toBe(PortLinkState.linkBackup);
  expect(readPortState({ ...port, fiberPortId: 2, linkState: LinkState.noLink }, fibers)).toBe(
    PortLinkState.noLinkCopy,
  );
});

test('only the last of the ports that are clicked in a hurry blinks, and none after the page is left', async () => {
  const { service, device } = await startLiveConsole();
  const listBlinking = () => device(BOX).deviceMapping.locatedPortIDs;
  await Promise.all([1, 2, 3].map((port) => toggleLocating(BOX, port)));
  expect(listBlinking()).toEqual([3]);
  const hurried = toggleLocating(BOX, 4);
  stopLocating();
  await hurried;
  await expect.poll(listBlinking).toEqual([]);

  service.faults.add({ kind: 'delay', delayMs: 200, endpoint: 'POST cabinet/locate', times: 1 });
  const late = toggleLocating(BOX, 5);
  stopLocating();
  await late;
  await expect.poll(listBlinking).toEqual([]);
  service.faults.add({ kind: 'delay', endpoint: 'POST cabinet/locate', delayMs: 100, times: 1 });
  await Promise.all([toggleLocating(BOX, 5), toggleLocating(BOX, 5)]);
  expect(listBlinking(), 'a port that was stopped before it had begun').toEqual([]);
});
