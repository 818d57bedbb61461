import { expect, onTestFinished, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../../../simulator/model/nodes/upgradePackage';
import { connectPage } from '../../../../tests/support/connectedPage';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { SubcardType } from '../../foundation/enums/cards';
import { DeviceBusinessState, PowerMode } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import type { AudioChannel } from '../../foundation/types/interfaceAudio';
import { openReply } from '../changes/openReply';
import { renameDanteChannel } from '../stores/danteChannelLabel';
import { createDiskDialog } from '../stores/diskDialog';
import { createFolderBrowser } from '../stores/folderBrowser';
import { deleteInterfaceLinkShare } from './interfaceFiles';
import { deleteInterfaceGroup, deleteInterfaceLiveBkg } from './interfaceSources';
import { deleteLayersTemplate } from './layers';
import { postDeviceUpgradeSubcardStream } from './maintenance';
import { putNodeSubcardMode } from './nodeCards';
import { postDeviceCentralCmdApply } from './nodeSerial';
import {
  deleteNodeLinkGroup,
  fetchDeviceConfigFiles,
  getNodeSelfcheck,
  postNodeVpuResource,
  putNodeGeneral,
  putNodePower,
  putNodeStandbyMode,
} from './nodeSettings';
import { fetchCompanionPluginStatus, postPluginUpgradeCancel } from './plugins';
import { putVirtualSubcards } from './virtualDevices';

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];

test('a request with an address goes to that device, and one with only a serial number too', async () => {
  const { service, target } = await connectPage();
  const { ip = '', port = '' } = target(BOX);
  await putNodeGeneral({ general: { name: 'Here' } });
  await putNodeGeneral({ general: { name: 'There' } }, 'http', ip, port, BOX);
  await putNodeGeneral({ general: { name: 'Listed' } }, 'http', undefined, undefined, B);
  expect(await getNodeSelfcheck(ip, port, 1, 1, BOX)).toMatchObject({ data: { modelId: 25116, checkType: 1 } });
  expect([A, BOX, B].map((sn) => service.state.devices[sn]?.baseInfo.deviceName)).toEqual(['Here', 'There', 'Listed']);
});

test('a destructive request for a device that was not found is not sent', async () => {
  const { service } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  const replies = await Promise.all([
    putNodePower({ command: PowerMode.restart }, 'http', undefined, undefined, 'GONE'),
    putNodePower({ command: PowerMode.restart }, undefined, undefined, undefined, undefined),
    putNodeStandbyMode({ enable: OnOff.on }, undefined),
    postNodeVpuResource({ relations: [] }, undefined),
    deleteNodeLinkGroup('L1', undefined),
    putNodeSubcardMode({ list: [] }, {}),
    putNodeSubcardMode({ list: [] }, undefined, 3),
    postPluginUpgradeCancel({ pluginType: 1 }, {}),
    deleteInterfaceGroup([] as never, undefined),
    deleteInterfaceLiveBkg([] as never, undefined),
    deleteInterfaceLinkShare([] as never, undefined),
    deleteLayersTemplate([] as never, undefined),
  ]);
  expect(replies.map((reply) => openReply(reply).code)).toEqual(Array(12).fill(500));
  expect(answer).not.toHaveBeenCalled();

  await putNodeStandbyMode({ enable: OnOff.on });
  expect(service.state.devices[A]?.baseInfo.status).toBe(DeviceBusinessState.isStandby);
});

test('a refused feature listing is asked for once more', async () => {
  const { service } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'GET node/config-file', times: 1 });
  expect((await fetchDeviceConfigFiles()).data).toContain('deviceconfig/device/feature.xml');
  expect(answer.mock.calls.map(([{ query }]) => String(query))).toEqual(['nodeId=1&para=1', 'nodeId=1&para=0']);
});

test('a card upgrade names no device in its headers, and an empty command list sends no body', async () => {
  const { service } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  await postDeviceCentralCmdApply([]);
  const firmware = writeUpgradePackage({ version: 'V1.6.0', modelId: 30006 });
  await postDeviceUpgradeSubcardStream(
    { deviceConfigList: [{ sn: B }], file: new Blob([new Uint8Array(firmware)]) },
    'http',
  );
  const [apply, upgrade] = answer.mock.calls.map(([command]) => command);
  expect([apply?.body, upgrade?.headers.ip, upgrade?.headers.authorization]).toEqual([undefined, undefined, undefined]);
  expect(service.state.devices[B]?.baseInfo.status).toBe(2);
});

