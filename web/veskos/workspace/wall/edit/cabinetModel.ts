import { toast } from '../../../../kit/toast/toast';
import { changeOrTell } from '../../../api/changes/changeOrTell';
import { readAnswer, sendOnce } from '../../../api/changes/confirmChange';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import {
  getCabinetBcpResidualSpace,
  getPacketList,
  postCabinetSize,
  putCabinetBcpUpgrade,
} from '../../../api/endpoints/topology';
import { lastingDevice } from '../../../api/stores/terms';
import { CabinetLibraryKind } from '../../../foundation/enums/device';
import { formatMessage } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import type { CabinetLibraryEntry } from '../../../foundation/types/cabinet';
import type { OnDevice } from '../../../foundation/types/deviceKey';
import { type DeviceCabinet, toCabinetTargets } from '../../../screens/led/cabinetSettings';
import { untilCabinetsAreDone } from '../../../screens/led/untilCabinetsAreDone';
import { mayChangeWall } from './mayChangeWall';
import { listHanging } from './wallEdits';

/** The entries of the cabinet library on all devices, which say what cabinets can become. @owner view */
export const cabinetModelsAtom = createAtom<readonly OnDevice<CabinetLibraryEntry>[]>('cabinet-models', []);

export async function loadCabinetModels(): Promise<void> {
  const reply = await getPacketList();
  if (isSuccess(reply)) cabinetModelsAtom.set(reply.data ?? []);
}

/**
 * Makes cabinets those of a library entry of their device. A virtual one gives its size only. The request names the
 * cabinets, because others of the same model may be on air.
 */
export async function changeCabinetModel(
  entry: OnDevice<CabinetLibraryEntry>,
  cabinets: readonly Pick<DeviceCabinet, 'sn' | 'cabinetID'>[],
  wallGuid: string,
): Promise<void> {
  const { sn, id, type, size, width, height } = entry;
  if (type === CabinetLibraryKind.VIRTUAL && width && height) {
    const list = toCabinetTargets(cabinets);
    if (!(await changeOrTell(sn, () => postCabinetSize({ width, height, list })))) return;
    // The reports tell the new size of the places only, and not that of the cabinets.
    await Promise.all(list.map((entry) => untilCabinetsAreDone(entry.sn)));
    return;
  }
  const device = lastingDevice(sn);
  const space = await getCabinetBcpResidualSpace(device);
  if (!device.isStillMeant()) return;
  if (isSuccess(space) && space.data < size) {
    toast.error(formatMessage({ id: 'cabinet-pack-import-space-1' }));
    return;
  }
  const chosen = cabinets.flatMap((cabinet) => (cabinet.sn === sn ? cabinet.cabinetID : []));
  // The wall may be on air.
  if (!(await mayChangeWall({ guid: wallGuid, sn }, describeChange(entry, chosen.length)))) return;
  const cabinetIDs = [...(listHanging(wallGuid, new Map([[sn, chosen]])).get(sn) ?? [])];
  if (cabinetIDs.length === 0) return;
  const request = putCabinetBcpUpgrade({ ids: [id], cabinetIDs }, device);
  const failure = await sendOnce(request);
  if (failure) {
    tellRefusal(sn, failure);
    if (failure.isInDoubt) await untilCabinetsAreDone(sn);
    return;
  }
  const failNum = (await readAnswer(request))?.failedCabinetIDs.length ?? 0;
  const successNum = cabinetIDs.length - failNum;
  const outcome = formatMessage({ id: 'cabinet-upgrade-info' }, { successNum, failNum });
  if (failNum > 0) toast.error(outcome);
  else toast.success(outcome);
  // No report tells the new model.
  await untilCabinetsAreDone(sn);
}

const describeChange = (entry: CabinetLibraryEntry, num: number) => ({
  title: formatMessage({ id: 'wall-change-model' }),
  question: [
    formatMessage({ id: 'cabinet-upgrade-info-start' }),
    nameCabinetModel(entry),
    formatMessage({ id: 'cabinet-upgrade-info-end' }),
  ].join(''),
  names: [formatMessage({ id: 'box-maintain-select-data' }, { num })],
});

export const nameCabinetModel = ({ name, version }: CabinetLibraryEntry) => `${name} ${version}`.trim();
