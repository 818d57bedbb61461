import * as v from 'valibot';
import { integer, onOff } from '../../web/veskos/api/contract/fields';
import { BENCH_INCIDENTS } from './bench/incidents';
import { DESK_INCIDENTS } from './desk/incidents';
import { reportBaseInfo, setStatus } from './deviceStatus';
import { incident } from './incident';
import { INTERFACE_INCIDENTS } from './interfaces/incidents';
import { reportLiveBkgList } from './interfaces/liveBackgrounds';
import { LAYER_INCIDENTS } from './layers/incidents';
import { LED_INCIDENTS } from './led/incidents';
import { NODE_INCIDENTS } from './nodes/incidents';
import { reportDeviceList } from './nodes/power';
import { PICTURE_INCIDENTS } from './pictures/incidents';
import { SCREEN_INCIDENTS } from './screens/incidents';
import { SYSTEM_INCIDENTS } from './system/incidents';

export const INCIDENTS = {
  ...NODE_INCIDENTS,
  ...DESK_INCIDENTS,
  ...BENCH_INCIDENTS,
  ...INTERFACE_INCIDENTS,
  ...LAYER_INCIDENTS,
  ...LED_INCIDENTS,
  ...PICTURE_INCIDENTS,
  ...SCREEN_INCIDENTS,
  ...SYSTEM_INCIDENTS,
  /** The device leaves the network or comes back, gets busy or free, or refuses more than it must from now on. */
  condition: incident(
    v.object({
      online: v.optional(onOff),
      status: v.optional(integer),
      subStatus: v.optional(v.array(integer)),
      isStrict: v.optional(v.boolean()),
    }),
    (step, device, { online, status, subStatus, isStrict }) => {
      if (isStrict !== undefined) device.isStrict = isStrict;
      if (online !== undefined) device.baseInfo.online = online;
      if (status === undefined) reportBaseInfo(step, device);
      else setStatus(step, device, status, subStatus);
      if (online) reportLiveBkgList(step, device);
      if (online !== undefined) reportDeviceList(step);
    },
  ),

  /** The device sends any report, true or not. */
  report: incident(v.object({ tag: integer, body: v.unknown() }), (step, device, { tag, body }) =>
    step.report(device, tag, body),
  ),
};

export type IncidentName = keyof typeof INCIDENTS;
export type IncidentDetails<Name extends IncidentName> = Parameters<(typeof INCIDENTS)[Name]>[2];
