/*
 * Describes a live background as a small look of its own, with one layer for each of its sources.
 * `findLiveBkgLook` goes from a background layer to the stored item and its screen, and
 * `toLiveBkgLayers` turns the placed sources into layers. Sources that are screens leave here
 * without a look; `withScreenLook` fills that in later, since it knows the windows around them.
 */
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerSourceType } from '../../../foundation/enums/source';
import { readDeviceLiveBkgSourceList } from '../../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../../foundation/types/layer';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import type { EditorLayer } from '../../../layers/editorTypes';
import type { KeptLiveBkg } from '../../../layers/liveBkg/liveBkgEditStore';
import { placeLiveBkgSources } from '../../../layers/liveBkg/placeLiveBkgSources';
import { findEditorScreen } from '../../../layers/lookups/findEditorScreen';
import { isSourceLost } from '../../../layers/lostSources';
import type { CanvasLayer, LayerContent, ScreenLook } from './canvasScene';

/**
 * PGM and PVW sources carry the id of a screen in `sourceId`, so they become screen content that
 * differs only in the scene type.
 */
export function toSourceContent({ sourceType, sourceId }: SourceReference): LayerContent {
  if (sourceType === LayerSourceType.PGM) return { kind: 'screen', screenId: sourceId, sceneType: RegionFlag.PGM };
  if (sourceType === LayerSourceType.PVW) return { kind: 'screen', screenId: sourceId, sceneType: RegionFlag.PVW };
  return { kind: 'source', source: { sourceType, sourceId } };
}

/**
 * Spread first into each layer, so that the fields set after it win. The sources of a live
 * background have no effects of their own.
 */
const PLAIN = {
  type: LayerTypeBit.bkg,
  isOpaque: false,
  opacity: 1,
  colours: undefined,
  key: undefined,
  cut: undefined,
  border: undefined,
  shadow: undefined,
};
const UNMARKED = { isLocked: false, isFrozen: false, isBackup: false, hasKeyFrames: false, isThreeD: false };

/** Gives the sources of a live background as layers. Their ids are the keys of the sources. */
export const toLiveBkgLayers = (item: KeptLiveBkg, screen: ScreenRecord): CanvasLayer[] =>
  placeLiveBkgSources(item, screen).map(({ key, sn, source, name, window, part }, order) => ({
    ...PLAIN,
    sn,
    layerId: key,
    order,
    window,
    unmasked: window,
    part,
    content: toSourceContent(source),
    // A source that is gone has no name.
    label: {
      ...UNMARKED,
      serial: '',
      isLost: !name || isSourceLost(sn, source),
      name: name && source.sourceType === LayerSourceType.PGM ? `${name}-PGM` : name || 'N/A',
    },
  }));

/** Finds what a background layer shows of its live background. */
export function findLiveBkgLook({ sn, source, layerIdObj }: EditorLayer): ScreenLook | undefined {
  // A layer without a source ends here too, as `undefined` differs from `liveBKG`.
  if (source?.general.sourceType !== LayerSourceType.liveBKG) return undefined;
  const item = readDeviceLiveBkgSourceList(sn).find(({ id }) => id === source.general.sourceId);
  const screen = findEditorScreen(layerIdObj.screenGuid);
  // If the item or the screen is not found, the result is undefined. The stored item is given the
  // `sn` of the layer's device, from whose list it was read.
  return item && screen && { bounds: screen.mosaic.window, layers: toLiveBkgLayers({ ...item, sn }, screen) };
}
