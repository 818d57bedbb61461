import { toggleEntry } from '../../../../common/toggleEntry';
import { listDrawnLayers } from '../../../../veskos/device/layerRules/drawnLayers';
import { getScreenLayers } from '../../../../veskos/device/layerRules/layerLookup';
import { RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../../veskos/foundation/types/screen';
import { hasPreview } from './obstacles';
import { type SwitcherState, useSwitcherStore } from './switcherStore';

/** Shows another screen, without any layer selected. */
export const selectScreen = (screenGuid: string) => useSwitcherStore.setState({ screenGuid, selectedLayerIds: [] });

export const selectLayers = (selectedLayerIds: readonly number[]) => useSwitcherStore.setState({ selectedLayerIds });

/** Whether a press or key changes the selection by one layer, and leaves the others selected. */
export const addsToSelection = ({ ctrlKey, metaKey, shiftKey }: Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>) =>
  ctrlKey || metaKey || shiftKey;

/** Adds a layer to the selection, or takes it out. */
export const toggleLayer = (layerId: number) =>
  useSwitcherStore.setState(({ selectedLayerIds: ids }) => ({
    selectedLayerIds: toggleEntry(ids, layerId),
  }));

export const findChosenScreen = ({ screens, screenGuid }: SwitcherState) =>
  screens.find(({ guid }) => guid === screenGuid);

export const useChosenScreen = () => useSwitcherStore(findChosenScreen);

/** Remembers the last result, so that a reader of the store gets the same list until something in it changes. */
function keepLast<Args extends readonly unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined;
  return (...args: Args): Result => {
    if (!last?.args.every((arg, at) => arg === args[at])) last = { args, result: compute(...args) };
    return last.result;
  };
}

const listLayers = keepLast(
  (layers: readonly LayerRecord[], screen: DeviceScreenInfo | undefined, region: RegionFlag) =>
    listDrawnLayers(getScreenLayers(screen?.guid, layers, [region], screen?.ledScreenBaseInfo?.mode)),
);

/** Gives the layers in the preview of the chosen screen, back to front. Without a preview they are those on air. */
export const useShownLayers = () =>
  useSwitcherStore((state) => {
    const screen = findChosenScreen(state);
    return listLayers(state.layers, screen, hasPreview(screen, state) ? RegionFlag.PVW : RegionFlag.PGM);
  });

const pickLayers = keepLast((layers: readonly LayerRecord[], ids: readonly number[]) =>
  ids.flatMap((id) => layers.find(({ layerId }) => layerId === id) ?? []),
);

/** Gives the selected layers, in the order in which they were selected. */
export const getSelectedLayers = ({ layers, selectedLayerIds } = useSwitcherStore.getState()) =>
  pickLayers(layers, selectedLayerIds);

export const useSelectedLayers = () => useSwitcherStore(getSelectedLayers);
