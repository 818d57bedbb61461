import type { Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { isSplitConnector } from '../../device/timing/splitTiming';
import { TimingSelect } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ThumbTiming } from '../../foundation/types/timing';
import { formatHertz, formatSize } from '../../foundation/utils/formatTiming';
import type { Outputs } from '../mosaic/changeOutputs';

const RESOLUTION_FIELDS = ['width', 'height', 'interlaced', 'standardType'] as const;

/** Gives the size of a connector as a text. In Split mode the device keeps the width of both halves. */
export const formatConnectorSize = ({ width, height }: Size, isSplit: boolean) =>
  isSplit ? `2 × ${formatSize({ width: width / 2, height })}` : formatSize({ width, height });

function getOutputTimingMixedState(timings: readonly ThumbTiming[]) {
  const differs = (field: keyof ThumbTiming) => new Set(timings.map((timing) => timing[field])).size > 1;
  return { resolutionMixed: RESOLUTION_FIELDS.some(differs), frameMixed: differs('frame') };
}

/**
 * Whether outputs that should agree send different timings. The porches and polarities count where they were set: for a
 * standard timing, each model may have its own.
 */
export function isOutputTimingMixed(interfaces: readonly InterfaceRecord[]): boolean {
  const { resolutionMixed, frameMixed } = getOutputTimingMixedState(interfaces.map((one) => one.presetThumbTiming));
  const [first, ...others] = interfaces;
  const isSetInFull = interfaces.some(({ timingSelect }) => timingSelect.select === TimingSelect.presetTiming);
  const differs = ({ presetTiming: { horizontal, vertical } }: InterfaceRecord) =>
    !isEqual([horizontal, vertical], [first?.presetTiming.horizontal, first?.presetTiming.vertical]);
  return resolutionMixed || frameMixed || (isSetInFull && others.some(differs));
}

/** What the outputs of a screen are set to, or that they disagree. Nothing while none of their interfaces is known. */
export function describeOutputTiming(outputs: Outputs): { resolution: string; frameRate: string } | undefined {
  const interfaces = outputs.flatMap(({ sn, interfaceId }) =>
    readDeviceInterfaceList(sn).filter((record) => record.interfaceId === interfaceId && record.presetThumbTiming),
  );
  const [first] = interfaces;
  if (!first) return undefined;
  const timing = first.presetThumbTiming;
  const { resolutionMixed, frameMixed } = getOutputTimingMixedState(interfaces.map((one) => one.presetThumbTiming));
  const mixed = formatMessage({ id: 'multiple-values' });
  const scan = timing.interlaced ? 'i' : '';
  return {
    resolution: resolutionMixed ? mixed : `${formatConnectorSize(timing, isSplitConnector(first))}${scan}`,
    frameRate: frameMixed ? mixed : formatHertz(timing.frame),
  };
}
