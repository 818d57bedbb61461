/*
 * Answers where resources are used and which resources bear a name. Each entry of a request gets
 * its own list of uses, in the order asked. The vexhub request spans several devices and therefore
 * groups its answers by serial number.
 */
import type { RESOURCE_QUERY_ENDPOINTS } from '../../../web/veskos/api/contract/system/resourceQueries';
import { ResourceCategory } from '../../../web/veskos/foundation/enums/source';
import { requireOnline } from '../deviceStatus';
import { evenWhileBusy, type Handlers } from '../handler';
import { listBearersOfName, listUses } from './resourceUses';

export const queryHandlers: Handlers<typeof RESOURCE_QUERY_ENDPOINTS> = {
  'PUT system/auxiliary/query/resource-id': evenWhileBusy(({ device, body }) =>
    body.map(({ resourceType, resoureId }) => ({ useList: listUses(device, resourceType, Number(resoureId)) })),
  ),

  'PUT system/auxiliary/query/resource-name': evenWhileBusy(({ state, device, body }) =>
    body.map(({ resourceType, resourceName }) => ({
      useList: listBearersOfName(state, device, resourceType, resourceName),
    })),
  ),

  'POST vexhub/system/auxiliary/query/resource-id': ({ body, getDevice }) =>
    [...new Set(body.map(({ sn }) => sn))].map((sn) => {
      // Each serial number is handled once, in the order of its first mention, so entries for A, B
      // and A give two groups.
      const device = requireOnline(getDevice(sn));
      const resource = body
        .filter((entry) => entry.sn === sn)
        .map(({ resourceType, resoureId }) => {
          // This request may say "interface" without a direction, which is mapped to the category
          // that covers inputs and outputs alike.
          const category = resourceType === 'interface' ? ResourceCategory.inputOutputInterface : resourceType;
          return { useList: listUses(device, category, Number(resoureId)) };
        });
      return { sn, resource };
    }),
};
