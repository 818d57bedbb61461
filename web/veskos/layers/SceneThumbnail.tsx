import { useEffect, useRef } from 'react';
import { upright } from '../../common/geometry/rectangles';
import type { Rectangle, Size } from '../../common/geometry/shapes';
import { RATIO_SCALE } from '../api/contract/fields';
import { findPictureOrigin } from '../device/connectors/pictureOrigin';
import { findSourceStill, sourceStillsAtom, wantStills } from '../device/echo/sourceStills';
import { coversWindow, listDrawnLayers } from '../device/layerRules/drawnLayers';
import { getShownPicture } from '../device/layerRules/shownPicture';
import { usePictureUrl } from '../device/pictures/usePictureUrl';
import { findScreenByGuid } from '../device/screenRules/screenLookup';
import { isPictureSourceType } from '../device/sources/sourceKinds';
import { LayerTypeBit } from '../foundation/enums/deviceData';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../foundation/stores/useAtomValue';
import { useDeviceSection } from '../foundation/stores/useDeviceSection';
import type { LayerRecord, SourceReference } from '../foundation/types/layer';
import type { PhysicalSize } from '../foundation/types/screenRecord';
import { toPlaceStyle } from '../foundation/ui/toPlaceStyle';
import { useInView } from '../foundation/ui/useInView';
import { toCssColour } from '../foundation/utils/cssColours';
import { useEditorStore } from './layerEditorStore';
import { placeLiveBkgSources } from './liveBkg/placeLiveBkgSources';
import './sceneThumbnail.css';

export interface ThumbnailLayer {
  sn: string;
  layerId: number;
  zorder: number;
  layerIdObj: Pick<LayerRecord['layerIdObj'], 'type'>;
  enable?: OnOff;
  window: Rectangle;
  source: Pick<LayerRecord['source'], 'colorInfo'> & { general: SourceReference };
  crop?: LayerRecord['crop'];
  mask?: LayerRecord['mask'];
  general?: Partial<LayerRecord['general']>;
}

interface AreaProps {
  screen: Rectangle;
  layer: ThumbnailLayer;
  isInView: boolean;
}

/** A live background, drawn as what it shows on each output. */
function LiveBkgAreas({ screen, layer: { sn, source, window: whole }, isInView }: AreaProps) {
  // The places of the sources depend on their sizes.
  useDeviceSection(sn, DeviceStoreKey.interfaceList);
  useDeviceSection(sn, DeviceStoreKey.pictureList);
  useDeviceSection(sn, DeviceStoreKey.screenList);
  const items = useDeviceSection(sn, DeviceStoreKey.liveBkgSourceList);
  const item = items?.find(({ id }) => id === source.general.sourceId);
  const record = useEditorStore(({ screenListModel }) => findScreenByGuid(item?.screenGuid, screenListModel));
  if (!item || !record) return null;
  const origin = record.mosaic.window;
  return placeLiveBkgSources({ ...item, sn }, record).map(({ key, sn, source, window, part }, zorder) => {
    const place = { ...window, x: whole.x + window.x - origin.x, y: whole.y + window.y - origin.y };
    const shares = {
      xRatio: 0,
      yRatio: 0,
      widthRatio: part.width * RATIO_SCALE,
      heightRatio: part.height * RATIO_SCALE,
    };
    const layer = {
      sn,
      layerId: key,
      zorder,
      layerIdObj: { type: LayerTypeBit.normal },
      window: place,
      source: { general: source },
      crop: { enable: OnOff.on, ...shares },
    };
    return <LayerArea key={key} screen={screen} layer={layer} isInView={isInView} />;
  });
}

function LayerArea({ screen, layer, isInView }: AreaProps) {
  const { sn, source } = layer;
  const { sourceType, sourceId } = source.general;
  const { place, part } = getShownPicture(layer);
  const [isMirrored, isUpsideDown] = [part.width < 0, part.height < 0];
  const url = usePictureUrl(sn, isPictureSourceType(sourceType) ? sourceId : undefined);
  const colour = sourceType === LayerSourceType.solidColorBKG ? source.colorInfo : undefined;
  return (
    <span
      style={{
        ...toPlaceStyle(place, screen),
        scale: isMirrored || isUpsideDown ? `${isMirrored ? -1 : 1} ${isUpsideDown ? -1 : 1}` : undefined,
        // The hatch shows while the picture is not there.
        background: colour
          ? toCssColour(colour)
          : url && `${cutFromPicture({ src: url, width: 1, height: 1 }, upright(part))}, var(--no-picture)`,
      }}
    >
      {!colour && !url && isInView && (
        <SourceStill sn={sn} sourceType={sourceType} sourceId={sourceId} part={upright(part)} />
      )}
    </span>
  );
}

/**
 * The last known picture of a source. Without one it draws nothing, and the hatch is seen. It is a background, because
 * the browser composes each canvas by itself, and a hundred of those would slow every frame of the page down.
 */
function SourceStill({ sn, sourceType, sourceId, part }: SourceReference & { sn: string; part: Rectangle }) {
  const { sn: originSn } = findPictureOrigin(sn, { sourceType, sourceId });
  const stills = useAtomValue(sourceStillsAtom)[originSn];
  useEffect(() => wantStills(originSn), [originSn]);
  const found = stills && findSourceStill(sn, { sourceType, sourceId });
  if (!found) return undefined;
  const { still, frame } = found;
  const shown = {
    x: frame.x + frame.width * part.x,
    y: frame.y + frame.height * part.y,
    width: frame.width * part.width,
    height: frame.height * part.height,
  };
  return <span style={{ background: cutFromPicture({ ...still, src: still.image.src }, shown) }} />;
}

/** A background that shows one part of a picture in the whole element. */
function cutFromPicture({ src, width, height }: Size & { src: string }, frame: Rectangle): string {
  const place = (start: number, part: number, whole: number) => (part < whole ? (start / (whole - part)) * 100 : 0);
  const [x, y] = [place(frame.x, frame.width, width), place(frame.y, frame.height, height)];
  const size = `${(width / frame.width) * 100}% ${(height / frame.height) * 100}%`;
  return `url(${JSON.stringify(src)}) ${x}% ${y}% / ${size}`;
}

interface SceneThumbnailProps {
  screen: Rectangle;
  layers: readonly ThumbnailLayer[];
  physicalSize?: Pick<PhysicalSize, 'enable' | 'scale'>;
}

/**
 * A small picture of the layers on a screen, in the proportions of the screen. It fills its parent, which must have a
 * size of its own.
 */
export function SceneThumbnail({ screen, layers, physicalSize }: SceneThumbnailProps) {
  // The pixels of a screen with a physical size need not be square.
  const pixel = physicalSize?.enable ? physicalSize.scale : { width: 1, height: 1 };
  const ratio = (screen.width * pixel.width) / (screen.height * pixel.height);
  const element = useRef<HTMLSpanElement>(null);
  const isInView = useInView(element);
  // Texts are left out, as they would be too small to read.
  const shown = listDrawnLayers(layers).filter(coversWindow);
  return (
    <span className="scene-thumbnail" ref={element} aria-hidden>
      {ratio > 0 && (
        <span style={{ aspectRatio: ratio, width: `min(100cqw, 100cqh * ${ratio})` }}>
          {shown.map((layer) => {
            const Area = layer.source.general.sourceType === LayerSourceType.liveBKG ? LiveBkgAreas : LayerArea;
            return <Area key={`${layer.sn} ${layer.layerId}`} screen={screen} layer={layer} isInView={isInView} />;
          })}
        </span>
      )}
    </span>
  );
}
