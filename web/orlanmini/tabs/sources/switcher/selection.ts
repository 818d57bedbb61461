import { listDrawnLayers } from '../../../../veskos/device/layerRules/drawnLayers';
import { getScreenLayers } from '../../../../veskos/device/layerRules/layerLookup';
import { RegionFlag } from '../../../../veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../../../veskos/foundation/types/layer';
import { type SwitcherState, useSwitcherStore } from './switcherStore';

/** Another screen is shown without any layer selected. */
export const selectScreen = (screenGuid: string) => useSwitcherStore.setState({ screenGuid, selectedLayerIds: [] });

export const selectLayers = (selectedLayerIds: readonly number[]) => useSwitcherStore.setState({ selectedLayerIds });

/** Adds a layer to the selection, or takes it out. */
export const toggleLayer = (layerId: number) =>
  useSwitcherStore.setState(({ selectedLayerIds: ids }) => ({
    selectedLayerIds: ids.includes(layerId) ? ids.filter((id) => id !== layerId) : [...ids, layerId],
  }));

export const findChosenScreen = ({ screens, screenGuid }: SwitcherState) =>
  screens.find(({ guid }) => guid === screenGuid);

export const useChosenScreen = () => useSwitcherStore(findChosenScreen);

/** Remembers the last result, so that a store's reader gets the same list until something in it changes. */
function keepLast<Args extends readonly unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined;
  return (...args: Args): Result => {
    if (!last?.args.every((arg, at) => arg === args[at])) last = { args, result: compute(...args) };
    return last.result;
  };
}

const listPreviewLayers = keepLast((layers: readonly LayerRecord[], guid: string | undefined) =>
  listDrawnLayers(getScreenLayers(guid, layers, [RegionFlag.PVW])),
);

/** The layers in the preview of the chosen screen, from back to front. */
export const usePreviewLayers = () =>
  useSwitcherStore(({ layers, screenGuid }) => listPreviewLayers(layers, screenGuid));

const pickLayers = keepLast((layers: readonly LayerRecord[], ids: readonly number[]) =>
  ids.flatMap((id) => layers.find(({ layerId }) => layerId === id) ?? []),
);

/** In the order in which they were selected. */
export const getSelectedLayers = ({ layers, selectedLayerIds } = useSwitcherStore.getState()) =>
  pickLayers(layers, selectedLayerIds);

export const useSelectedLayers = () => useSwitcherStore(getSelectedLayers);
