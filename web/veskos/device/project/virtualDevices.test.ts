import { afterEach, expect, test, vi } from 'vitest';
import { join, leave, type VirtualIdentity } from '../../../../simulator/model/nodes/virtualDevices';
import { startLivePage } from '../../../../tests/support/livePage';
import { B } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { SubcardType } from '../../foundation/enums/cards';
import { BoardModelId, ModelId } from '../../foundation/enums/device';
import { DBManager } from '../../foundation/storage/dbManager';
import { findDevices } from './findDevices';
import { changeVirtualDevices, virtualDevicesAtom } from './virtualDeviceList';
import {
  addVirtualDevice,
  closeVirtualDevice,
  deleteVirtualDevice,
  startingDevicesAtom,
  startVirtualDevice,
} from './virtualDevices';
import { changeVirtualCards } from './virtualModels';

afterEach(async () => {
  await changeVirtualDevices(() => []);
  vi.unstubAllGlobals();
});

/** Opens the page with a shell whose servers join the simulated service, unless `play` does something else. */
async function openPage(play?: (params: VirtualIdentity) => unknown) {
  const { service, toasts } = await startLivePage();
  const bridge = {
    executeServerProgram: vi.fn(async ({ params }: { params: VirtualIdentity }) => {
      if (play) return play(params);
      service.happen((step) => join(step, params));
      return { code: 0 };
    }),
    sendVirtualDevices: vi.fn(async (_: object[]) => {}),
    deleteFolderRecursive: vi.fn(async (_: string) => ({ code: 0 })),
  };
  vi.stubGlobal('window', { desktopBridge: bridge });
  return { service, toasts, bridge };
}

const rows = () =>
  useDeviceListStore
    .getState()
    .deviceList.flatMap(({ sn, deviceName, online }) => (sn.startsWith('VD') ? [[deviceName, online]] : []));
const getSn = () => virtualDevicesAtom.get()[0]?.sn ?? '';
const listOnline = (bridge: { sendVirtualDevices: ReturnType<typeof vi.fn> }) =>
  (bridge.sendVirtualDevices.mock.lastCall?.[0] as { sn: string }[] | undefined)?.map(({ sn }) => sn);

test('a virtual device starts in the open project, stays listed when it is off, and is deleted with its files', async () => {
  const { service, bridge } = await openPage();
  expect(await addVirtualDevice(ModelId.Fyrn3, 'Rehearsal')).toBeUndefined();
  await expect.poll(rows).toEqual([['Rehearsal', 1]]);
  const sn = getSn();
  expect(listOnline(bridge)).toEqual([sn]);
  expect(await DBManager.getInstance().getItem('virtualDevice')).toMatchObject([{ sn, ip: '127.1.0.1' }]);
  expect([await startVirtualDevice(sn), bridge.executeServerProgram.mock.calls.length]).toEqual([true, 1]);

  expect(await closeVirtualDevice(sn)).toBeUndefined();
  await findDevices();
  expect([rows(), service.state.devices[sn], listOnline(bridge)]).toEqual([[['Rehearsal', 0]], undefined, []]);

  expect(await deleteVirtualDevice(sn)).toBeUndefined();
  expect([rows(), virtualDevicesAtom.get()]).toEqual([[], []]);
  expect(bridge.deleteFolderRecursive.mock.calls).toEqual([
    [`Vesko/data/bxserver/${sn}`],
    [`Vesko/log/bxserver/${sn}`],
  ]);
});

test('the device of another console is not handed to the shell, which would end it', async () => {
  const { service, bridge } = await openPage();
  await addVirtualDevice(ModelId.Fyrn2, 'Rehearsal');
  await expect.poll(rows).toEqual([['Rehearsal', 1]]);
  const [own] = virtualDevicesAtom.get();
  service.happen((step) => join(step, { ...own, sn: 'VD-OTHER', port: 30_039 } as VirtualIdentity));
  await findDevices();
  expect(useDeviceListStore.getState().virtualDeviceList).toHaveLength(2);
  expect(listOnline(bridge)).toEqual([own?.sn]);
});

