import { clamp } from '../../../common/clamp';
import { withoutBinaryNoise } from '../numberInput/rounding';

export interface SliderLimits {
  min: number;
  /** The end of the range. Without it values are not limited. */
  max?: number;
}

export interface Track {
  start: number;
  end: number;
}

/** The largest number of ticks. More of them would run together into a line. */
const MAX_TICKS = 101;

export function limitValue(value: number, { min, max }: SliderLimits): number {
  return max === undefined ? value : clamp(value, min, max);
}

/** Where the handle comes to rest: on the first mark within reach that is allowed, else within the limits. */
export function snapToMarks(value: number, marks: readonly number[], reach: number, limits: SliderLimits): number {
  const isWithinReach = (mark: number) => reach !== 0 && withoutBinaryNoise(Math.abs(mark - value)) <= reach;
  return marks.find((mark) => isWithinReach(mark) && limitValue(mark, limits) === mark) ?? limitValue(value, limits);
}

export function tickCount({ start, end }: Track, step: number | undefined): number {
  return clamp(Math.trunc(withoutBinaryNoise((end - start) / (step || 1))) + 1, 0, MAX_TICKS);
}

/** The backgrounds of the rail and of its filled part on a track that is longer than the allowed range. */
export function paintDisabledAreas(
  track: Track,
  allowed: Track,
  current: number,
  colors: { disabled: string; rail: string; accent: string },
  direction: 'right' | 'top',
): { rail: string; track: string } {
  const percentOf = (value: number, end: number) =>
    end > track.start ? clamp(((value - track.start) / (end - track.start)) * 100, 0, 100) : 0;
  const from = percentOf(allowed.start, track.end);
  const to = percentOf(allowed.end, track.end);
  const filledFrom = percentOf(allowed.start, current);
  const { disabled, rail, accent } = colors;
  return {
    rail: `linear-gradient(to ${direction}, ${disabled} ${from}%, ${rail} ${from}% ${to}%, ${disabled} ${to}%)`,
    track: `linear-gradient(to ${direction}, ${disabled} ${filledFrom}%, ${accent} ${filledFrom}%)`,
  };
}
