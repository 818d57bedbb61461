import { getCurrentProjectId } from '../foundation/stores/readDeviceSections';
import { useEditorStore } from '../layers/layerEditorStore';
import { presetsAtom } from '../scenes/list/presets';
import { canvasHostAtom } from '../workspace/canvas/canvasHost';

export type ShowDump = ReturnType<typeof readShow>;

declare global {
  /**
   * Gives what the page shows, for the developer tools and the journeys. The canvases leave nothing of it in the
   * document.
   */
  var dumpShow: () => ShowDump;
}

function readShow() {
  const { screenListModel: screens, layerList: layers } = useEditorStore.getState();
  const canvas = canvasHostAtom.get()?.readScene() ?? [];
  return { projectId: getCurrentProjectId() ?? '', screens, layers, presets: presetsAtom.get(), canvas };
}

/** Offers `dumpShow`, which gives a copy, so nothing can be changed through it. */
export function offerShowDump(): void {
  globalThis.dumpShow = () => structuredClone(readShow());
}
