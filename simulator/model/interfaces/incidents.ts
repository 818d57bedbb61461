import * as v from 'valibot';
import { id } from '../../../web/veskos/api/contract/fields';
import { SignalState } from '../../../web/veskos/foundation/enums/interface';
import { AlarmKind, AlarmLevel } from '../../../web/veskos/foundation/enums/monitoring';
import { incident } from '../incident';
import { raise } from '../led/alarms';
import { runSourceBackup } from '../system/runSourceBackup';
import { getInterface } from './lookups';
import { reportInterfaces } from './reportInterfaces';
import { setSignal } from './signal';
import { toTiming } from './timings';

export const INTERFACE_INCIDENTS = {
  /** A signal comes, goes or turns bad. Without a timing, the source sends what the EDID asks for. */
  signal: incident(
    v.object({
      interfaceId: id,
      signal: v.picklist(['good', 'none', 'overloaded', 'unstable']),
      timing: v.optional(v.object({ width: id, height: id, frame: v.number(), interlaced: v.optional(id) })),
    }),
    (step, device, { interfaceId, signal, timing }) => {
      const input = getInterface(device, interfaceId);
      const before = input.state;
      setSignal(input, signal, timing && toTiming(timing));
      reportInterfaces(step, device);
      runSourceBackup(step, device);
      // Only devices with a wall keep a log.
      const isLost = signal === 'none';
      const wasLost = before === SignalState.noSignal;
      if (device.cabinetList.length === 0 || isLost === wasLost) return;
      raise(step, device, { kind: AlarmKind.source, level: isLost ? AlarmLevel.error : AlarmLevel.normal, value: 0 });
    },
  ),
};
