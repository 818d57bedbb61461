/*
 * Builds the set of colours and pictures from which the canvas is painted. A source is answered
 * with its gallery bitmap if there is one, else with its live video, else with the hatch, which is
 * drawn once per palette and shared. Labels and titles go through a store that belongs to the
 * palette, so a new palette draws them afresh.
 */
import { getThemeToken } from '../../../../kit/theme/tokens';
import { findDevicePicture } from '../../../device/pictures/devicePictures';
import { isPictureSourceType } from '../../../device/sources/sourceKinds';
import { findLivePicture } from '../../../inputs/live/livePictures';
import { findPictureObstacle } from '../../../inputs/live/VideoEchoManager';
import { COLOUR_NAMES, type Palette } from '../paint/Palette';
import { HATCH_GROUND, HATCH_SIDE_PX, WHOLE } from '../paint/quads';
import { mapRect } from '../view/windowPlacement';
import { drawLabel } from './drawLabel';
import { getTextPicture } from './drawOsdText';
import { drawTitle } from './drawTitle';

const HATCH_STEP_PX = 16;
const HATCH_LINE_PX = 6;
/** How many drawn texts are kept: more than a canvas shows at once. Names come and go all through a show. */
const MAX_KEPT_PICTURES = 1024;

export function createPalette(): Palette {
  const hatch = drawHatch();
  return {
    colours: getThemeToken(COLOUR_NAMES),
    getLabelPicture: remember(drawLabel),
    getTitlePicture: remember(drawTitle),
    getTextPicture,
    findSourcePicture(sn, source) {
      const gallery = isPictureSourceType(source.sourceType) ? findDevicePicture(sn, source.sourceId) : undefined;
      if (gallery?.bitmap) return { picture: gallery.bitmap, part: WHOLE, isStandIn: false };
      const live = findLivePicture(sn, source);
      // A video reports a width of 0 until its size is known, so it counts as having no picture
      // until then.
      if (!live?.video.videoWidth) {
        const obstacle = gallery ? undefined : findPictureObstacle(sn, source);
        return { picture: hatch, part: WHOLE, isStandIn: true, isMissing: gallery?.isMissing, obstacle };
      }
      const { videoWidth: width, videoHeight: height } = live.video;
      // The frame is in video pixels and the part is a share of WHOLE: a frame 960 wide in a video
      // of 1920 takes half its width.
      const part = mapRect({ from: { x: 0, y: 0, width, height }, to: WHOLE }, live.frame);
      return { picture: live.video, part, isStandIn: false };
    },
  };
}

/**
 * Keeps results by the JSON of the wish, so wishes with equal content share one picture. The pixel
 * ratio and the theme are not in the key: a kept picture stays as it was first drawn. A full store
 * is emptied at once.
 */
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

function drawHatch(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: HATCH_SIDE_PX, height: HATCH_SIDE_PX });
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return canvas;
  Object.assign(context, { fillStyle: HATCH_GROUND, strokeStyle: 'hsl(0 0% 29%)', lineWidth: HATCH_LINE_PX });
  context.fillRect(0, 0, HATCH_SIDE_PX, HATCH_SIDE_PX);
  // The lines run over the edges of the tile, so that they go on in the next one.
  for (let at = 0; at <= 2 * HATCH_SIDE_PX; at += HATCH_STEP_PX) {
    // Each line holds the points where x + y equals `at`. The pattern meets itself in the next
    // tile only while the side is a multiple of the step.
    context.moveTo(at + HATCH_LINE_PX, -HATCH_LINE_PX);
    context.lineTo(-HATCH_LINE_PX, at + HATCH_LINE_PX);
  }
  context.stroke();
  return canvas;
}
