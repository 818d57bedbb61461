import type { Size } from '../../../web/common/geometry/shapes';
import { EdidTimingStandard, InterlaceMode } from '../../../web/veskos/foundation/enums/timing';
import type { ThumbTiming, Timing, TimingAxis } from '../../../web/veskos/foundation/types/timing';

type Blanking = [frontPorch: number, sync: number, backPorch: number];

/** The blanking of broadcast timings, by "width x height". */
const BROADCAST_BLANKING: Record<string, [horizontal: Blanking, vertical: Blanking]> = {
  '1280x720': [
    [110, 40, 220],
    [5, 5, 20],
  ],
  '1920x1080': [
    [88, 44, 148],
    [4, 5, 36],
  ],
  '2048x1080': [
    [44, 44, 64],
    [4, 5, 36],
  ],
  '3840x2160': [
    [176, 88, 296],
    [8, 10, 72],
  ],
  '4096x2160': [
    [88, 88, 128],
    [8, 10, 72],
  ],
};

const REDUCED_BLANKING: [Blanking, Blanking] = [
  [48, 32, 80],
  [3, 5, 23],
];

/** A timing that is asked for. Size and rate are enough. */
export type TimingWish = Size & Pick<ThumbTiming, 'frame'> & Partial<ThumbTiming>;

export const isBroadcastSize = ({ width, height }: Size) => `${width}x${height}` in BROADCAST_BLANKING;

export function toTiming(wish: TimingWish): Timing {
  const { width, height, frame, interlaced = InterlaceMode.LineByLine, hBlank = 0 } = wish;
  const [horizontal, vertical] = BROADCAST_BLANKING[`${width}x${height}`] ?? REDUCED_BLANKING;
  const line = toAxis(width, horizontal);
  // The forms send -1 or 0 where the operator has chosen no blanking.
  if (hBlank > 0) line.totalTime = width + Math.max(hBlank, line.frontPorch + line.sync);
  return {
    refresh: frame,
    interlaced,
    standardType: wish.standardType ?? (isBroadcastSize(wish) ? EdidTimingStandard.CEA : EdidTimingStandard.CVT_RBV1),
    horizontal: line,
    vertical: toAxis(height, vertical),
    hBlank: line.totalTime - width,
  };
}

export function toThumbTiming({ horizontal, vertical, refresh, interlaced, standardType }: Timing): ThumbTiming {
  const hBlank = horizontal.totalTime - horizontal.addTime;
  return { width: horizontal.addTime, height: vertical.addTime, frame: refresh, interlaced, standardType, hBlank };
}

/** The timing of an input without a signal. */
export const noTiming = (): Timing => ({
  refresh: 0,
  interlaced: InterlaceMode.LineByLine,
  standardType: EdidTimingStandard.NoStandard,
  horizontal: toAxis(0, [0, 0, 0]),
  vertical: toAxis(0, [0, 0, 0]),
});

/** The pixel clock. The rate of an interlaced timing counts fields, and a field has half the lines. */
export const getPixelClockHz = ({ horizontal, vertical, refresh, interlaced }: Timing) =>
  (horizontal.totalTime * vertical.totalTime * refresh) / (interlaced ? 2 : 1);

function toAxis(addTime: number, [frontPorch, sync, backPorch]: Blanking): TimingAxis {
  return { addTime, frontPorch, sync, syncPolarity: 1, totalTime: addTime + frontPorch + sync + backPorch };
}
