/*
 * Drives the commands for Link groups against a simulated service: making, editing and leaving a
 * group, and sharing its inputs. The tests compare two sides, the stores of the console and the
 * state that the service holds. Faults refuse, delay or cut off a single request, and `other`
 * makes changes that do not come from this console. Where a change needs time to arrive, the tests
 * poll.
 */
import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { LinkMode } from '../../foundation/enums/device';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { getLinkedInterfaces } from '../connectors/deviceInputs';
import { withOriginSignal } from '../connectors/withOriginSignal';
import { findShareObstacle } from './findShareObstacle';
import { handleDeleteLinkSource, handleEditConfirm, handleQuitLinkGroup, shareLinkSources } from './linkGroupCommands';
import { NO_LINK_GROUP } from './linkGroupStore';
import { buildLinkGroups, listLinkCandidates, toLinkSelection } from './linkGroups';

const [A, B] = ['SIM30006A', 'SIM30006B'];
/**
 * Builds the groups anew from the current device list at each call, so it can be polled.
 */
const readGroups = () => buildLinkGroups(useDeviceListStore.getState().deviceList);

/**
 * A new group has nothing before it, hence the empty name and `NO_LINK_GROUP`. The result is
 * undefined on success.
 */
const create = (linkName: string, snList = [A, B]) =>
  handleEditConfirm({
    linkName,
    isEdit: false,
    currentGroupName: '',
    selectedLinkInfo: NO_LINK_GROUP,
    selectedDevices: snList.map((sn) => ({ sn })),
    onSuccess() {},
  });

test('two devices are linked, share an input, and are parted again', async () => {
  const { service } = await startLiveConsole();
  const listCandidates = () => listLinkCandidates(useDeviceListStore.getState().deviceList).map(({ sn }) => sn);
  expect(listCandidates()).toContain(A);
  expect(await create('Stage')).toBeUndefined();
  await expect.poll(readGroups).toMatchObject([{ groupName: 'Stage', links: [{ sn: A }, { sn: B, isOnline: true }] }]);
  // A device that is in a group is no longer offered for another one.
  expect(listCandidates()).not.toContain(A);

  expect(await shareLinkSources([1], A)).toBeUndefined();
  // The input is shared by A but read at B, which shows that it has crossed the group.
  await expect
    .poll(() => getLinkedInterfaces(B).map(withOriginSignal))
    .toMatchObject([{ general: { name: 'Camera 1' } }]);
  await handleDeleteLinkSource([1], InterfaceCategory.Input, A);
  await expect.poll(() => getLinkedInterfaces(B)).toEqual([]);

  const [group] = readGroups();
  // Only the first request to leave is refused. That failure has to be handed back and the group
  // has to stay, so that the second try still finds it.
  service.faults.add({ kind: 'refusal', endpoint: 'DELETE node/link/group', code: 1, times: 1 });
  expect(await handleQuitLinkGroup(group?.groupId ?? '', [A, B])).toMatchObject({ code: 1 });
  expect(readGroups()).toHaveLength(1);
  expect(await handleQuitLinkGroup(group?.groupId ?? '', [A, B])).toBeUndefined();
  expect(readGroups()).toEqual([]);
});

test('an input that is shared right after it was withdrawn stays shared, also when the first answer is lost', async () => {
  const { device, service } = await startLiveConsole();
  await create('Stage');
  await shareLinkSources([1], A);
  service.faults.add({ kind: 'cutOff', endpoint: 'DELETE interface/link-share', times: 1 });
  // Both commands start together, the withdrawal first. If it were repeated after the sharing
  // because its answer was lost, the input would end up withdrawn.
  await Promise.all([handleDeleteLinkSource([1], InterfaceCategory.Input, A), shareLinkSources([1], A)]);
  expect(device(A).interfaceList.find(({ interfaceId }) => interfaceId === 1)?.linkInfo.shared).toBe(OnOff.on);
});

