import { isScreenSource } from '../../device/sources/sourceKinds';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findSourceScreen } from '../../layers/lookups/shownSources';
import { ScreenPicture } from '../screenList/ScreenPicture';

interface TilePictureProps {
  source: LibrarySource;
  /** Whether a picture of the gallery fills its place, cut where it has another shape. */
  isFilling?: boolean;
}

/** The picture of a source in the library. A screen is drawn as its layers, since few devices send its picture. */
export function TilePicture({ source, isFilling }: TilePictureProps) {
  const { sourceType } = source;
  const screen = useEditorStore(({ screenListModel }) =>
    isScreenSource(sourceType) ? findSourceScreen(source, screenListModel) : undefined,
  );
  if (!screen) return <SourcePicture {...source} isFilling={isFilling} />;
  return (
    <ScreenPicture screen={screen} region={sourceType === LayerSourceType.PVW ? RegionFlag.PVW : RegionFlag.PGM} />
  );
}
