import * as v from 'valibot';
import { ResourceCategory } from '../../../foundation/enums/source';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf } from '../fields';
import { KEY_TEXT, type Of, shapeOf } from '../records/shape';

const USE = shapeOf({ type: 0 as ResourceCategory, id: 0, name: '' });
export type ResourceUse = Of<typeof USE>;

/** What uses a resource or a name. An empty list means that the resource is unused or the name is free. */
const USES = shapeOf({ useList: [USE] });
export type ResourceUses = Of<typeof USES>;

const resourceType = v.enum(ResourceCategory);
const resoureId = v.union([id, v.pipe(v.string(), v.digits())]);

/**
 * Questions about what uses a resource or a name. The replies have one entry for each question, in the same order. The
 * service spells `resoureId` without its "c".
 */
export const RESOURCE_QUERY_ENDPOINTS = {
  'PUT system/auxiliary/query/resource-id': ofDevice({
    body: listOf({ resourceType, resoureId }),
    reply: returns<ResourceUses[]>([USES]),
  }),
  'PUT system/auxiliary/query/resource-name': ofDevice({
    body: listOf({ resourceType, resourceName: v.string() }),
    reply: returns<ResourceUses[]>([USES]),
  }),
  /** Asks what uses these resources. The replies are gathered by device. */
  'POST vexhub/system/auxiliary/query/resource-id': ofServiceViaDevice({
    body: listOf({ resourceType: v.union([resourceType, v.literal('interface')]), resoureId, sn: filledText }),
    reply: returns<{ sn: string; resource: ResourceUses[] }[]>([{ sn: KEY_TEXT, resource: [USES] }]),
  }),
} satisfies EndpointTable;
