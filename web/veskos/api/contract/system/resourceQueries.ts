import * as v from 'valibot';
import { ResourceCategory } from '../../../foundation/enums/source';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf } from '../fields';

export interface ResourceUse {
  type: ResourceCategory;
  id: number;
  name: string;
}

/** An empty list is an unused resource or a free name. */
export interface ResourceUses {
  useList: ResourceUse[];
}

const resourceType = v.enum(ResourceCategory);
const resoureId = v.union([id, v.pipe(v.string(), v.digits())]);

/** The replies have one entry for each question, in their order. The service spells the id without its "c". */
export const RESOURCE_QUERY_ENDPOINTS = {
  'PUT system/auxiliary/query/resource-id': ofDevice({
    body: listOf({ resourceType, resoureId }),
    reply: returns<ResourceUses[]>(),
  }),
  'PUT system/auxiliary/query/resource-name': ofDevice({
    body: listOf({ resourceType, resourceName: v.string() }),
    reply: returns<ResourceUses[]>(),
  }),
  /** The entries are gathered by device. */
  'POST vexhub/system/auxiliary/query/resource-id': ofServiceViaDevice({
    body: listOf({ resourceType: v.union([resourceType, v.literal('interface')]), resoureId, sn: filledText }),
    reply: returns<{ sn: string; resource: ResourceUses[] }[]>(),
  }),
} satisfies EndpointTable;
