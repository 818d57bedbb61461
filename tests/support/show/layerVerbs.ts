import type { Size } from '../../../web/common/geometry/shapes';
import type { Hands, Spot } from './hands';

/** The windows of the canvas. The last is that of the live background that is being edited. */
export type SceneName = 'PVW' | 'PGM' | 'live';

export const viewWindow = (guid: string, scene: SceneName) => `.view-window[data-guid="${guid}"][data-scene=${scene}]`;
export const screenRow = (guid: string) => `.screen-chooser .screen-row[data-guid="${guid}"]`;
export const sourceTile = (sn: string, name: string) =>
  `.source-library [data-device=${sn}] [data-name="${name}"] > .grip`;
export const listedLayer = (sn: string, serial: number) => `.scene-layers [data-sn=${sn}][data-layer="${serial}"]`;
export const toolButton = (label: string) => `button[aria-label="${label}"]`;

/** Works with layers on the operating page. One is moved or sized by `drag` between two places of `locateWindow`. */
export function layerVerbs(hands: Hands) {
  const { page, click, until, hold, measure, pointAt, withKey, scrollTo, passFrames } = hands;

  async function locateTile(sn: string, name: string): Promise<Spot> {
    await scrollTo('.source-library', sourceTile(sn, name));
    return pointAt(sourceTile(sn, name), 1 / 3);
  }

  /** Drags a source onto the canvas, and waits for the verdict that the page shows. The button stays down. */
  async function holdSource(sn: string, name: string, over: Spot, isAllowed = true): Promise<void> {
    await hold(await locateTile(sn, name), over);
    await until(`.drag-box[data-allowed=${isAllowed}]`);
  }

  return {
    locateTile,
    holdSource,
    dropSource: (sn: string, name: string, at: Spot) => holdSource(sn, name, at).then(() => page.mouse.up()),
    selectLayer: (sn: string, serial: number) => click(listedLayer(sn, serial)),

    /** Chooses these screens and no others. */
    async chooseScreens(first: string, ...others: string[]): Promise<void> {
      await click(`${screenRow(first)} > button`);
      for (const guid of others) await withKey('Control', () => click(`${screenRow(guid)} > button`));
      for (const guid of [first, ...others]) await until(`${screenRow(guid)}[data-chosen=true]`);
    },

    /** Gives the function that finds a device pixel of the window on the page. */
    async locateWindow(guid: string, scene: SceneName, screen: Size) {
      await until(viewWindow(guid, scene));
      await passFrames(2);
      const box = await measure(viewWindow(guid, scene));
      return (x: number, y: number): Spot => [
        box.x + (x * box.width) / screen.width,
        box.y + (y * box.height) / screen.height,
      ];
    },

    async typeLayerField(name: 'x' | 'y' | 'width' | 'height', text: string): Promise<void> {
      await until(`#layer-${name}:enabled`);
      await page.focus(`#layer-${name}`);
      await page.keyboard.type(text);
      await page.keyboard.press('Enter');
    },

    async setPgmEdit(guid: string, isOn: boolean): Promise<void> {
      const toggle = `${viewWindow(guid, 'PGM')} .pgm-edit`;
      await click(`${toggle}[aria-checked=${!isOn}]`);
      await until(`${toggle}[aria-checked=${isOn}]`);
    },
  };
}
