import * as v from 'valibot';
import { LayerSourceType } from '../../../foundation/enums/source';
import { id, listOf } from '../fields';

export const sourceReference = v.object({ sourceId: id, sourceType: v.enum(LayerSourceType) });

/** Makes the body of most layer requests, with one entry for each layer of one device. */
export const perLayer = <const Entries extends v.ObjectEntries>(entries: Entries) =>
  listOf({ layerId: id, sn: v.optional(v.string()), ...entries });
