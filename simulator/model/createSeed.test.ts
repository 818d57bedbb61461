/*
 * Runs the model with more devices or inputs than usual and checks what the seed makes of them.
 * Each test starts a model of its own, then reads its state directly or sends it requests as the
 * console would. The cases cover extra devices, what a factory reset leaves of them, a switcher
 * with many inputs, and counts that are refused.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../tests/support/modelBench';
import { RestoreRetainMode } from '../../web/veskos/foundation/enums/tasks';
import { ERASE_MS } from './nodes/factoryReset';
import { SEEDED_DEVICE_COUNT } from './nodes/seed';
import type { DeviceState } from './state';

test('extra devices join the first project, each with an identity, screens, layers and presets of its own', () => {
  const { service, send } = startModel({ extraDevices: 100 });
  const devices = Object.values(service.state.devices);
  // The usual devices come first in the state, so all from that index on are the extra ones.
  const extras = devices.slice(SEEDED_DEVICE_COUNT);
  expect(extras).toHaveLength(100);

  const listMarks = ({ baseInfo: { sn, deviceName, ip, mac } }: DeviceState) => [sn, deviceName, ip, mac];
  const marks = [
    ...devices.flatMap(listMarks),
    ...extras.flatMap(({ screenList }) => screenList.flatMap(({ guid, name }) => [guid, name])),
    ...extras.flatMap(({ presetList }) => presetList.map(({ guid }) => guid)),
  ];
  // A set drops duplicates, so one repeated mark among all kinds makes its size smaller than the
  // list.
  expect(new Set(marks).size).toBe(marks.length);
  for (const { baseInfo, layerList, presetList } of extras) {
    expect(baseInfo.mac).toMatch(/^([0-9a-f]{2}:){5}[0-9a-f]{2}$/);
    expect(layerList.filter(({ enable }) => enable).length).toBeGreaterThan(0);
    expect(presetList.length).toBeGreaterThan(0);
  }
  // The 100 extra devices join the four that the first project has anyway.
  expect(send('GET vexhub/project').data.list[0]?.snList).toHaveLength(104);
});

test('a factory reset keeps the extra devices', () => {
  const { service, send, advance } = startModel({ extraDevices: 2 });
  const before = Object.keys(service.state.devices);
  const body = { nodeId: 1, mode: RestoreRetainMode.SAVE_DATA };
  expect(send('POST node/factory-reset', { sn: 'SIM30006X002', body }).code).toBe(0);
  advance(ERASE_MS);
  expect(service.state.devices.SIM30006X002?.baseInfo.online).toBe(0);
  // The device is offline after the erasing, but its entry must stay, and in the same order.
  expect(Object.keys(service.state.devices)).toEqual(before);
});

test('a switcher gets as many inputs as are wanted, each in one group of five', () => {
  const { send } = startModel({ sources: 1000 });
  const { sourceGroupList } = send('GET interface/group', { sn: 'SIM30006A' }).data;
  const ids = sourceGroupList.flatMap(({ sourceList }) => sourceList.map(({ sourceId }) => sourceId));
  // 1000 inputs in groups of five make 200 groups, and the set shows that no id is missing.
  expect([sourceGroupList.length, new Set(ids).size]).toEqual([200, 1000]);
  const { width } = send('GET node/echo-status', { sn: 'SIM30006A', query: { nodeId: 0 } }).data.list[0] ?? {};
  expect(width).toBeLessThan(2000);
});

// The usual devices count towards the limit of 239, so 233 extra ones are already too many.
test.each([-1, 1.5, Number.NaN, 233])('%d extra devices are refused', (extraDevices) => {
  expect(() => startModel({ extraDevices })).toThrow(`there can be ${SEEDED_DEVICE_COUNT} to 239 devices`);
});
