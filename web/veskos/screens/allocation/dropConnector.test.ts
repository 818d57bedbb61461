import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { rect } from '../../../../tests/support/rect';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { addEmptyScreen } from '../lifecycle/emptyScreens';
import { changeOutputs, deleteOutputs } from '../mosaic/changeOutputs';
import { outputQuestionAtom } from '../mosaic/outputQuestion';
import { useScreenStore } from '../stores/screenStore';
import { mapUsedInterfaces, readConnectors } from './connectors';
import { dropConnector } from './dropConnector';
import { planDrop } from './planDrop';

vi.mock('../../foundation/logging/logger');

const [A, B] = ['SIM30006A', 'SIM30006B'];
const [MAIN, LEFT, MULTIVIEWER] = [`${A}-1`, `${A}-2`, `${A}-4`];
const FREE_AUX = 212;

type Page = Awaited<ReturnType<typeof startLiveScreens>>;

const at = (guid: string, sn: string, interfaceId: number) => ({ guid, connector: { sn, interfaceId } });
const keysOf = (guid: string) => findScreen(guid)?.mosaic.outputs.map(bottomInterfaceKey);
const userOf = (key: string) => mapUsedInterfaces(useScreenStore.getState().allScreen).get(key)?.name;

async function answer(text: string, isAgreed: boolean): Promise<void> {
  await expect.poll(() => outputQuestionAtom.get()?.text).toContain(text);
  outputQuestionAtom.get()?.answer(isAgreed);
}

function splitConnector(): void {
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (records) =>
    records.map((record) => {
      const connectorInfo = { ...record.auxiliaryInfo.connectorInfo, workMode: ConnectorBackupRole.Split };
      return record.interfaceId === 103
        ? { ...record, auxiliaryInfo: { ...record.auxiliaryInfo, connectorInfo } }
        : record;
    }),
  );
}

test.each<[string, ReturnType<typeof at>, ((page: Page) => unknown)?]>([
  ['is not part of this screen', at(LEFT, B, 103)],
  ['already on this screen', at(MAIN, B, 101)],
  ['Main and AUX', at(MAIN, A, FREE_AUX)],
  ['cannot be changed here', at(MULTIVIEWER, A, 103)],
  ['Split mode', at(MAIN, A, 103), splitConnector],
  ['Card pulled out', at(MAIN, A, 109), ({ service }) => service.cause(A, 'card', { slotId: 7, online: 0 })],
  ['offline', at(MAIN, B, 103), ({ service }) => service.cause(B, 'condition', { online: 0 })],
  [
    'Updating',
    at(MAIN, B, 103),
    ({ service }) => service.cause(B, 'condition', { status: DeviceBusinessState.underUpgrade }),
  ],
  ['inconsistencies', at(MAIN, B, 103), ({ service }) => service.cause(B, 'description', { version: 'V9' })],
])('a drop is refused with "%s"', async (reason, drop, prepare) => {
  const page = await startLiveScreens();
  prepare?.(page);
  await expect.poll(() => planDrop(drop).refusal).toContain(reason);
  const before = keysOf(drop.guid);
  expect([await dropConnector(drop), keysOf(drop.guid)]).toEqual([false, before]);
});

test('a connector of the other device takes the place, the crop and the blending of the one it replaces', async () => {
  await startLiveScreens();
  const kept = {
    pos: rect(40, 50, 1080, 1920),
    crop: rect(10, 0, 900, 1920),
    rotate: { enable: 1, angle: 90 },
    feather: [{ type: 2, enable: 1, gamma: 22, width: 30 }],
    area: [{ index: 0, enable: 1, ...rect(1, 2, 3, 4), feather: [] }],
  };
  await changeOutputs(MAIN, (outputs) => outputs.map((output) => (output.sn === A ? { ...output, ...kept } : output)));
  // The old one feeds a screen on air, so a drop that was only meant beside it must do no harm.
  for (const isAgreed of [false, true]) {
    const outcome = dropConnector({ ...at(MAIN, B, 103), replaces: { sn: A, id: 101 } });
    await answer('the audience loses this part of Main', isAgreed);
    expect(await outcome).toBe(isAgreed);
  }
  expect(findScreen(MAIN)?.mosaic.outputs.find(({ interfaceId }) => interfaceId === 103)).toMatchObject(kept);
  expect([`${A}_101`, `${B}_101`, `${B}_103`].map(userOf)).toEqual([undefined, 'Main', 'Main']);
});

test('a new output can be turned if its device turns outputs', async () => {
  await startLiveScreens();
  expect(planDrop(at(MAIN, A, 103))).toMatchObject({ output: { rotate: { enable: 0, angle: 0 } } });
});

test('a connector in use moves only after a yes, and a refusal leaves it on its old screen', async () => {
  const { service } = await startLiveScreens();
  async function move(isAgreed: boolean) {
    const outcome = dropConnector(at(MAIN, A, 102));
    await answer('Left wing', isAgreed);
    return [await outcome, userOf(`${A}_102`), keysOf(LEFT)?.length];
  }
  expect(await move(false)).toEqual([false, 'Left wing', 1]);
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
  expect(await move(true)).toEqual([false, 'Left wing', 1]);
  expect(await move(true)).toEqual([true, 'Main', 0]);
});

