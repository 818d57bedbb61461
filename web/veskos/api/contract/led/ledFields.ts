import * as v from 'valibot';
import { filledText, id, listOf } from '../fields';

export const ids = v.array(id);
export const pixels = v.pipe(id, v.minValue(1));

// Selections of cabinets: all cabinets of whole screens, and for each device single cabinets, those on some ports and
// those on some canvases. The two forms below differ in one letter, which the service insists on.

export const cabinetSelection = {
  guidList: v.optional(v.array(v.string())),
  list: listOf({ sn: filledText, cabinetIDs: ids, netportIDs: ids, canvasIDs: ids }),
};

export const topologySelection = {
  guidList: v.optional(v.array(v.string())),
  list: listOf({ sn: filledText, cabinetIDs: ids, netPortIDs: ids, canvasIDs: ids }),
};

export type CabinetSelection = v.InferInput<v.ObjectSchema<typeof cabinetSelection, undefined>>;
export type TopologySelection = v.InferInput<v.ObjectSchema<typeof topologySelection, undefined>>;
