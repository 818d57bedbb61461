import { expect, test, vi } from 'vitest';
import { KeyActionState } from '../../web/veskos/foundation/enums/deskConfig';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { addPresets, openDeskWindow } from '../support/deskWindow';
import { startHosted } from '../support/hostedConsole';
import { handsOn } from '../support/show/hands';
import { verbsOn } from '../support/show/verbs';
import { A } from '../support/showBench';

/** The key that turns the presets to their next page. */
const NEXT_PRESETS = '[data-key="119"]';

test('the desk on the screen runs a show, and goes on after the console has been reloaded', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  const { service } = simulator;
  addPresets(simulator, 12);
  const { enter, goTo } = verbsOn(page);
  await enter(A);
  await goTo('/editor');
  const { desk, press, turn, readLights } = await openDeskWindow(page);
  const answer = vi.spyOn(service, 'answer');
  const count = (name: string) => answer.mock.calls.filter(([command]) => command.name === name).length;

  await press('Left wing');
  await expect.poll(readLights).toContain('Left wing, On');
  // "Left wing" was selected beside the main screen, and is now taken out again.
  await press('Left wing');
  await expect.poll(readLights).not.toContain('Left wing, On');
  expect(await readLights()).toContain('Main, On');

  await handsOn(desk).click(NEXT_PRESETS);
  await press('Preset 11');
  await expect.poll(readLights).toContain('Preset 11, PVW');

  await press('Presenter');
  await expect.poll(readLights).toContain('Presenter, On');
  const findPresenter = (region: RegionFlag) =>
    service.state.devices[A]?.layerList.find(
      ({ general, layerIdObj }) => general.name === 'Presenter' && layerIdObj.sceneType === region,
    );
  const width = findPresenter(RegionFlag.PVW)?.window.width ?? Number.NaN;
  await desk.waitForSelector('.knobs > :nth-child(3) [role=spinbutton][aria-label*=width]');
  await turn(3, 6);
  await expect.poll(() => findPresenter(RegionFlag.PVW)?.window.width).toBe(width + 6);

  await press('TAKE');
  await expect.poll(() => findPresenter(RegionFlag.PGM)?.window.width).toBe(width + 6);
  await expect.poll(readLights).toContain('Preset 11, PGM');
  expect([count('POST vexhub/preset/apply'), count('POST vexhub/screen/take')]).toEqual([1, 1]);

  await page.reload();
  // The desk's window keeps its lights meanwhile, and is there before the project is.
  await page.waitForFunction(() => document.querySelector('.status')?.textContent?.includes('Main'));
  await desk.waitForSelector('.stage:not([inert])');
  await expect.poll(readLights).toEqual(expect.arrayContaining(['Main, On', 'Preset 11, PGM']));
  await press('FRZ');
  await expect.poll(readLights).toContain('FRZ, On');
  expect(count('POST vexhub/screen/freeze')).toBe(1);

  // A window that is closed under a finger lets go of its key.
  await desk.hover('[data-key][aria-label=SHIFT]');
  await desk.mouse.down();
  const readLastAction = () => answer.mock.calls.findLast(([{ name }]) => name.endsWith('/key/action'))?.[0].body;
  await expect.poll(readLastAction).toEqual([{ key: 124, state: KeyActionState.down }]);
  await desk.evaluate(() => window.desktopBridge?.closeWindow());
  await expect.poll(readLastAction).toEqual([{ key: 124, state: KeyActionState.up }]);
});
