import { hasPart } from '../../../common/isEqual';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import type { Body } from '../../api/contract/index';
import { putInterfaceMosaicSource } from '../../api/endpoints/interfaceSources';
import { putSystemAuxiliaryAssessMosaicSource } from '../../api/endpoints/system';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { AssessCheckResult } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { listMergedSources } from './mergedCells';

type Request = Body<'PUT interface/mosaic-source'>;

/** Saves a merged source. Without inputs it is dissolved. Gives the failure, or nothing when it has worked. */
export async function saveMergedSource(sn: string, request: Request): Promise<Failure | undefined> {
  const { mosaicId, name, sources } = request;
  const cells = sources.map(({ interfaceId: id, position: pos }) => ({ id, pos }));
  const isSaved = () => {
    const merged = listMergedSources(readDeviceInterfaceList(sn)).find((one) => one.mosaicId === mosaicId);
    return sources.length === 0 ? !merged : merged?.sourceName === name && hasPart(merged.sources, cells);
  };
  const answer = putInterfaceMosaicSource(request, { sn });
  return confirmOnDevices([sn], DeviceStoreKey.interfaceList, answer, isSaved);
}

/**
 * Asks a device whether layers that show the source would lose their picture. Without an answer it gives the failure,
 * and never takes it for a yes.
 */
export async function assessMergedSource(sn: string, request: Request): Promise<Failure | 'fits' | 'exceeds'> {
  const reply = await putSystemAuxiliaryAssessMosaicSource(request, { sn });
  if (!isSuccess(reply)) return reply;
  return (reply.data ?? []).every(({ state }) => state === AssessCheckResult.pass) ? 'fits' : 'exceeds';
}
