import type { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { refuse } from '../Refusal';
import { findScreenOfOutput } from '../screens/lookups';
import type { DeviceState } from '../state';
import { requireCarried } from './bandwidth';
import { setPresetTiming } from './signal';

/** Sets a timing in place of an imported EDID. An output of a screen is refused: the screen depends on its size. */
export function chooseTiming(device: DeviceState, record: InterfaceRecord, timing: Timing, select: TimingSelect): void {
  const screen = findScreenOfOutput(device, record.interfaceId);
  if (screen) refuse(`output ${record.interfaceId} is in use by screen ${screen.name}`);
  requireCarried(record, { timing });
  setPresetTiming(record, timing);
  record.timingSelect = { select };
  delete device.edidFiles[record.interfaceId];
}
