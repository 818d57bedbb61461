import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { B } from '../../../../tests/support/showBench';
import { cleanCabinetErrorBits } from './cleanCabinetErrorBits';

const BOX = 'SIM25116A';

test('a device that is away does not keep the cabinets of the others from being cleaned, and is named', async () => {
  const { service, device } = await startLiveConsole();
  service.cause(B, 'condition', { online: 0 });
  const listFlawed = () =>
    device(BOX).cabinetList.flatMap(({ cabinetID, monitor }) => (monitor.errorBits > 0 ? cabinetID : []));
  expect(listFlawed()).toHaveLength(1);
  const refusals = await cleanCabinetErrorBits([
    { sn: B, cabinetIDs: [1] },
    { sn: BOX, cabinetIDs: listFlawed() },
  ]);
  expect([refusals, listFlawed()]).toEqual([expect.stringMatching(/^Stage right: /), []]);
});
