import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { untilLoaded } from '../../../../tests/support/livePage';
import { findSdiFault } from '../../device/connectors/sdiMatrix';
import { openProject } from '../../device/project/projectActions';
import { SdiMatrixSourceType as Type } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SdiMatrixSource, SdiMatrixSourceGroup } from '../../foundation/types/sdiMatrix';
import { nameSdiMatrixSource, sortSdiMatrixSources, withInputGroup } from './sdiMatrixSources';
import { changeSdiSource, findShownSource, loadSdiMatrix, sdiMatrixAtom } from './sdiMatrixStore';

const ROOM = 'SIM30006M';

/** Makes an interface in the slot of its tens. Inputs have ids below 100. */
const connector = (interfaceId: number, workMode = 0) =>
  ({
    interfaceId,
    general: { name: `Name ${interfaceId}` },
    interfaceIdObj: { slotId: Math.floor(interfaceId / 10), connectorId: interfaceId % 10 },
    auxiliaryInfo: { alias: '', connectorInfo: { interfaceType: interfaceId < 100 ? 2 : 4, workMode } },
  }) as InterfaceRecord;
const source = (sourceType: Type, sourceId: number): SdiMatrixSource => ({ sourceType, sourceId, sourceName: '' });
const group = (sourceType: Type, ...ids: number[]): SdiMatrixSourceGroup => ({
  ...source(sourceType, 0),
  sourceInfo: ids.map((id) => source(sourceType, id)),
});
const listIds = (groups: readonly SdiMatrixSourceGroup[]) =>
  groups.map(({ sourceType, sourceInfo }) => [Type[sourceType], ...sourceInfo.map(({ sourceId }) => sourceId)]);

test('the inputs of the device come first, and the sources by their place', () => {
  const interfaces = [connector(21), connector(12), connector(31, 3), connector(111), connector(101)];
  const offered = [
    group(Type.Nothing),
    group(Type.Input, 12, 77),
    group(Type.Output, 111, 101, 999),
    group(Type.Pgm, 5, 2),
  ];
  const groups = withInputGroup(offered, interfaces, 'Inputs');
  expect(groups[0]).toMatchObject({ sourceId: -1, sourceName: 'Inputs', sourceInfo: [{ sourceName: 'Name 21' }, {}] });
  // The screens stay, whatever their ids are, because they are no interfaces.
  expect(listIds(sortSdiMatrixSources(groups, interfaces))).toEqual([
    ['Input', 12, 21],
    ['Nothing'],
    ['Output', 101, 111],
    ['Pgm', 5, 2],
  ]);
  expect(withInputGroup(offered, [], 'Inputs')).toBe(offered);
  expect(nameSdiMatrixSource({ ...source(Type.AuxOutput, 1), sourceName: 'AUX 1' })).toContain('AUX 1');
});

test.for([
  [0, 1920, 1080, 60, 'offline'],
  [1, 1920, 1080, 59.94, undefined],
  [1, 3840, 2160, 23.976, undefined],
  [1, 1920, 1080, 75, 'notStandard'],
  [1, 2560, 1440, 60, 'notStandard'],
] as const)(
  'an input in state %d with %d × %d at %d Hz is %s for an SDI monitor',
  ([state, width, height, frame, fault]) => {
    expect(findSdiFault({ state, actualThumbTiming: { width, height, frame } } as InterfaceRecord)).toBe(fault);
  },
);

test('an output of the matrix shows what was chosen, and again what it had when that is refused', async () => {
  const { service, toasts } = await startLiveConsole();
  await openProject('PRJ3');
  await untilLoaded();
  expect(await loadSdiMatrix(ROOM)).toBeUndefined();
  const read = () => findShownSource(sdiMatrixAtom.get() ?? expect.unreachable(), 222);
  expect(findShownSource({ list: [] }, 222)).toMatchObject({ sourceType: Type.Nothing });
  const choose = (sourceId: number, sourceType = Type.Input) =>
    changeSdiSource([{ sn: ROOM, id: 222 }], () => ({ sourceType, sourceId }));
  expect(await choose(41)).toBeUndefined();
  expect(service.state.devices[ROOM]?.sdiMatrix).toEqual({ 222: { sourceType: Type.Input, sourceId: 41 } });
  expect(await choose(4711)).toBeTruthy();
  expect([read().sourceId, toasts.length]).toEqual([41, 1]);
  service.faults.add({ kind: 'cutOff', endpoint: 'POST interface/output-display', times: 1 });
  // The device has switched, and only its answer got lost.
  expect([await choose(42), read().sourceId]).toEqual([undefined, 42]);

  // The panel is closed and opened again while the device still switches.
  service.faults.add({ kind: 'delay', endpoint: 'POST interface/output-display', delayMs: 200, times: 1 });
  const switching = choose(0, Type.Nothing);
  await Promise.all([loadSdiMatrix(ROOM), switching]);
  expect([await switching, read().sourceType]).toEqual([undefined, Type.Nothing]);

  service.faults.add({ kind: 'delay', endpoint: 'GET interface/output-display', delayMs: 100, times: 1 });
  const late = loadSdiMatrix('SIM30006N');
  await loadSdiMatrix(ROOM);
  await late;
  expect(sdiMatrixAtom.get()?.sn, 'the device that was opened last').toBe(ROOM);

  // Of two quick choices the device keeps the last one, although it is slow to take the first.
  service.faults.add({ kind: 'delay', endpoint: 'POST interface/output-display', delayMs: 200, times: 1 });
  await Promise.all([choose(41), choose(0, Type.Nothing)]);
  expect(service.state.devices[ROOM]?.sdiMatrix?.[222]).toMatchObject({ sourceType: Type.Nothing });
});
