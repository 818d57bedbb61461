import { expect, onTestFinished, test, vi } from 'vitest';
import { findRow, findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { useScreenStore } from '../stores/screenStore';
import { runScreenMosaicTask } from './runScreenMosaicTask';

vi.mock('../../foundation/logging/logger');

const [MAIN, LEFT] = ['SIM30006A-1', 'SIM30006A-2'];
const endpoint = 'PUT vexhub/screen/mosaic';

const outputsOf = (guid: string) => findScreen(guid)?.mosaic.outputs ?? [];
const topOf = (guid: string) => findScreen(guid)?.mosaic.window.y;
const moveDown = (guid: string, y: number) =>
  runScreenMosaicTask({ guid, outputList: outputsOf(guid).map((one) => ({ ...one, pos: { ...one.pos, y } })) });

test('edits of one screen reach the devices in turn and never jump back, and other screens do not wait', async () => {
  const { service, other } = await startLiveScreens();
  const gate = new Promise<() => void>((held) => {
    const answer = service.answer.bind(service);
    service.answer = async (command) => {
      if (command.name === endpoint) {
        service.answer = answer;
        await new Promise<void>((release) => held(release));
      }
      return answer(command);
    };
  });
  const first = moveDown(MAIN, 10);
  const release = await gate;
  const second = moveDown(MAIN, 20);
  const shown = new Set([topOf(MAIN)]);
  onTestFinished(useScreenStore.subscribe(() => shown.add(topOf(MAIN))));
  expect([await moveDown(LEFT, 5), findRow(MAIN)?.state, findRow(LEFT)?.state]).toEqual([true, 1, 0]);

  release();
  expect(await Promise.all([first, second])).toEqual([true, true]);
  expect([[...shown], findRow(MAIN)?.state]).toEqual([[20], 0]);
  expect(other('GET screen/detail', { sn: 'SIM30006B' }).list[0]?.mosaic.window.y).toBe(20);
});

test('a refused edit is taken back and told, and keeps what was reported meanwhile', async () => {
  const { service, other, toasts } = await startLiveScreens();
  service.faults.add({ kind: 'refusal', code: 8210, endpoint, times: 1 });
  const refused = moveDown(MAIN, 10);
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } });
  expect(topOf(MAIN)).toBe(10);
  expect([await refused, topOf(MAIN), findRow(MAIN)?.state, toasts.length]).toEqual([false, 0, 0, 1]);
  await expect.poll(() => findScreen(MAIN)?.freeze).toBe(1);
});

test('a device whose last output is removed is told so, and the outcome shows even if its reports are lost', async () => {
  const { service } = await startLiveScreens();
  service.faults.add({ kind: 'dropReports', endpoint });
  expect(await runScreenMosaicTask({ guid: MAIN, outputList: outputsOf(MAIN).slice(1) })).toBe(true);
  expect(findScreen(MAIN)).toMatchObject({ sn: 'SIM30006B', mosaic: { window: { x: 1920, width: 1920 } } });
});
