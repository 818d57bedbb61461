import type { Page } from 'puppeteer-core';
import { expect } from 'vitest';
import { isStacked } from '../../simulator/model/layers/findLayers';
import type { Simulator } from '../../simulator/startSimulator';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { PresetLoadType, SceneDisplayType } from '../../web/veskos/foundation/enums/presets';
import { createOtherConsole } from './otherConsole';
import { findPage } from './runningConsole';
import { handsOn } from './show/hands';
import { A, B, MAIN } from './showBench';

/** Opens the desk's window from the console's page, with someone at its keys. */
export async function openDeskWindow(page: Page) {
  await handsOn(page).click('[data-window=virtual-console]');
  const desk = await findPage(page.browser(), 'entry/virtual-console', '.stage:not([inert]) [data-light=lit]');
  await desk.setViewport({ width: 1280, height: 720 });

  return {
    desk,
    /** Presses the key with this name, once there is one. A light adds its mark to the name. */
    press: (label: string) =>
      handsOn(desk).click(
        `.stage:not([inert]) :is([data-key][aria-label="${label}"], [data-key][aria-label^="${label},"])`,
      ),
    /** The names of the keys that are lit, each with its mark. */
    readLights: () =>
      desk.$$eval('[data-light=active], [data-light=preview], [data-light=programme]', (keys) =>
        keys.map((key) => key.ariaLabel),
      ),
    /** Turns a knob by this many clicks. */
    async turn(knob: number, clicks: number): Promise<void> {
      await desk.focus(`.knobs > :nth-child(${knob}) [role=spinbutton]`);
      const key = clicks < 0 ? 'ArrowDown' : 'ArrowUp';
      for (let count = 0; count < Math.abs(clicks); count++) await desk.keyboard.press(key);
    },
  };
}

/** Saves presets of the screen "Main", each from what its preview shows. They are called "Preset 1" and so on. */
export function addPresets({ service }: Simulator, count: number): void {
  const { device, other } = createOtherConsole(service);
  const serials = device(A).presetList.map(({ serial }) => serial);
  const first = Math.max(0, ...serials) + 1;
  for (let place = 0; place < count; place++) {
    const body = [A, B].map((sn) => {
      const layers = device(sn)
        .layerList.filter(
          (layer) =>
            isStacked(layer) && layer.layerIdObj.screenGuid === MAIN && layer.layerIdObj.sceneType === RegionFlag.PVW,
        )
        .map(({ serial, layerIdObj }) => ({ serial, type: layerIdObj.type }));
      const data = {
        loadType: PresetLoadType.absolute,
        type: SceneDisplayType.switchScene,
        sourceRegion: RegionFlag.PVW as const,
        serial: first + place,
        name: `Preset ${place + 1}`,
        screens: [{ guid: MAIN, layers }],
      };
      return { sn, data };
    });
    other('POST vexhub/preset/create', { body });
  }
  expect(device(A).presetList).toHaveLength(serials.length + count);
}
