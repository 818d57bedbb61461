import '../../../../../tests/support/drawnInProcess';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { selectListedScreen } from '../../../screens/list/selectListedScreen';
import { useOpenWall } from './useOpenWall';

const BOX = 'SIM25116A';
const WALL = `${BOX}-1`;

afterEach(cleanup);

test('the cabinet groups of an open wall are those of the backup that another console has loaded', async () => {
  const { device, other, service } = await startLiveScreens();
  const [{ cabinetID } = expect.unreachable()] = device(BOX).cabinetList;
  const group = { deviceSn: BOX, guid: WALL, name: 'Old', color: '#112233', cabinetIDs: [cabinetID] };
  other('POST screen/cabinet-group', { sn: BOX, body: [group] });
  // The first answer is lost.
  service.faults.add({ kind: 'disconnect', endpoint: 'GET vexhub/screen/cabinet-group', times: 1 });
  selectListedScreen(WALL);
  const { result } = renderHook(useOpenWall);
  const readNames = () => result.current?.groups.map(({ name }) => name);
  await expect.poll(readNames).toEqual(['Old']);

  service.cause(BOX, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => readDeviceBaseInfo(BOX)?.status).toBe(DeviceBusinessState.isApplyRestore);
  service.cause(BOX, 'condition', { status: DeviceBusinessState.businessFree });
  const [{ groupId } = expect.unreachable()] = device(BOX).cabinetGroups;
  other('PUT screen/cabinet-group', { sn: BOX, body: [{ ...group, groupId, name: 'New' }] });
  await expect.poll(readNames).toEqual(['New']);
});
