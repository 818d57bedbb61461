// Converts the timing of connectors in Split mode, which send two pictures side by side. Devices store the width of
// both pictures, and forms show that of one.
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { ThumbTiming, Timing } from '../../foundation/types/timing';
import type { TimedInterface } from './resolutions';

export interface BothTimings {
  thumbTiming: ThumbTiming;
  timing: Timing;
}

export const isSplitConnector = ({ auxiliaryInfo }: TimedInterface) =>
  auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.Split;

const scaleBlanking = (hBlank: number | undefined, factor: number) =>
  hBlank !== undefined && { hBlank: hBlank * factor };

const scaleThumb = (thumb: ThumbTiming, factor: number): ThumbTiming => ({
  ...thumb,
  width: thumb.width * factor,
  ...scaleBlanking(thumb.hBlank, factor),
});

function scaleTiming(timing: Timing, factor: number): Timing {
  const { addTime, frontPorch, sync, totalTime, syncPolarity } = timing.horizontal;
  const lengths = { addTime, frontPorch, sync, totalTime };
  const scaled = Object.fromEntries(Object.entries(lengths).map(([name, length]) => [name, length * factor]));
  return { ...timing, horizontal: { ...lengths, ...scaled, syncPolarity }, ...scaleBlanking(timing.hBlank, factor) };
}

const scale = ({ thumbTiming, timing }: BothTimings, factor: number): BothTimings => ({
  thumbTiming: scaleThumb(thumbTiming, factor),
  timing: scaleTiming(timing, factor),
});

/** Gives the timings as a form shows them. Those of connectors in other modes stay the same. */
export const halveTimingForSplit = (timings: BothTimings, connector: TimedInterface | undefined) =>
  connector && isSplitConnector(connector) ? scale(timings, 0.5) : timings;

/** Gives the timings as the device stores them. */
export const doubleTimingForSplit = (timings: BothTimings, connector: TimedInterface | undefined) =>
  connector && isSplitConnector(connector) ? scale(timings, 2) : timings;
