import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { changePtp } from './cardCommands';

const BOX = 'SIM25116A';

test('a clock that follows the network keeps the settings that the operator cannot change', async () => {
  const { device } = await startLiveConsole();
  const find = () => readDeviceSubcardList(BOX).find(({ ptpInfo }) => ptpInfo) ?? expect.unreachable();
  const { slotId, ptpInfo: [clock] = [] } = find();
  if (!clock) return expect.unreachable();
  expect(clock.syncMessageInterval).toBe(-3);
  expect(await changePtp(BOX, slotId, { syncEnable: OnOff.on, region: 5 })).toBeUndefined();
  const held = device(BOX).subcardList.find((card) => card.slotId === slotId && card.ptpInfo);
  expect(held?.ptpInfo?.[0]).toMatchObject({ syncEnable: OnOff.on, region: 5, syncMessageInterval: -3 });
});