test('a connector is taken from a screen on air only after the operator has heard what the audience loses', async () => {
  await startLiveScreens();
  const outcome = dropConnector(at(LEFT, A, 101));
  const connector = readConnectors(A).find(({ interfaceId }) => interfaceId === 101)?.alias ?? expect.unreachable();
  await expect.poll(() => outputQuestionAtom.get()?.text).toContain(`${connector} is used by the screen Main`);
  await answer('the audience loses this part of Main', false);
  expect([await outcome, userOf(`${A}_101`)]).toEqual([false, 'Main']);
});

test('a yes does not hold for a screen that took the connector while the question was open', async () => {
  const { other } = await startLiveScreens();
  const outcome = dropConnector(at(MAIN, A, 102));
  other('POST vexhub/screen/normal-create', { body: { name: 'Foyer', snList: [A] } });
  const mosaicList = (outputs: object[]) => [{ sn: A, mosaic: { outputs: outputs as never[] } }];
  const outputs = findScreen(LEFT)?.mosaic.outputs ?? [];
  other('PUT vexhub/screen/mosaic', {
    body: [
      { guid: LEFT, mosaicList: mosaicList([]) },
      { guid: `${A}-5`, mosaicList: mosaicList(outputs) },
    ],
  });
  await expect.poll(() => userOf(`${A}_102`)).toBe('Foyer');
  await answer('Left wing', true);
  await answer('Foyer', false);
  expect([await outcome, userOf(`${A}_102`)]).toEqual([false, 'Foyer']);
});

test('a screen keeps its layers without outputs, and loses them only by agreeing to another type', async () => {
  const { service } = await startLiveScreens();
  const countLayers = () =>
    service.state.devices[A]?.layerList.filter((one) => one.layerIdObj.screenGuid === LEFT).length;
  const layerCount = countLayers();
  expect(await deleteOutputs(LEFT, [`${A}_102`])).toBe(true);
  expect([keysOf(LEFT), userOf(`${A}_102`)]).toEqual([[], undefined]);
  expect(await dropConnector(at(LEFT, A, 103))).toBe(true);
  expect([Boolean(layerCount), countLayers()]).toEqual([true, layerCount]);

  const outcome = dropConnector(at(LEFT, A, FREE_AUX));
  await answer('Changing the screen type', true);
  expect([await outcome, keysOf(LEFT), findScreen(LEFT)?.type]).toEqual([true, [`${A}_${FREE_AUX}`], ScreenType.AUX]);
  expect(countLayers()).toBe(0);
});

test('a screen that has lost its last output takes a connector of another device and type', async () => {
  const { service, other } = await startLiveScreens();
  await changeOutputs(LEFT, () => []);
  expect(await dropConnector(at(LEFT, B, 103))).toBe(true);
  expect([keysOf(LEFT), findScreen(LEFT)?.snList]).toEqual([[`${B}_103`], [A, B]]);
  expect(planDrop(at(MAIN, B, 104)).refusal).toBeUndefined();

  other('POST vexhub/screen/normal-create', { body: { name: 'Foyer', snList: [A] } });
  const FOYER = await vi.waitUntil(
    () => useScreenStore.getState().allScreen.find(({ name }) => name === 'Foyer')?.guid,
    15_000,
  );
  for (const id of [103, FREE_AUX]) {
    expect(await dropConnector(at(FOYER, A, id))).toBe(true);
    await deleteOutputs(FOYER, [`${A}_${id}`]);
  }
  expect(service.state.devices[A]?.screenList.find(({ guid }) => guid === FOYER)?.type).toBe(ScreenType.AUX);
});

test('a device that the screen does not get in spite of a yes is not asked for again', async () => {
  const { answer: reply, readSent, toasts } = await startLiveScreens();
  await changeOutputs(LEFT, () => []);
  reply.mockImplementationOnce(() => ({ code: 0, msg: '' }) as never);
  expect(await dropConnector(at(LEFT, B, 103))).toBe(false);
  expect([readSent('POST vexhub/screen/normal-update').length, toasts.length]).toEqual([1, 1]);
});

test('the first outputs of an empty screen, of any device, make one true screen of it', async () => {
  await startLiveScreens();
  addEmptyScreen();
  const { selectedId: empty, allScreen } = useScreenStore.getState();
  const outcomes = await Promise.all([FREE_AUX, FREE_AUX + 1].map((id) => dropConnector(at(empty, B, id))));
  const now = useScreenStore.getState();
  expect([outcomes, now.allScreen.length, findScreen(empty)]).toEqual([[true, true], allScreen.length, undefined]);
  expect(now.currentScreen).toMatchObject({ snList: [B], type: ScreenType.AUX, mosaic: { window: { width: 3840 } } });
});

test('forty outputs that are added without waiting all arrive', { timeout: 60_000 }, async () => {
  const { other } = await startLiveScreens();
  const free = [A, B].flatMap(readConnectors).filter(({ interfaceId: id }) => id > 102 && id <= 121);
  await Promise.all(free.map((connector) => dropConnector({ guid: MAIN, connector })));
  const stored = [A, B].flatMap((sn) => other('GET screen/detail', { sn }).list[0]?.mosaic.outputs ?? []);
  expect(new Set(stored.map(({ pos }) => pos.x)).size).toBe(40);
});
