/*
 * Checks the device that starts with canvases but no LED screen, first with its usual cabinets and
 * then with 5000 of them.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';

const sn = 'SIM25116L';

test('the workshop has free canvases for a new LED screen, and cabinets without a place', () => {
  const { send, device } = startModel();
  // Other devices could have free canvases too, so the answer is narrowed down to this one.
  const free = () => send('GET vexhub/screen/topology', { query: { guids: [''] } }).data.filter((one) => one.sn === sn);
  expect(free()[0]?.canvasInfoList).toHaveLength(3);
  expect(send('GET cabinet/info-v2', { sn }).data.every(({ cabinetPosition }) => !cabinetPosition)).toBe(true);
  send('POST vexhub/screen/normal-create', { body: { snList: [sn], name: 'Atrium', type: ScreenType.LED } });
  // The new screen takes over all three canvases, so none is left free.
  expect(device(sn).screenList[0]?.canvasInfoList).toHaveLength(3);
  expect(free()).toEqual([]);
});

test('a wall of thousands of cabinets answers at once', () => {
  const { send } = startModel({ cabinets: 5000 });
  // Taken after the model is built, so building does not count. The values are microseconds, which
  // makes the limit below 3 seconds.
  const start = process.cpuUsage();
  const cabinets = send('GET cabinet/info-v2', { sn }).data;
  expect(cabinets).toHaveLength(5000);
  // Index 100 lies at x 7920 in the second row, where a cable that winds back after 100 cabinets
  // would continue.
  expect(cabinets[100]?.cabinetPosition).toEqual({ x: 99 * 80, y: 80 });
  // What other processes take of the computer does not count.
  expect(process.cpuUsage(start).user).toBeLessThan(3_000_000);
  expect(send('GET vexhub/screen/topology').data.find((one) => one.sn === sn)?.netPortList).toHaveLength(100);
});