test('plug-in fields are filled for the picked devices that answer', async () => {
  const { service, target } = await connectPage();
  service.cause(BOX, 'condition', { online: 0 });
  // The device answers with code 0, but without an entry for the plug-in.
  service.faults.add({ kind: 'refusal', code: 0, endpoint: 'GET plugin/details', sn: B });
  const answer = vi.spyOn(service, 'answer');
  const devices = [A, B, BOX].map((sn) => ({ ...target(sn), protocol: `${sn}-tls`, hasPlugIn: sn !== A }));
  expect(await fetchCompanionPluginStatus([BOX, 'GONE', B, A], devices)).toMatchObject([
    { sn: A, hasPlugIn: true, isStart: 2, progressStatus: 2 },
    { sn: B, hasPlugIn: false },
    { sn: BOX, hasPlugIn: true },
  ]);
  // Each device is reached by its own protocol, and not by that of the current one.
  expect(answer.mock.calls.map(([{ headers }]) => headers.protocol).sort()).toEqual(
    devices.map(({ protocol }) => protocol).sort(),
  );
});

test('a channel shows its new label only when the device has taken it, and no renaming undoes another', async () => {
  const { service, toasts } = await connectPage();
  const readChannels = () =>
    service.state.devices[B]?.interfaceList.find(({ interfaceId }) => interfaceId === 301)?.audio?.channelInfo ?? [];
  const list = createAtom('channels', readChannels().slice(0, 2) as readonly AudioChannel[]);
  const rename = (interfaceId: number, place: number, label: string) =>
    renameDanteChannel({ sn: B, interfaceId }, list, list.get()[place]?.channelId ?? -1, label);

  expect(await Promise.all([rename(301, 0, 'Lectern'), rename(301, 1, 'Band')])).toEqual([true, true]);
  expect([await rename(1, 0, 'Refused'), toasts.length]).toEqual([false, 1]);
  expect(list.get().map(({ channelLabel }) => channelLabel)).toEqual(['Lectern', 'Band']);
  expect(list.get()).toEqual(readChannels().slice(0, 2));
});

test('the folder browser goes down and up, and is empty after a failure', async () => {
  await connectPage();
  const names = makeFolder({ 'show.log': '' }).split('/');
  const { store, open, enter, openLevel } = createFolderBrowser();
  await open(names.slice(0, -1));
  await enter(names.at(-1) ?? '');
  expect(store.getState()).toMatchObject({ path: names, entries: [{ filePath: expect.stringContaining('show.log') }] });
  await openLevel(names.length - 2);
  expect(store.getState().path).toEqual(names.slice(0, -1));
  await openLevel(0);
  expect(store.getState().path).toEqual(names.slice(0, 1));
  await enter('no such folder');
  expect(store.getState()).toEqual({ path: [], entries: [], isReading: false });
});

test('the folder browser shows only the folder that was asked for last', async () => {
  await connectPage();
  const names = makeFolder({ 'show.log': '' }).split('/');
  const { store, open } = createFolderBrowser();
  const shown = vi.fn();
  store.subscribe(({ path, isReading }) => isReading || shown(path));
  await Promise.all([open(names.slice(0, -1)), open(names)]);
  expect(shown.mock.calls).toEqual([[names]]);
});

test('the disk dialog opens only with a disk, and the service knows while it is open', async () => {
  const { service } = await connectPage();
  const getUDiskPathName = vi.fn().mockRejectedValueOnce(new Error('not available'));
  getUDiskPathName
    .mockResolvedValueOnce({ code: 0, data: [] })
    .mockResolvedValue({ code: 0, data: [{ path: 'E:\\' }] });
  vi.stubGlobal('desktopBridge', { getUDiskPathName });
  onTestFinished(() => void vi.unstubAllGlobals());

  const { open, setDisks, close } = createDiskDialog();
  const answer = vi.spyOn(service, 'answer');
  expect([await open(), await open(), await open()]).toEqual([false, false, true]);
  await expect.poll(() => service.state.kept.diskWatch).toEqual({ enable: true });
  setDisks([]);
  await expect.poll(() => answer.mock.calls.map(([{ body }]) => body)).toEqual(Array(2).fill({ enable: true }));
  close();
  await expect.poll(() => service.state.kept.diskWatch).toEqual({ enable: false });
});

test('a virtual device gets the cards of its filled slots and no others', async () => {
  const { service, target } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  const { slotId, modelId, cardType, name } = service.state.devices[B]?.subcardList[0] ?? expect.unreachable();
  const slots = [
    { slotId, modelId, cardType, name },
    { slotId: 20, modelId: -1, cardType, name },
    { slotId: 21, modelId, cardType: SubcardType.Input },
    { slotId: 22, modelId, cardType: SubcardType.Mix },
  ];
  await putVirtualSubcards(slots, target(B));
  expect(answer.mock.lastCall?.[0].body).toEqual({ nodeId: 1, subcards: [{ slotId, modelId, cardType }, slots[3]] });
});
