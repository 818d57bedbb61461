import { expect, test } from 'vitest';
import { BarSendState } from '../../web/veskos/foundation/enums/deskConfig';
import { chooseFromMenu, startHosted } from '../support/hostedConsole';
import { OPENING, PREPARED, readLookOnAir } from '../support/looks';
import { operate } from '../support/operator';
import { findPage } from '../support/runningConsole';
import { A } from '../support/showBench';

const NEXT = '[aria-current=step] button';

test('a T-bar is calibrated while a look waits in the preview, and its next travel takes that look', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  const { service, desk: hands } = simulator;
  const { enter, goTo } = operate(page);
  await enter(A);
  await goTo('/editor');
  await chooseFromMenu(page, '#settings', 'Configuration mode');
  const desk = await findPage(page.browser(), 'entry/virtual-console', '.config-card');
  await desk.setViewport({ width: 1280, height: 800 });
  const { click, text, until } = operate(desk);
  await click('.title-bar ::-p-text(Calibration)');
  const readThumb = () => desk.$eval('.lever-picture .thumb', (thumb) => (thumb as HTMLElement).style.bottom);
  const readBound = () => service.state.desk.midiBindings.map(({ unique }) => unique);
  await expect.poll(readBound).toContain('sider-0');

  await click('button::-p-text(Start)');
  await expect.poll(() => service.state.desk.barSendState).toBe(BarSendState.not);
  for (const [step, height] of [100, 0, 100, 0, 100, 0].entries()) {
    hands.moveTbar(50);
    hands.moveTbar(height);
    await expect.poll(readThumb).toBe(`${height * 1.6}px`);
    await click(NEXT);
    // The lever stays where it is until the desk has read it.
    await expect.poll(() => service.state.desk.calibration?.goodSteps).toBe(step + 1);
  }
  await text('.calibration-steps').toContain('Calibration completed.');
  expect(readLookOnAir(service)).toEqual(OPENING);
  await expect.poll(() => service.state.desk.barSendState).toBe(BarSendState.need);

  // A step that was taken with the lever elsewhere spoils the check, and nobody leaves before its end.
  await click('button::-p-text(Start)');
  await click(NEXT);
  await text('[role=alert]').toContain('calibration error');
  await click('.ant-modal-ok-btn');
  await click('.way-back');
  await text('.ant-modal [role=alert]').toContain('Calibration in progress');
  await until('.calibration-steps');

  await desk.close();
  await expect.poll(() => service.state.desk.barSendState).toBe(BarSendState.need);
  await expect.poll(readBound).not.toContain('sider-0');
  for (const height of [30, 60, 100]) hands.moveTbar(height);
  await expect.poll(() => readLookOnAir(service)).toEqual(PREPARED);
});
