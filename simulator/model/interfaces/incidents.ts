import * as v from 'valibot';
import { id } from '../../../web/veskos/api/contract/fields';
import { incident } from '../incident';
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
      setSignal(getInterface(device, interfaceId), signal, timing && toTiming(timing));
      reportInterfaces(step, device);
      runSourceBackup(step, device);
    },
  ),
};
