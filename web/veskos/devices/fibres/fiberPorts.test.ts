import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { getFiberPortConfigs } from './fiberPorts';
import { fiberModeSection, switchingFibersAtom } from './fiberSettings';

const BOX = 'SIM25116A';
const MAIN = { slotId: 100, modelId: 25116 };

const port = (position: number, modes: readonly number[] = [1, 2]) => `<Connector Type="33" Position="${position}">
  <LoopSwitch Support="1"/><WorkMode Support="1">${modes.map((mode) => `<Enum Value="${mode}"/>`).join('')}</WorkMode>
</Connector>`;
const mode = (value: number, ports: string) =>
  `<DeviceMode Value="${value}"><Capacitys><Capacity Name="SL">${ports}</Capacity></Capacitys></DeviceMode>`;
const describe = (modes: string) =>
  describedBy({
    'subcard/mixcard/25116.xml': `<Subcards><Subcard ModelId="25116"><Connectors>${modes}</Connectors></Subcard></Subcards>`,
  });

const fibre = (fiberPortId: number, slotId: number, connectorId: number, state = 2) => ({
  fiberPortId,
  fiberPortIdObj: { slotId, connectorId },
  state,
  loopSwitch: 0,
  workMode: 1,
});
const device = (fibers: readonly ReturnType<typeof fibre>[], workMode = 4) =>
  ({ fibers, subcards: [MAIN, { ...MAIN, slotId: 1 }], mode: { workMode } }) as never;

test.for([
  ['a lone mode', mode(5, port(6)), [[1, true]]],
  ['the mode of the device', mode(5, port(7)) + mode(4, port(6)), [[1, true]]],
  ['the first mode when none is that of the device', mode(5, port(6)) + mode(7, ''), [[1, true]]],
  [
    'a port without a record',
    mode(4, port(6) + port(8)),
    [
      [1, true],
      [undefined, true],
    ],
  ],
  ['a port that cannot be a backup', mode(4, port(6, [0, 1])), [[1, false]]],
] as const)('the fibre ports of a card come from %s', ([, modes, expected]) => {
  const { fiberConfs, disabledSetting } = getFiberPortConfigs(device([fibre(1, 100, 6)]), describe(modes));
  expect(fiberConfs.map(({ fiberId, supportWorkMode }) => [fiberId, supportWorkMode])).toEqual(expected);
  expect(disabledSetting).toBe(false);
});

test('a slot has its own ports, and nothing is known without a description', () => {
  const both = device([fibre(1, 100, 6), fibre(2, 1, 6, 3)]);
  const read = (slotId?: number) => getFiberPortConfigs(both, describe(mode(4, port(6))), slotId);
  expect(
    [read(), read(100), read(1)].map(({ fiberConfs, fiberMixed }) => [fiberConfs[0]?.fiberId, fiberMixed]),
  ).toEqual([
    [1, false],
    [1, false],
    [2, true],
  ]);
  expect(read(7).disabledSetting).toBe(true);
  expect(getFiberPortConfigs(both, undefined).disabledSetting).toBe(true);
});

test('a port takes its mode, which is put back when it is refused, and the ports are mixed only as long as they say so', async () => {
  const { service, device: state, toasts } = await startLiveConsole();
  const things = [
    { sn: BOX, fiberPortId: 2, loopSwitch: 0, workMode: 0, supportLoop: true, supportWorkMode: true, workModes: [] },
  ];
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/sender-fiber/mode', code: 77, message: 'no', times: 1 });
  const refused = fiberModeSection.setting.set(things, () => 2);
  expect([readModes(), switchingFibersAtom.get()]).toEqual([[0, 2, 0, 0], [BOX]]);
  expect(await refused).toBe(false);
  expect([readModes(), switchingFibersAtom.get(), toasts.length]).toEqual([[0, 0, 0, 0], [], 1]);
  expect(await fiberModeSection.setting.set(things, () => 2)).toBe(true);
  expect(state(BOX).baseInfo.fibers?.[1]?.workMode).toBe(2);
  // Only the answers get lost, so the port has the new mode.
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT node/sender-fiber/mode', times: 2 });
  expect(await fiberModeSection.setting.set(things, () => 0)).toBe(false);
  await expect.poll(readModes).toEqual([0, 0, 0, 0]);

  for (const isMixed of [true, false]) {
    service.cause(BOX, 'mixedFibres', { isMixed });
    await expect.poll(() => getFiberPortConfigs(readDeviceBaseInfo(BOX), readDeviceXml(BOX)).fiberMixed).toBe(isMixed);
  }
});

const readModes = () => readDeviceBaseInfo(BOX)?.fibers?.map(({ workMode }) => workMode);
