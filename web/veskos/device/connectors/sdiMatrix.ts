// Which inputs the SDI matrix of a device can pass on to its outputs.

import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { SignalState } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isInputConnector } from './connectorDirection';
import { isLinked } from './inputGroups';

/** Whether an input can feed the matrix: it is plugged into the device itself, and works. */
export const canFeedSdiMatrix = (record: InterfaceRecord) =>
  isInputConnector(record) &&
  record.auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.main &&
  !isLinked(record);

/** The sizes with a standard by SMPTE. Monitors with an SDI input show no others. */
const SMPTE_SIZES = ['1280x720', '1920x1080', '2048x1080', '3840x2160', '4096x2160'];
const SMPTE_RATES = [24, 25, 30, 48, 50, 60];
/** By how much a rate may differ. Those of American television are a thousandth lower, and some devices round them. */
const RATE_TOLERANCE = 0.002;

/** Says why an input does not arrive at the monitor of an SDI output. */
export function findSdiFault({ state, actualThumbTiming }: InterfaceRecord): 'offline' | 'notStandard' | undefined {
  if (state === SignalState.noSignal || state === SignalState.disabled) return 'offline';
  const { width = 0, height = 0, frame = 0 } = actualThumbTiming ?? {};
  const isRate = SMPTE_RATES.some((rate) => Math.abs(rate - frame) <= rate * RATE_TOLERANCE);
  return SMPTE_SIZES.includes(`${width}x${height}`) && isRate ? undefined : 'notStandard';
}
