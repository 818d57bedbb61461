import { SignalState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { GenlockSourceKind } from '../../../web/veskos/foundation/enums/synchronisation';
import type { Genlock, GenlockInfo } from '../../../web/veskos/foundation/types/deviceSettings';
import { findInterface, getInput } from '../interfaces/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

/** Changes some of the genlock settings, and reports these and the lock. */
export function setGenlock(step: Step, device: DeviceState, change: Partial<Genlock>): void {
  const { type, interfaceId } = Object.assign(device.genlockInfo.genlock, change);
  if (type === GenlockSourceKind.interface) getInput(device, interfaceId ?? -1);
  reportGenlock(step, device);
  step.report(device, DeviceReportTag.genlockStatusTag, { genlockStatus: getGenlockStatus(device) });
}

export function reportGenlock({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.genlockTag, device.genlockInfo);
}

/** The beat that comes in from outside. With a cable from the device's own output, it is the device's own. */
export function readExternalGenlock({ genlockInfo, bench }: DeviceState): GenlockInfo['extGenlock'] {
  const { extGenlock, genlock, genlockOut } = genlockInfo;
  if (!bench.cables.includes('genlock')) return extGenlock;
  return { frame: genlockOut ? genlock.frame : 0 };
}

/** Whether the device is locked, which it is while the chosen reference is there. */
export const getGenlockStatus = (device: DeviceState): OnOff => (hasReference(device) ? OnOff.on : OnOff.off);

function hasReference(device: DeviceState): boolean {
  const { genlock, extGenlock } = device.genlockInfo;
  switch (genlock.type) {
    case GenlockSourceKind.off:
      return false;
    case GenlockSourceKind.genlock:
      return extGenlock.frame > 0;
    case GenlockSourceKind.interface:
      return findInterface(device, genlock.interfaceId ?? -1)?.state === SignalState.haveSignal;
    default:
      return true;
  }
}