test('a renamed device is renamed in its group, on all members', async () => {
  const { other, service } = await startLiveConsole();
  await create('Stage');
  await expect.poll(() => readGroups().map((group) => toLinkSelection(group)?.deviceSNList)).toEqual([[A, B]]);
  other('PUT node/general', { sn: A, body: { nodeId: 1, general: { name: 'Rack one' } } });
  // Reads the names from the service, whereas `readShown` below reads what the console has stored.
  const readNames = (sn: string) =>
    service.state.devices[sn]?.baseInfo.linkInfo?.groupInfo.groupDevices.map(({ deviceName }) => deviceName);
  await expect.poll(() => readNames(B)).toEqual(['Rack one', 'Stage right']);
  const readShown = () => readDeviceBaseInfo(B)?.linkInfo?.groupInfo.groupDevices[0]?.deviceName;
  expect(readShown()).toBe('Rack one');

  // Now the update of the group is refused. A keeps its own new name, but the group must go on
  // showing Rack one, in the console as on the service.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/link/group', code: 1, times: 1 });
  other('PUT node/general', { sn: A, body: { nodeId: 1, general: { name: 'Rack two' } } });
  await expect.poll(() => readDeviceBaseInfo(A)?.deviceName).toBe('Rack two');
  await expect.poll(readShown).toBe('Rack one');
  expect(readNames(B)).toEqual(['Rack one', 'Stage right']);
});

test('what others have made of a group stays when its editor or the new name of a member is saved later', async () => {
  const { device, other, service, readSent, loseAnswer } = await startLiveConsole();
  const endpoint = 'PUT node/link/group';
  await create('Stage');
  await expect.poll(readGroups).toHaveLength(1);
  // This copy is taken once and goes stale on purpose. Each later edit starts from it, like an
  // editor that was opened before the others made their changes.
  const [group = expect.unreachable()] = readGroups();
  const edit = (currentGroupName: string, linkName: string, snList = [A, B]) =>
    handleEditConfirm({
      linkName,
      isEdit: true,
      currentGroupName,
      selectedLinkInfo: toLinkSelection(group) ?? expect.unreachable(),
      selectedDevices: snList.map((sn) => ({ sn })),
      onSuccess() {},
    });

  // Holds back the group update that follows the renaming of A. The edit to Hall is made
  // meanwhile, and neither change may undo the other.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 200, times: 1 });
  other('PUT node/general', { sn: A, body: { nodeId: 1, general: { name: 'Rack one' } } });
  // The first request made the group, and the second carries the new name of A.
  await expect.poll(() => readSent(endpoint)).toHaveLength(2);
  await edit('Stage', 'Hall');
  // Waits longer than the delay of 200 ms, so a late update would have done its harm by now.
  await setTimeout(300);
  await expect.poll(readGroups).toMatchObject([{ groupName: 'Hall', links: [{ name: 'Rack one' }, {}] }]);

  // The name is left as the editor found it, so only the list counts as changed. The request must
  // carry Hall, the newer name, and not Stage.
  await edit('Stage', 'Stage', [A]);
  expect(readSent(endpoint).at(-1)).toMatchObject({ name: 'Hall', list: [{ sn: A }] });

  // The group is deleted while the answer to the next edit is lost, and the console has learned of
  // it before that edit goes on.
  loseAnswer(endpoint, async () => {
    other('DELETE node/link/group', { sn: A, body: { linkId: group.groupId } });
    await expect.poll(readGroups).toEqual([]);
  });
  // It is gone before the first name is sent again, and must not come back.
  for (const name of ['Foyer', 'Balcony']) expect(await edit('Stage', name)).toContain('no longer exists');
  expect(device(A).baseInfo.linkInfo).toBeUndefined();
});

test('a group carries only so much, and no disabled input', async () => {
  await startLiveConsole();
  const inputs = readDeviceInterfaceList(A).filter(({ interfaceId }) => interfaceId <= 12);
  // Gives the obstacle for A alone, by default with the inputs as they are.
  const find = (ids: number[], list = inputs, mode = LinkMode.dualMode) =>
    findShareObstacle(mode, [{ sn: A, inputs: list, ids }], formatMessage);
  const all = inputs.map(({ interfaceId }) => interfaceId);
  expect(find(all)).toBeUndefined();
  // Adds two copies of each input under ids of their own: input 3 comes back as 103 and 203. That
  // is three times the load that has just passed.
  const more = [1, 2].flatMap((round) =>
    inputs.map((input) => ({ ...input, interfaceId: input.interfaceId + round * 100 })),
  );
  expect(find([...all, ...more.map(({ interfaceId }) => interfaceId)], [...inputs, ...more])).toContain('Too many');
  // The disabled input is found before any capacity is summed, and the message names it.
  expect(
    find(
      [1],
      inputs.map((input) => ({ ...input, state: 4 })),
    ),
  ).toContain('Camera 1');
});