test('a device that another console has taken out of its project while it was off stays out of it', async () => {
  const { service, bridge } = await openPage();
  await addVirtualDevice(ModelId.Fyrn3, 'Rehearsal');
  await expect.poll(rows).toEqual([['Rehearsal', 1]]);
  await expect.poll(() => startingDevicesAtom.get()).toEqual([]);
  const sn = getSn();
  const readProject = () => service.state.devices[sn]?.baseInfo.projectInfo.identify;
  expect(readProject()).not.toBe('');
  const kept = service.state.devices[sn] ?? expect.unreachable();
  await closeVirtualDevice(sn);

  bridge.executeServerProgram.mockImplementation(async ({ params }) => {
    // Some servers join whatever project they are given.
    const baseInfo = { ...kept.baseInfo, projectInfo: params.projectInfo ?? { identify: '' } };
    service.happen((step) => join(step, params, { ...kept, baseInfo }));
    return { code: 0 };
  });
  expect([await startVirtualDevice(sn), readProject()]).toEqual([true, '']);
});

test('a new device whose project is closed while it starts joins that at a later start', async () => {
  const { service } = await openPage((params) => {
    service.happen((step) => join(step, { ...params, projectInfo: undefined }));
    return { code: 0 };
  });
  const { project } = useProjectDeviceStore.getState();
  await addVirtualDevice(ModelId.Fyrn3, 'Rehearsal');
  useProjectDeviceStore.setState({ project: undefined });
  await expect.poll(() => startingDevicesAtom.get()).toEqual([]);
  const sn = getSn();
  const readProject = () => service.state.devices[sn]?.baseInfo.projectInfo.identify;
  expect(readProject()).toBe('');

  await closeVirtualDevice(sn);
  useProjectDeviceStore.setState({ project });
  await startVirtualDevice(sn);
  expect(readProject()).toBe(project?.identify);
});

test('a virtual device that goes off without an answer can be deleted at once', async () => {
  const { service } = await openPage();
  await addVirtualDevice(ModelId.Fyrn3, 'Rehearsal');
  await expect.poll(rows).toEqual([['Rehearsal', 1]]);
  service.faults.add({ kind: 'cutOff', endpoint: 'POST virtual/close', times: 1 });
  expect(await deleteVirtualDevice(getSn())).toBeUndefined();
  expect([rows(), virtualDevicesAtom.get()]).toEqual([[], []]);
});

test('a server that dies leaves a row that is off', async () => {
  const { service } = await openPage();
  await addVirtualDevice(ModelId.Fyrn2, 'Rehearsal');
  await expect.poll(rows).toEqual([['Rehearsal', 1]]);
  service.happen((step) => leave(step, step.getDevice(getSn())));
  await expect.poll(rows).toEqual([['Rehearsal', 0]]);
});

test('a server that is missing or silent is told, and after silence the next start takes another port', async () => {
  const answers = [112, 0, 0];
  const { toasts, bridge } = await openPage(() => ({ code: answers.shift() }));
  await addVirtualDevice(ModelId.Fyrn3, 'Rehearsal');
  await expect.poll(() => toasts).toEqual([expect.stringContaining('missing or cannot be started')]);
  expect([rows(), startingDevicesAtom.get()]).toEqual([[['Rehearsal', 0]], []]);

  for (let time = 1; time <= 2; time++) expect(await startVirtualDevice(getSn(), 200)).toBe(false);
  expect(toasts[1]).toContain('within 30 seconds');
  const [first, second, third] = bridge.executeServerProgram.mock.calls.map(([{ params }]) => params.port);
  expect([first, third]).toEqual([second, (second ?? 0) + 1]);
});

test('a virtual device gets the cards of its filled slots and no others', async () => {
  const { service } = await startLivePage();
  const answer = vi.spyOn(service, 'answer');
  const card = service.state.devices[B]?.subcardList[0] ?? expect.unreachable();
  const named = {
    cardType: SubcardType.Input,
    modelId: card.modelId,
    options: [{ modelId: card.modelId, name: 'In' }],
  };
  await changeVirtualCards(B, [
    { ...named, slotId: 80 },
    { ...named, slotId: 81, modelId: BoardModelId._100000 },
    { ...named, slotId: 82, options: [] },
    { ...named, slotId: 83, options: [], cardType: SubcardType.Mix },
  ]);
  const { subcards } = (answer.mock.lastCall ?? expect.unreachable())[0].body as { subcards: { slotId: number }[] };
  expect(subcards.map(({ slotId }) => slotId).filter((slotId) => slotId >= 80 && slotId < 90)).toEqual([80, 83]);
  expect(subcards).toContainEqual({ slotId: card.slotId, modelId: card.modelId, cardType: card.cardType });
});
