/*
 * Runs the group and crop dialogs against a live console while the data beneath them changes, and
 * checks which changes survive. Most tests follow one order: open the dialog, change the same
 * group or crop through `other`, poll until the console's stores show it, then confirm and wait
 * for `onClose`. Without that poll the dialog could save before the foreign change has arrived,
 * and the test would prove nothing. Results are read from the device's own state or from the
 * requests sent, not from the dialog.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { listDeviceSources } from '../../inputs/sources/listDeviceSources';
import { InputListMode } from '../../inputs/sources/sortInputInterfaces';
import { normalizeSourceGroups } from '../../inputs/sources/sourceGroups';
import { CreateCropDialog, RenameCropDialog } from './cropDialogs';
import { EditGroupDialog } from './groupDialogs';

// The dialogs here need no picture of a source, so it is replaced by a component that draws
// nothing.
vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

// The tests look up `.action-dialog` in the whole document, so a dialog left over from an earlier
// test could be clicked instead.
afterEach(cleanup);

// Runs both directions in turn: first the members change elsewhere while a name is typed, then the
// name changes elsewhere while a member is ticked.
test('what somebody else has changed of a group stays when the operator edits something else of it', async () => {
  const { other, device } = await startLiveConsole();
  // Reads the groups as the console knows them, which may lag behind the device. `readHeld` looks
  // at the device itself.
  const readGroups = () =>
    normalizeSourceGroups(deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.inputSourceGroupList) ?? []);
  const readHeld = () => {
    const held = device(A).inputSourceGroupList[0];
    return [held?.groupName, held?.sourceList.map(({ sourceId }) => sourceId)];
  };
  // Opens the dialog with the group as known at this moment and returns the function that confirms
  // it. The split leaves room for a foreign change between opening and saving.
  const open = () => {
    const onClose = vi.fn();
    render(<EditGroupDialog sn={A} group={readGroups()[0] ?? expect.unreachable()} onClose={onClose} />);
    return async () => {
      fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
      await expect.poll(() => onClose).toHaveBeenCalled();
      // Removes the first dialog, so that the second round finds a single textbox and a single
      // primary button.
      cleanup();
    };
  };
  const { groupId = 0, groupName = '' } = readGroups()[0] ?? {};

  const saveName = open();
  // Sends the old name along, so that the members are all that changes here.
  other('PUT interface/group', { sn: A, body: { groupId, groupName, sourceList: [{ sourceId: 3 }] } });
  await expect.poll(() => readGroups()[0]?.sourceList).toMatchObject([{ sourceId: 3 }]);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Interviews' } });
  await saveName();
  expect(readHeld()).toEqual(['Interviews', [3]]);

  // The second dialog must start from the saved name, so the console has to have heard of it
  // before `open` reads the group.
  await expect.poll(() => readGroups()[0]?.groupName).toBe('Interviews');
  const saveMembers = open();
  other('PUT interface/group', { sn: A, body: { groupId, groupName: 'Guests', sourceList: [{ sourceId: 3 }] } });
  await expect.poll(() => readGroups()[0]?.groupName).toBe('Guests');
  // Ticks the first box that is still empty. Which source that is does not matter, hence any
  // number is accepted as the second id below.
  fireEvent.click(screen.getAllByRole('checkbox').find((box) => !box.matches(':checked')) ?? expect.unreachable());
  await saveMembers();
  expect(readHeld()).toEqual(['Guests', [3, expect.any(Number)]]);
});

// The dialog was opened with the old name, so sending its untouched text would undo the foreign
// rename. The test therefore demands that no request goes out at all.
test('a crop that somebody else renames keeps that name when its rename dialog is confirmed with nothing typed', async () => {
  const { other, readSent } = await startLiveConsole();
  // Looks the crop up anew at each call, so it can be polled. The `source` kept below stays as it
  // was when the dialog opened.
  const findCrop = () =>
    listDeviceSources(readDeviceBaseInfo(A) ?? expect.unreachable(), InputListMode.SLOT).find(
      ({ sourceType }) => sourceType === LayerSourceType.crop,
    ) ?? expect.unreachable();
  const source = findCrop();
  const onClose = vi.fn();
  render(<RenameCropDialog source={source} onClose={onClose} />);
  other('PUT interface/crop-source', { sn: A, body: { cropId: source.sourceId, name: 'Lectern' } });
  await expect.poll(() => findCrop().name).toBe('Lectern');
  fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
  await expect.poll(() => onClose).toHaveBeenCalled();
  expect(readSent('PUT interface/crop-source')).toEqual([]);
});

test('a name that is typed for a new crop stays when its input gets another size, and the area begins anew', async () => {
  await startLiveConsole();
  const [source = expect.unreachable()] = listDeviceSources(
    readDeviceBaseInfo(A) ?? expect.unreachable(),
    InputListMode.SLOT,
  );
  // Draws the same source with another width. Passing the result to `rerender` updates the mounted
  // dialog instead of opening a new one, so its typed name can be checked.
  const draw = (width: number) => <CreateCropDialog source={{ ...source, width, height: 1080 }} onClose={vi.fn()} />;
  const { rerender } = render(draw(3840));
  const readArea = () =>
    screen.getAllByRole<HTMLInputElement>('spinbutton').map(({ value }) => Number.parseInt(value, 10));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Lectern' } });
  // The number fields come in the order left, top, width, height, as the expected areas show, so
  // index 2 is the width.
  const width = screen.getAllByRole('spinbutton')[2] ?? expect.unreachable();
  width.focus();
  fireEvent.change(width, { target: { value: '3000' } });
  fireEvent.blur(width);
  await expect.poll(readArea).toEqual([0, 0, 3000, 1080]);
  rerender(draw(1920));
  // A width of 3000 does not fit into an input that is now 1920 wide, so the area is expected to
  // cover the whole new input again.
  expect(readArea()).toEqual([0, 0, 1920, 1080]);
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Lectern');
});

// The crop is created first, ticked in a dialog for a new group, and deleted before the
// confirmation. Another source is ticked too, since a group without members could not be saved.
test('a group is saved without the crop that somebody else has deleted since it was ticked', async () => {
  const { other, device } = await startLiveConsole();
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 5000, heightRatio: 5000 };
  other('POST interface/crop-source', { sn: A, body: { name: 'Corner', crop, cropIdObj: { sourceId: 1 } } });
  // Inputs without a `crops` list count as having none. The result goes from undefined to the crop
  // and back, which both polls wait for.
  const findCrop = () =>
    readDeviceInterfaceList(A)
      .flatMap(({ crops = [] }) => crops)
      .find(({ name }) => name === 'Corner');
  await expect.poll(findCrop).toBeDefined();
  const onClose = vi.fn();
  render(<EditGroupDialog sn={A} onClose={onClose} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Talks' } });
  const [first = expect.unreachable()] = screen.getAllByRole('checkbox');
  fireEvent.click(first);
  fireEvent.click(screen.getByRole('checkbox', { name: /^Corner/ }));
  other('DELETE interface/crop-source', { sn: A, body: { cropId: findCrop()?.cropId ?? 0 } });
  await expect.poll(findCrop).toBeUndefined();
  fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
  await expect.poll(() => onClose).toHaveBeenCalled();
  // The new group is expected at the end of the device's list, with the first ticked source as its
  // one member.
  expect(device(A).inputSourceGroupList.at(-1)).toMatchObject({ groupName: 'Talks', sourceList: [{ sourceId: 1 }] });
});
