import { toast } from '../../../kit/toast/toast';
import { isSuccess } from '../../api/client/serviceReply';
import { putSystemAuxiliaryQueryResourceName } from '../../api/endpoints/system';
import { isLinked } from '../../device/connectors/inputGroups';
import { ResourceCategory } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';

interface NamedResource {
  sn: string;
  type: ResourceCategory;
  name: string;
  /** The id of the resource that gets the name. A new one has none yet. */
  ownId?: number;
  /** The input that a crop belongs to. Shared inputs and those of the device have their own set of names. */
  input?: Partial<Pick<InterfaceRecord, 'linkInfo'>>;
}

/**
 * Asks a device whether another of its resources bears a name, and tells the operator if so. Without an answer the name
 * counts as free, since the device refuses what it cannot take.
 */
export async function isResourceNameDuplicated({ sn, type, name, ownId, input }: NamedResource): Promise<boolean> {
  const reply = await putSystemAuxiliaryQueryResourceName([{ resourceType: type, resourceName: name }], { sn });
  const bearers = isSuccess(reply) ? (reply.data ?? []).flatMap(({ useList }) => useList ?? []) : [];
  const crops = new Set(
    input &&
      readDeviceInterfaceList(sn)
        .filter((one) => isLinked(one) === isLinked(input))
        .flatMap((one) => (one.crops ?? []).map(({ cropId }) => cropId)),
  );
  const isTaken = bearers.some(
    (bearer) =>
      bearer.id !== ownId &&
      bearer.type === type &&
      (type !== ResourceCategory.cropSource || !input || crops.has(bearer.id)),
  );
  if (isTaken) toast.warning(formatMessage({ id: 'common-name-repeat-msg' }));
  return isTaken;
}
