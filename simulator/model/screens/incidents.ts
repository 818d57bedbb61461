import * as v from 'valibot';
import { integer } from '../../../web/veskos/api/contract/fields';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import { incident } from '../incident';
import { withChanges } from '../withChanges';
import { getScreenByGuid } from './lookups';
import { reportScreens } from './screenRecords';

export const SCREEN_INCIDENTS = {
  /** The device refuses any change to its screens for this reason from now on. Without a reason it judges again. */
  screenVerdict: incident(v.object({ state: v.optional(v.enum(AssessCheckResult)) }), (_step, device, { state }) => {
    device.screenVerdict = state;
  }),

  /** Somebody changes the blending or the bezels at the device itself, and there alone. */
  screenEdges: incident(
    v.object({
      guid: v.string(),
      edge: v.optional(v.record(v.string(), integer)),
      edgeFusion: v.optional(v.record(v.string(), integer)),
    }),
    (step, device, { guid, ...changes }) => {
      const screen = getScreenByGuid(device, guid);
      screen.edge = withChanges(screen.edge, changes.edge);
      screen.edgeFusion = withChanges(screen.edgeFusion, changes.edgeFusion);
      const { edge, edgeFusion } = screen;
      if (changes.edge) reportScreens(step, device, DeviceReportTag.screenEdgeTag, [screen], () => ({ edge }));
      if (changes.edgeFusion) {
        reportScreens(step, device, DeviceReportTag.screenEdgeFusionModeTag, [screen], () => edgeFusion);
      }
    },
  ),

  /** Somebody adjusts the picture at the device itself. A screen of several devices then looks uneven. */
  screenPicture: incident(
    v.object({ guid: v.string(), imageQuality: v.record(v.string(), integer) }),
    (step, device, { guid, imageQuality }) => {
      const screen = getScreenByGuid(device, guid);
      screen.imageQuality = withChanges(screen.imageQuality, imageQuality);
      const tell = () => ({ imageQuality: screen.imageQuality });
      reportScreens(step, device, DeviceReportTag.screenImageQualityTag, [screen], tell);
    },
  ),
};
