import * as v from 'valibot';
import { id } from '../fields';

/**
 * Makes the fields of a request about a whole device. The headers name the device, and its node id is sent as well
 * where the caller knows it.
 */
export const ofNode = <const Entries extends v.ObjectEntries>(entries: Entries) =>
  v.object({ nodeId: v.optional(id), ...entries });

export const nodeQuery = ofNode({});

export const ofCard = <const Entries extends v.ObjectEntries>(entries: Entries) =>
  v.object({ slotId: id, modelId: id, ...entries });

export const serialNumbers = v.array(v.string());
