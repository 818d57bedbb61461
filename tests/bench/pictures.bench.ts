import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { galleryVerbs } from '../support/show/galleryVerbs';
import { A, LEFT_WING } from '../support/showBench';
import { median } from './measure';

const PICTURES = 10;
const PAUSE_MS = 300;

test('BLACK while oversized pictures are cropped and uploaded', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, service, device, click, until, untilGone, chooseScreens, toggleBlack } = operator;
  const { openTab, dropFiles } = galleryVerbs(operator);
  await chooseScreens(LEFT_WING);
  await openTab('BKG');
  await page.evaluate(() => {
    const pressedAt: number[] = [];
    Object.assign(globalThis, { pressedAt });
    const note = ({ timeStamp }: Event) => pressedAt.push(performance.timeOrigin + timeStamp);
    addEventListener('pointerup', note, { capture: true });
  });
  const arrivedAt: number[] = [];
  const { answer } = service;
  service.answer = (command) => {
    if (command.name === 'POST vexhub/screen/ftb') arrivedAt.push(performance.timeOrigin + performance.now());
    return answer.call(service, command);
  };

  /** Presses BLACK again and again, and gives for each press the milliseconds until its request arrives. */
  async function pressWhile(goesOn: (presses: number) => boolean): Promise<number[]> {
    const times: number[] = [];
    while (goesOn(times.length)) {
      const before = arrivedAt.length;
      await toggleBlack();
      await expect.poll(() => arrivedAt.length).toBe(before + 1);
      const pressedAt = await page.evaluate(() => (globalThis as unknown as { pressedAt: number[] }).pressedAt.at(-1));
      times.push((arrivedAt.at(-1) ?? Number.NaN) - (pressedAt ?? Number.NaN));
      await sleep(PAUSE_MS);
    }
    return times;
  }

  await pressWhile((presses) => presses < 4);
  const idle = await pressWhile((presses) => presses < 20);
  const held = device(A).pictureList.length;
  const names = Array.from({ length: PICTURES }, (_, index) => `Wall ${index}.png`);
  await dropFiles(
    A,
    names.map((name) => ({ name, width: 6000, height: 4000, colours: ['red', 'blue'], isGrained: true })),
  );
  await until('.crop-pictures');
  await click('.action-dialog .ant-btn-primary');
  await untilGone('.crop-pictures');
  const busy = await pressWhile(() => device(A).pictureList.length < held + PICTURES);

  const [busyMs, idleMs] = [median(busy), median(idle)];
  console.log(
    `BLACK to its request while ${PICTURES} oversized pictures are cropped and uploaded, against an idle page: ` +
      `${(busyMs / idleMs).toFixed(2)} x (${busyMs.toFixed(1)} ms against ${idleMs.toFixed(1)} ms, ${busy.length} presses)`,
  );
}, 300_000);
