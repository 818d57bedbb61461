/*
 * Checks the requests about screen views, locks, cabinets and disk space: whether they reach the
 * device that owns the screen, how free space is compared, and what the operator reads when a
 * device is busy. State is forced on the simulated service, and replies are opened with
 * `openReply` to get at their codes.
 */
import { expect, test } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { openReply } from '../changes/openReply';
import { describeRefusal } from '../changes/tellRefusal';
import { isSuccess } from '../client/serviceReply';
import { putCabinetDeviceMapping } from './cabinets';
import {
  deleteBcp,
  deleteScreenView,
  getSystemDiskFreeSpace,
  hasDiskFreeSpaceAbove,
  postScreenCabinetRotation,
  postScreenViewCreate,
  putScreenLock,
} from './topology';

const sn = 'SIM25116B';
const guid = `${sn}-1`;

test('requests about a screen reach its device, not the current one', async () => {
  const { service, target } = await connectPage();
  await postScreenViewCreate(
    { screenGuid: guid, window: { x: 0, y: 0, width: 100, height: 100 } },
    { sn, screenGuid: guid },
  );
  await putScreenLock({ screenId: 1, lock: 1 }, { sn, screenGuid: guid });
  await putCabinetDeviceMapping({ enable: 1, canvasIDs: [1] }, target(sn));
  const box = service.state.devices[sn];
  expect(box).toMatchObject({ screenList: [{ lock: 1 }], deviceMapping: { canvasIDs: [1] }, subScreenList: [{}] });

  const id = box?.subScreenList[0]?.id ?? 0;
  // An unknown device must give an error, not fall back to the current device. The view has to
  // survive this attempt, since the next line deletes it by the same id.
  expect(openReply(await deleteScreenView({ id }, { sn: 'GONE', screenGuid: 'GONE-1' })).code).toBe(500);
  expect(openReply(await deleteScreenView({ id }, { sn, screenGuid: guid })).code).toBe(0);
  expect(service.state.devices[sn]?.subScreenList).toEqual([]);
});

test('free space must be above what is required, and a failure is a lack of it', async () => {
  const { simulator } = await connectPage();
  const free = Number(openReply(await getSystemDiskFreeSpace()).data);
  // The limit itself is not enough: with 100 free, 99 passes and 100 does not.
  expect([await hasDiskFreeSpaceAbove(free - 1), await hasDiskFreeSpaceAbove(free)]).toEqual([true, false]);
  await simulator.stop();
  // Any real amount is above -1, so only the failed request can make this false.
  expect(await hasDiskFreeSpaceAbove(-1)).toBe(false);
});

test('the operator is told which work holds the device', async () => {
  const { service, toasts } = await connectPage();
  service.cause(sn, 'condition', { status: DeviceBusinessState.isCabinetRotate });
  await postScreenCabinetRotation({ guidList: [guid], list: [], angle: 90 });
  // The state changes between the two requests, so each message must name the work that was going
  // on at its own refusal.
  service.cause(sn, 'condition', { status: DeviceBusinessState.isBCPExport });
  const refusal = openReply(await deleteBcp({ list: [{ sn, ids: [2001] }] }));
  expect(toasts).toEqual([expect.stringContaining('rotating cabinets'), expect.stringContaining('exporting cabinet')]);
  // The reason is that of the newest message, the only one on the page.
  expect(!isSuccess(refusal) && describeRefusal(refusal)).toBe(toasts[1]);
});
