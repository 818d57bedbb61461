import { getThemeToken } from '../../../../kit/theme/tokens';
import { findDevicePicture } from '../../../device/pictures/devicePictures';
import { isPictureSourceType } from '../../../device/sources/sourceKinds';
import { getStandInPicture, type StandInPicture } from '../../../device/sources/standInPicture';
import { findLivePicture } from '../../../inputs/live/livePictures';
import { COLOUR_NAMES, type Palette } from '../paint/Palette';
import { WHOLE } from '../paint/quads';
import { mapRect } from '../view/windowPlacement';
import { drawLabel } from './drawLabel';
import { getTextPicture } from './drawOsdText';
import { drawTitle } from './drawTitle';

const STAND_IN_SIZE_PX = 64;
/** More than a canvas shows at once. Names come and go all through a show. */
const MAX_KEPT_PICTURES = 1024;

export function createPalette(): Palette {
  const getStandIn = remember(drawStandIn);
  return {
    colours: getThemeToken(COLOUR_NAMES),
    getLabelPicture: remember(drawLabel),
    getTitlePicture: remember(drawTitle),
    getTextPicture,
    findSourcePicture(sn, source) {
      const gallery = isPictureSourceType(source.sourceType) ? findDevicePicture(sn, source.sourceId) : undefined;
      if (gallery?.bitmap) return { picture: gallery.bitmap, part: WHOLE, isStandIn: false };
      const live = findLivePicture(sn, source);
      if (!live?.video.videoWidth) {
        return {
          picture: getStandIn(getStandInPicture(sn, source)),
          part: WHOLE,
          isStandIn: true,
          isMissing: gallery?.isMissing,
        };
      }
      const { videoWidth: width, videoHeight: height } = live.video;
      const part = mapRect({ from: { x: 0, y: 0, width, height }, to: WHOLE }, live.frame);
      return { picture: live.video, part, isStandIn: false };
    },
  };
}

function remember<Wish, Result>(draw: (wish: Wish) => Result): (wish: Wish) => Result {
  const kept = new Map<string, Result>();
  return (wish) => {
    const key = JSON.stringify(wish);
    if (kept.size >= MAX_KEPT_PICTURES) kept.clear();
    const result = kept.get(key) ?? draw(wish);
    kept.set(key, result);
    return result;
  };
}

function drawStandIn({ from, to }: StandInPicture): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: STAND_IN_SIZE_PX, height: STAND_IN_SIZE_PX });
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return canvas;
  const gradient = context.createLinearGradient(0, 0, canvas.width, canvas.height);
  gradient.addColorStop(0, from);
  gradient.addColorStop(1, to);
  context.fillStyle = gradient;
  context.fillRect(0, 0, canvas.width, canvas.height);
  return canvas;
}
