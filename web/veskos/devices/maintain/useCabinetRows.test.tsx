/*
 * Runs the hook against a live console with one device and checks what happens to its rows when
 * that device goes offline.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { type FormatPainter, FormatReadState, isSelectable } from './cabinetRows';
import { useCabinetRows } from './useCabinetRows';

const BOX = ['SIM25116A'];
const OFF: FormatPainter = { isOn: false, reading: FormatReadState.unknown };

afterEach(cleanup);

test('the cabinets of a device that has gone can no longer be selected', async () => {
  const { service } = await startLiveConsole();
  const { result } = renderHook(() => useCabinetRows(BOX));
  const countSelectable = () => result.current.filter((row) => isSelectable(row, OFF)).length;
  await expect.poll(countSelectable).toBe(60);
  service.cause('SIM25116A', 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(countSelectable).toBe(0);
  // The length is checked as well, because an emptied list would also count 0 selectable rows. All
  // 60 must stay visible, merely barred from selection.
  expect(result.current).toHaveLength(60);
});
