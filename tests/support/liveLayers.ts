import { expect } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import type { DeviceKey } from '../../web/veskos/foundation/types/deviceKey';
import { activateScreen } from '../../web/veskos/layers/actions/activateScreen';
import { layerEditsSettled } from '../../web/veskos/layers/actions/editsUnderWay';
import { sendLayerWindowChange } from '../../web/veskos/layers/actions/layerWindows';
import { selectLayers } from '../../web/veskos/layers/actions/selectLayers';
import type { EditorLayer } from '../../web/veskos/layers/editorTypes';
import { useEditorStore } from '../../web/veskos/layers/layerEditorStore';
import type { LiveOptions } from './liveConsole';
import { startLiveReports } from './liveReports';
import { A, B, MAIN } from './showBench';

export { A, B, MAIN };

/** The layer of this name, as the page shows it. */
export function shown(name: string): EditorLayer {
  const layer = useEditorStore.getState().layerList.find(({ general }) => general.name === name);
  if (!layer) throw new Error(`The page shows no layer "${name}".`);
  return layer;
}

export const keyOf = ({ sn, layerId }: EditorLayer): DeviceKey => ({ sn, id: layerId });

export const select = (...names: string[]) => selectLayers(names.map(shown).map(keyOf));

/** Takes one step of a drag, which brings the layers to this x. */
export function drag(names: string[], x: number, phase: 'move' | 'stop' | 'cancel' = 'stop'): void {
  const data = names.map(shown).map(({ sn, layerId, window }) => ({ sn, layerId, window: { ...window, x } }));
  sendLayerWindowChange({ data, phase });
}

export const untilSent = () => expect.poll(layerEditsSettled, { timeout: 20_000 }).toBe(true);

/**
 * Starts the live console with the preview of "Main" activated. It has "Keynote" and "Presenter" on A, and "Panel" on B
 * with the id of "Keynote".
 */
export async function startLiveLayers(options?: LiveOptions) {
  const page = await startLiveReports(options);
  await expect.poll(() => useEditorStore.getState().screenListModel.some(({ guid }) => guid === MAIN)).toBe(true);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });

  return {
    ...page,
    /** The layer of this name, as its device has it. */
    held: (name: string) =>
      [A, B].flatMap((sn) => page.device(sn).layerList).find(({ general }) => general.name === name),
    async expectTruePicture(): Promise<void> {
      await untilSent();
      for (const sn of [A, B]) {
        await page.untilReported(sn);
        const read = () => useEditorStore.getState().layerList.filter((layer) => layer.sn === sn);
        const truth = page.device(sn).layerList.map((layer) => ({ ...layer, sn }));
        await expect.poll(read).toEqual(truth);
      }
    },
  };
}
