import { toast } from '../../../../kit/toast/toast';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import {
  getCabinetBcpResidualSpace,
  getPacketList,
  postCabinetSize,
  putCabinetBcpUpgrade,
} from '../../../api/endpoints/topology';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { formatMessage } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import type { CabinetLibraryEntry } from '../../../foundation/types/cabinet';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import { type DeviceCabinet, toCabinetTargets } from '../../../screens/led/cabinetSettings';

/** The entries of the cabinet library on all devices, which say what cabinets can become. */
export const cabinetModelsAtom = createAtom<readonly OnDevice<CabinetLibraryEntry>[]>('cabinet-models', []);

export async function loadCabinetModels(): Promise<void> {
  const reply = await getPacketList();
  if (isSuccess(reply)) cabinetModelsAtom.set(reply.data ?? []);
}

/**
 * Makes cabinets those of a library entry. A virtual one gives its size only. Any other entry goes into the cabinets
 * themselves, and those that it is not made for refuse it.
 */
export async function changeCabinetModel(
  entry: OnDevice<CabinetLibraryEntry>,
  cabinets: readonly Pick<DeviceCabinet, 'sn' | 'cabinetID'>[],
): Promise<void> {
  const { sn, id, type, size, width, height } = entry;
  if (type === CabinetLibraryKind.VIRTUAL && width && height) {
    const reply = await postCabinetSize({ width, height, list: toCabinetTargets(cabinets) });
    if (!isSuccess(reply)) tellRefusal(sn, reply);
    return;
  }
  const space = await getCabinetBcpResidualSpace({ sn });
  if (isSuccess(space) && space.data < size) {
    toast.error(formatMessage({ id: 'cabinet-pack-import-space-1' }));
    return;
  }
  const cabinetIDs = cabinets.filter((cabinet) => cabinet.sn === sn).map(({ cabinetID }) => cabinetID);
  const reply = await putCabinetBcpUpgrade({ ids: [id], cabinetIDs }, { sn });
  if (!isSuccess(reply)) {
    tellRefusal(sn, reply);
    return;
  }
  const failNum = reply.data?.failedCabinetIDs.length ?? 0;
  const outcome = formatMessage({ id: 'cabinet-upgrade-info' }, { successNum: cabinetIDs.length - failNum, failNum });
  if (failNum > 0) toast.error(outcome);
  else toast.success(outcome);
}

export const nameCabinetModel = ({ name, version }: CabinetLibraryEntry) => `${name} ${version}`.trim();
