import { clamp } from '../../../common/clamp';
import { bottomOf, getBoundingRect, rightOf } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { LayerCopyType } from '../../foundation/enums/layer';
import type { LayerSourceType } from '../../foundation/enums/source';
import type { LayerWindowEntry } from '../geometry/layerWindow';
import { usesPicturePrefix } from '../sources/sourceKinds';

const COPY_OFFSET_PX = 40;

interface Original extends LayerWindowEntry {
  layerIdObj: { type: LayerTypeBit };
  source: { general: { sourceType: LayerSourceType } };
  general?: { flipType?: LayerCopyType };
}

interface Copying {
  selectLayersModel: readonly Original[];
  namePrefix: string;
  picturePrefix: string;
  setFlipType: LayerCopyType;
}

/** An entry of a copy request. `layerId` names the original. */
export interface LayerCopyEntry extends LayerWindowEntry {
  flipType: number;
  namePrefix: string;
}

/** Makes copies that lie mirrored about the vertical centre line of the screen. */
export function buildMirroredLayers({ screenX, screenW, ...copying }: Copying & { screenX: number; screenW: number }) {
  return buildCopies(copying, (window) => ({ ...window, x: 2 * screenX + screenW - window.x - window.width }));
}

/** Makes copies that lie a little beside their originals, all by the same step, as far as the room allows one. */
export function buildOffsetLayers({ room, ...copying }: Copying & { room: Rectangle }) {
  const box = getBoundingRect(copying.selectLayersModel.map(({ window }) => window));
  const across = findStep(box.x - room.x, rightOf(room) - rightOf(box));
  const down = findStep(box.y - room.y, bottomOf(room) - bottomOf(box));
  return buildCopies(copying, (window) => ({ ...window, x: window.x + across, y: window.y + down }));
}

/** Gives the step along one axis. It goes forwards, unless there is more room backwards. */
function findStep(roomBeforePx: number, roomAfterPx: number): number {
  const usable = (roomPx: number) => clamp(roomPx, 0, COPY_OFFSET_PX);
  return usable(roomBeforePx) > usable(roomAfterPx) ? -usable(roomBeforePx) : usable(roomAfterPx);
}

function buildCopies(copying: Copying, place: (window: Rectangle) => Rectangle): LayerCopyEntry[] {
  const { selectLayersModel, namePrefix, picturePrefix, setFlipType } = copying;
  return selectLayersModel.flatMap(({ sn, layerId, layerIdObj, source, general, window }) => {
    if (general?.flipType === undefined) return [];
    const prefix = usesPicturePrefix(source.general.sourceType, layerIdObj.type) ? picturePrefix : namePrefix;
    return { sn, layerId, flipType: general.flipType ^ setFlipType, window: place(window), namePrefix: `${prefix} ` };
  });
}

interface CopiedLayer {
  layerId?: number;
  window?: Partial<Rectangle>;
  general?: { resource?: number; capacity?: number; flipType?: number };
}

/** Makes the record of a copied layer. Only its device knows which resources it takes. */
export const toCopiedLayerRecord = <Layer extends CopiedLayer>(
  layer: Layer,
  { window = layer.window, flipType = layer.general?.flipType }: Pick<CopiedLayer, 'window'> & { flipType?: number },
  newLayerId: number,
): Layer => ({ ...layer, layerId: newLayerId, window, general: { ...layer.general, resource: 0, flipType } });
