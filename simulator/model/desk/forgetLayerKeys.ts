import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import type { DeviceState, ServiceState } from '../state';

/** Frees the keys of replaced layers after a cut or a preset. The console forgets these without asking. */
export function forgetLayerKeys(
  { desk }: ServiceState,
  device: DeviceState,
  isReplaced: (layer: { layerId: number; screenGuid: string }) => boolean,
): void {
  const kept = desk.keyPositions.filter(({ businessType, businessId, originId }) => {
    const [screenGuid = '', , sn] = originId.split('_');
    const isOfDevice = businessType === CommandCategory.layer && sn === device.baseInfo.sn;
    return !isOfDevice || !isReplaced({ layerId: Number(businessId), screenGuid });
  });
  if (kept.length < desk.keyPositions.length) desk.keyPositions = kept;
}
