import { expect, test } from 'vitest';
import { createRandom } from '../../simulator/createRandom';
import { TakeDirection } from '../../web/veskos/foundation/enums/presets';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openCanvasPage } from '../support/canvasPage';
import { OPENING, PREPARED, readLookOnAir } from '../support/looks';
import { createLots, listOtherSteps } from '../support/randomShow';
import { viewWindow } from '../support/show/layerVerbs';
import { SWITCH_STATUS, T_BAR } from '../support/show/switchingVerbs';
import { A, B, MAIN } from '../support/showBench';

const MAX_DELAY_MS = 800;
/** How often the page reads the devices again. By default every lost report would hold the test up for long. */
const REREAD_PERIOD_MS = 2000;
const FILM = 5;

async function openShow(disorder: { twicePercent: number; lostPercent: number }) {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 900, rereadPeriodMs: REREAD_PERIOD_MS });
  const { service } = operator;
  let changedAtMs = 0;
  service.watch(() => (changedAtMs = performance.now()));
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: MAX_DELAY_MS, ...disorder });

  /** Waits until page and devices agree, and no report is on its way any more. */
  async function untilTrue(): Promise<void> {
    await expect.poll(() => performance.now() - changedAtMs).toBeGreaterThan(MAX_DELAY_MS + 100);
    await operator.agreesWith(() => service.state);
  }
  async function untilOnAir(look: string[]): Promise<void> {
    await expect.poll(() => readLookOnAir(service)).toEqual(look);
    await untilTrue();
    // A switch whose end was not reported holds its screens a little longer.
    await operator.untilSwitchable();
  }
  return { ...operator, untilTrue, untilOnAir };
}

test('a show is run while reports come late, twice, out of order or never', { timeout: 180_000 }, async () => {
  const show = await openShow({ twicePercent: 30, lostPercent: 15 });
  const { device, untilOnAir } = show;
  const preview = await show.locateWindow(MAIN, 'PVW', { width: 3840, height: 1080 });
  const readLayers = (sn: string) => device(sn).layerList;

  const [countOfA, layersOfB] = [readLayers(A).length, readLayers(B)];
  await show.dropSource(A, 'Camera 2', preview(60, 40));
  await show.drag(preview(2800, 500), preview(2600, 300));
  await expect.poll(() => readLayers(A)).toHaveLength(countOfA + 1);
  await expect.poll(() => readLayers(B)).not.toEqual(layersOfB);
  await untilOnAir(OPENING);
  const saved = await show.savePreset('Debate');

  await show.loadPreset(FILM);
  await untilOnAir(OPENING);
  await show.take();
  await untilOnAir(['Film', 'Film']);
  await show.cut();
  await untilOnAir(OPENING);

  await show.loadPreset(saved);
  await untilOnAir(OPENING);
  await show.moveTBar(100);
  const debate = [...PREPARED, readLayers(A).find(({ general }) => /^Layer/.test(general.name))?.general.name ?? ''];
  await untilOnAir(debate.sort());

  await show.toggleFreeze();
  await show.text(`${viewWindow(MAIN, 'PGM')} .marks`).toBe('FRZ');
  await show.toggleBlack();
  await expect.poll(() => device(B).screenList[0]?.ftb.enable).toBe(OnOff.on);
  await untilOnAir(debate);
});

test('a second console works on the same screen, and the page only follows', { timeout: 180_000 }, async () => {
  const show = await openShow({ twicePercent: 30, lostPercent: 30 });
  const { page, service, other, text, untilTrue, untilOnAir } = show;
  const writes: string[] = [];
  const answer = service.answer.bind(service);
  service.answer = (command) => {
    if (/^(?!GET).* (layers|vexhub\/(screen|preset|layers))/.test(command.name)) writes.push(command.name);
    return answer(command);
  };

  // No report tells the page of this.
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await text(SWITCH_STATUS).toContain('T-Bar in progress…');
  expect(await page.$eval(T_BAR, (handle) => handle.getAttribute('aria-valuenow'))).toBe('40');
  other('POST vexhub/screen/cut', { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM }] });
  await untilOnAir(PREPARED);

  const lots = createLots(createRandom(1));
  const { tbar: _leavesScreenHeld, ...steps } = listOtherSteps(show, lots);
  for (let round = 0; round < 3; round++) {
    for (const step of Object.values(steps)) {
      step();
      steps[lots.step(steps)]?.();
      await show.passFrames(1);
    }
    await untilTrue();
  }
  await show.untilSwitchable();
  expect(writes).toEqual([]);
});
