import { ColorDepth, ColorSpace } from '../../../web/veskos/foundation/enums/colour';
import { ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { TimingCheckState, TimingField } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { BandwidthEstimate, Timing, TimingAxis } from '../../../web/veskos/foundation/types/timing';
import { refuse } from '../Refusal';
import { getCategory } from './lookups';
import { getPixelClockHz, isBroadcastSize, toThumbTiming } from './timings';

/** The format to estimate. What is missing is as the interface has it. */
interface Format {
  timing: Timing;
  colorSpace?: number;
  colorDepth?: number;
}

/** The pixel clock in megahertz that a connector carries at 8 bits and 4:4:4. */
const MAX_BANDWIDTH: Record<ConnectorCapacity, number> = {
  [ConnectorCapacity.SL]: 165,
  [ConnectorCapacity.DL]: 330,
  [ConnectorCapacity._4k]: 600,
  [ConnectorCapacity.invalid]: 0,
};

const SAMPLES_KEPT: Record<number, number> = { [ColorSpace.YCbCr422]: 2 / 3, [ColorSpace.YCbCr420]: 1 / 2 };

const RATE_SCALE = 100;
const RATES = [2400, 2500, 3000, 5000, 6000];
const LEAST_RATE_HZ = 23.98;
const MOST_RATE_HZ = 120;
const LEAST_SIDE = 64;
const MOST_SIDE = 8192;

/** The range of a field that the bandwidth sets no limit to. */
const ANY_VALUE: Range = [0, 65_535];

type Range = [min: number, max: number];

/** Tells what a format takes, and the room left for `tagName`: a `TimingField` or a field of the thumb timing. */
export function estimateBandwidth(
  record: InterfaceRecord,
  tagName: number | string,
  format: Format,
): BandwidthEstimate {
  const { timing } = format;
  const currentBandwidth = getBandwidth(record, format);
  const maxBandwidth = MAX_BANDWIDTH[record.auxiliaryInfo.connectorInfo.capacity];
  // How many times the picture would fit. An empty one fits any number of times.
  const room = currentBandwidth > 0 ? maxBandwidth / currentBandwidth : Number.MAX_SAFE_INTEGER;
  const max = Math.floor(Math.min(MOST_RATE_HZ, (timing.refresh || MOST_RATE_HZ) * room) * RATE_SCALE);
  const [tagValueMin, tagValueMax] = getRange(tagName, timing, room, max / RATE_SCALE);
  const isStandard = isBroadcastSize(toThumbTiming(timing)) || isComputerSizeSent(record, timing);
  return {
    interfaceId: record.interfaceId,
    tagName,
    state: isStandard ? TimingCheckState.standard : TimingCheckState.nonstandard,
    currentBandwidth,
    maxBandwidth,
    tagValueMin,
    tagValueMax,
    frame: { scale: RATE_SCALE, max, value: RATES.filter((rate) => rate <= max) },
  };
}

/** Whether a connector sends sizes of computers. SDI never does, and a multiviewer only at 60 Hz and up to 4K. */
function isComputerSizeSent(record: InterfaceRecord, { horizontal, refresh }: Timing): boolean {
  if (record.type === InterfaceType.SDI_12G) return false;
  return getCategory(record) !== InterfaceCategory.MVR || (refresh === 60 && horizontal.addTime <= 4096);
}

/** Refuses a format that the connector cannot carry. */
export function requireCarried(record: InterfaceRecord, format: Format): void {
  const { horizontal, vertical, refresh } = format.timing;
  if (!(horizontal.addTime && vertical.addTime && refresh)) refuse('the timing is empty');
  const { state, currentBandwidth, maxBandwidth } = estimateBandwidth(record, TimingField.refresh, format);
  if (state === TimingCheckState.nonstandard) refuse(`interface ${record.interfaceId} does not support the timing`);
  if (currentBandwidth > maxBandwidth) refuse(`the bandwidth of interface ${record.interfaceId} is exceeded`);
}

function getBandwidth(record: InterfaceRecord, format: Format): number {
  const { timing, colorSpace = record.colorSpace.actual, colorDepth = record.colorDepth.actual } = format;
  // A depth that follows the signal counts as 8 bits.
  const bits = colorDepth in ColorDepth ? colorDepth : ColorDepth.bit8;
  const hertz = (getPixelClockHz(timing) * (SAMPLES_KEPT[colorSpace] ?? 1) * bits) / ColorDepth.bit8;
  return Math.round(hertz / 1e4) / 100;
}

function getRange(tagName: number | string, { horizontal, vertical }: Timing, room: number, mostRateHz: number): Range {
  const growth = ({ totalTime }: TimingAxis) => Math.floor(totalTime * room) - totalTime;
  const activeRange = (axis: TimingAxis): Range => [LEAST_SIDE, Math.min(MOST_SIDE, axis.addTime + growth(axis))];
  const totalRange = (axis: TimingAxis): Range => [
    axis.addTime + axis.frontPorch + axis.sync,
    axis.totalTime + growth(axis),
  ];
  switch (tagName) {
    case 'width':
    case TimingField.horizontal_addTime:
      return activeRange(horizontal);
    case 'height':
    case TimingField.vertical_addTime:
      return activeRange(vertical);
    case TimingField.horizontal_totalTime:
      return totalRange(horizontal);
    case TimingField.vertical_totalTime:
      return totalRange(vertical);
    case 'frame':
    case TimingField.refresh:
      return [LEAST_RATE_HZ, mostRateHz];
    default:
      return ANY_VALUE;
  }
}
