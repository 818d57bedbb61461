import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeUpgradePackage } from '../../../simulator/model/nodes/upgradePackage';
import type { ServiceState } from '../../../simulator/model/state';
import { makeFolder, simulate } from '../../../tests/support/isolatedRun';
import { startLiveConsole } from '../../../tests/support/liveConsole';
import { untilLoaded } from '../../../tests/support/livePage';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { useDeviceMaintainStore } from '../api/stores/deviceMaintain';
import { useLedScreenStore } from '../api/stores/ledScreenStore';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { importProject } from '../device/project/importProject';
import { describeProjectRefusal, exportProject } from '../device/project/projectFiles';
import { upgradeDevices } from '../devices/maintain/equipment/deviceTasks';
import { DeviceBusinessState } from '../foundation/enums/device';
import { ProjectFileContent } from '../foundation/enums/projectFiles';
import { DeviceOperateResult } from '../foundation/enums/tasks';
import { useScreenStore } from '../screens/stores/screenStore';
import { moveWallCabinets, sendTopology, unsentCanvasesAtom } from '../workspace/wall/edit/wallEdits';

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];

const describePage = () => ({
  screens: useScreenStore
    .getState()
    .allScreen.map(({ name }) => name)
    .sort(),
  devices: useDeviceListStore
    .getState()
    .deviceList.map(({ sn, status, version }) => [sn, status, version])
    .sort(),
  wall: useLedScreenStore
    .getState()
    .ledScreenList.filter(({ sn }) => sn === BOX)
    .flatMap(({ canvasInfoList }) => canvasInfoList.flatMap(({ topologyList }) => topologyList.map(placeOf))),
});

const placeOf = ({
  cabinetID,
  cabinetPosition: { x, y },
}: {
  cabinetID: number;
  cabinetPosition: { x: number; y: number };
}) => [cabinetID, x, y];

function describeHeld({ devices }: ServiceState): ReturnType<typeof describePage> {
  const listed = useDeviceListStore.getState().deviceList.flatMap(({ sn }) => devices[sn] ?? []);
  return {
    screens: [
      ...new Map(
        listed.flatMap(({ screenList }) => screenList.map(({ guid, name }) => [guid, name] as const)),
      ).values(),
    ].sort(),
    devices: listed.map(({ baseInfo: { sn, status, version } }) => [sn, status, version]).sort(),
    wall: devices[BOX]?.canvasList.flatMap(({ topologyList }) => topologyList.map(placeOf)) ?? [],
  };
}

/** Starts the console on a service that can die, and come back with what the devices hold. */
async function startMortal() {
  const dataFolder = makeFolder();
  const live = await startLiveConsole({ dataFolder });
  const untilConnection = (state: string) => expect.poll(() => serviceConnectionAtom.get().state).toBe(state);
  return {
    ...live,
    kill: () => live.simulator.stop().then(() => untilConnection('lost')),
    async revive(): Promise<void> {
      const { service } = await simulate(live.run, { dataFolder });
      await untilConnection('connected');
      await untilLoaded();
      await expect.poll(describePage).toEqual(describeHeld(service.state));
    },
  };
}

test('the service is killed in the middle of an import', async () => {
  const { device, other, kill, revive } = await startMortal();
  const filePath = join(makeFolder(), 'show.vprj');
  expect(await exportProject(filePath)).toBeUndefined();
  await expect.poll(() => device(A).baseInfo.status).toBe(DeviceBusinessState.businessFree);
  other('POST vexhub/screen/normal-delete', { body: { guidList: device(A).screenList.map(({ guid }) => guid) } });

  const fileType = [ProjectFileContent.resourceFile, ProjectFileContent.deviceParam];
  const devices = [A, B].map((sn) => ({ fileSn: sn, sn, fileType }));
  let percent = 0;
  const ended = importProject({ filePath, devices }, (states) => {
    percent = states[B]?.percent ?? 0;
  });
  await expect.poll(() => percent).toBeGreaterThan(0);
  await kill();
  expect(describeProjectRefusal((await ended) ?? expect.unreachable())).toContain('did not');
  await revive();
});

test('the service is killed in the middle of an upgrade', async () => {
  const { kill, revive } = await startMortal();
  const path = join(makeFolder(), 'switcher.img');
  writeFileSync(path, writeUpgradePackage({ version: 'V2.0.0', modelId: 30006 }));
  const row = useDeviceListStore.getState().deviceList.find(({ sn }) => sn === A) ?? expect.unreachable();
  expect(
    await upgradeDevices([{ ...row, key: A, deviceTypeName: '', subcards: [] }], {
      path,
      version: 'V2.0.0',
      modelId: 30006,
    }),
  ).toBeUndefined();
  const readProgress = () => useDeviceMaintainStore.getState().upgradeProgress[A];
  await expect.poll(() => readProgress()?.rate).toBeGreaterThan(0);
  await kill();
  await revive();
  await expect.poll(readProgress).toMatchObject({ result: DeviceOperateResult.ERROR });
});

test('the service is killed in the middle of a topology send', async () => {
  const { service, toasts, readSent, device, kill, revive } = await startMortal();
  await expect.poll(() => describePage().wall).not.toEqual([]);
  const ids = new Map([[BOX, [device(BOX).canvasList[0]?.topologyList[0]?.cabinetID ?? 0]]]);
  expect(await moveWallCabinets(`${BOX}-1`, ids, { x: 7, y: 0 })).toBe(true);

  service.faults.add({ kind: 'drop', endpoint: 'POST screen/topology/send' });
  const sending = sendTopology(BOX);
  await expect.poll(() => readSent('POST screen/topology/send')).toHaveLength(1);
  await kill();
  expect(await sending).toBe(false);
  expect(toasts.at(-1)).toMatch(/^Side wall: .*try again/);
  await revive();
  expect([...unsentCanvasesAtom.get().values()]).toMatchObject([{ deviceSn: BOX }]);
  expect(await sendTopology(BOX)).toBe(true);
  expect(unsentCanvasesAtom.get().size).toBe(0);
});
