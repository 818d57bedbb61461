import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { isPictureSourceType, isScreenSource } from '../../device/sources/sourceKinds';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { readScreenLayers } from '../screenLayers';

/** A source that a layer shows. The parts of a live background have no name of their own here. */
type ShownSource = OnDevice<SourceReference> & { sourceName?: string };

/** Lists the sources in the live background of a layer. Every other layer has none of these. */
export function listLiveBkgParts({ sn, source }: Pick<EditorLayer, 'sn' | 'source'>): ShownSource[] {
  const { sourceType, sourceId } = source?.general ?? {};
  if (sourceType !== LayerSourceType.liveBKG) return [];
  const item = readDeviceLiveBkgSourceList(sn).find(({ id }) => id === sourceId);
  return (item?.sourceList ?? []).map(({ id, type }) => ({ sn, sourceType: type, sourceId: id }));
}

/** Lists the sources of a layer. A live background shows several, and every other layer one at most. */
export function listShownSources({ sn, source }: Pick<EditorLayer, 'sn' | 'source'>): ShownSource[] {
  const { sourceType, sourceId, sourceName } = source?.general ?? {};
  if (sourceType === undefined) return [];
  return sourceType === LayerSourceType.liveBKG
    ? listLiveBkgParts({ sn, source })
    : [{ sn, sourceType, sourceId, sourceName }];
}

/** Finds the screen that is a source. Its id is the one that it has on the layer's device. */
export const findSourceScreen = (
  { sn, sourceId }: OnDevice<Pick<SourceReference, 'sourceId'>>,
  screens: readonly ScreenRecord[],
) =>
  screens.find(
    ({ isSuperScreen, deviceList }) =>
      !isSuperScreen && deviceList.some((share) => share.sn === sn && share.screenInfo.screenId === sourceId),
  );

/** Collects these screens and all whose pictures can be seen on them, directly or within another. */
export function collectPgmPvwEchoIds(guids: readonly string[]): string[] {
  const { screenListModel } = useEditorStore.getState();
  const reached = new Set(guids);
  for (const guid of reached) {
    for (const source of readScreenLayers(guid).flatMap(listShownSources)) {
      const screen = isScreenSource(source.sourceType) ? findSourceScreen(source, screenListModel) : undefined;
      if (screen) reached.add(screen.guid);
    }
  }
  return [...reached];
}

/** Lists the devices whose preview streams show what can be seen on these screens. */
export const listEchoedDevices = (guids: readonly string[]): string[] => [
  ...new Set(
    collectPgmPvwEchoIds(guids)
      .flatMap((guid) => readScreenLayers(guid).flatMap(listShownSources))
      .filter(({ sourceType }) => !isScreenSource(sourceType) && !isPictureSourceType(sourceType))
      .map(({ sn, ...source }) => findPictureOrigin(sn, source).sn),
  ),
];
