// What a layer shows of its source, and where. All pictures of screens agree on it.
import type { Rectangle } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import { LayerCopyType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import type { LayerCrop, LayerMask } from '../../foundation/types/layer';

/** The fields that decide on it. Devices leave out those that a kind of layer does not have, as presets do. */
interface ShownLayer {
  window: Rectangle;
  crop?: LayerCrop;
  mask?: LayerMask;
  general?: { flipType?: LayerCopyType };
}

/** Gives the part of the source that fills the window, from 0 to 1. A flipped one runs backwards. */
export function getShownPart({ crop, general }: Omit<ShownLayer, 'window'>): Rectangle {
  const isCropped = crop?.enable === OnOff.on && crop.widthRatio > 0 && crop.heightRatio > 0;
  const ratios = isCropped ? [crop.xRatio, crop.yRatio, crop.widthRatio, crop.heightRatio] : [];
  const [x = 0, y = 0, width = 1, height = 1] = ratios.map((ratio) => ratio / RATIO_SCALE);
  const flip = general?.flipType ?? LayerCopyType.normal;
  return {
    ...(flip & LayerCopyType.horizontal ? { x: x + width, width: -width } : { x, width }),
    ...(flip & LayerCopyType.vertical ? { y: y + height, height: -height } : { y, height }),
  };
}

/** Gives the part of the window that the mask leaves. */
export function getUnmasked({ window, mask }: Pick<ShownLayer, 'window' | 'mask'>): Rectangle {
  if (mask?.enable !== OnOff.on) return window;
  const across = (ratio: number) => (window.width * ratio) / RATIO_SCALE;
  const down = (ratio: number) => (window.height * ratio) / RATIO_SCALE;
  return {
    x: window.x + across(mask.leftRatio),
    y: window.y + down(mask.topRatio),
    width: Math.max(window.width - across(mask.leftRatio + mask.rightRatio), 0),
    height: Math.max(window.height - down(mask.topRatio + mask.buttomRatio), 0),
  };
}

/** Gives the place where a layer is seen, with the part of its source that is seen there. */
export function getShownPicture(layer: ShownLayer): { place: Rectangle; part: Rectangle } {
  const { window } = layer;
  const [place, whole] = [getUnmasked(layer), getShownPart(layer)];
  return {
    place,
    part: {
      x: whole.x + (whole.width * (place.x - window.x)) / window.width,
      y: whole.y + (whole.height * (place.y - window.y)) / window.height,
      width: (whole.width * place.width) / window.width,
      height: (whole.height * place.height) / window.height,
    },
  };
}
