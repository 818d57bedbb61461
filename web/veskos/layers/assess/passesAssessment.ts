import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { deviceManager } from '../../device/core/DeviceManager';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { LayerResourceState } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import type { LayerOnDevice } from '../editorTypes';
import { setErrMsgVisible } from '../resourceNotices';

/** For the steps of a drag, which renew it. */
export const RESOURCE_OVER_TIPS_TIME = 1000;
export const RESOURCE_NOTICE_MS = 3000;

/** A device whose resources are not known counts as limited. */
const hasResourceLimits = (sn: string) =>
  deviceManager
    .getDeviceStoreByKey(sn, DeviceStoreKey.screenResources)
    ?.some(({ resources }) => resources.some(({ subcards }) => subcards.length > 0)) ?? true;

/** Reads the service's answer. A lack of resources is told on the layer's window, and a missing verdict as what it is. */
export function passesAssessment(
  reply: ServiceReply<Assessment>,
  { sn, layerIdObj }: LayerOnDevice,
  closeTimeMs = RESOURCE_NOTICE_MS,
): boolean {
  const { resourceStatus, output } = parseResourceAssessReply(reply, hasResourceLimits(sn));
  const target = { guid: layerIdObj.screenGuid, screenScene: layerIdObj.sceneType };
  if (resourceStatus === LayerResourceState.notOver) {
    setErrMsgVisible(undefined, target);
    return true;
  }
  if (isSuccess(reply)) {
    const msg = formatMessage({ id: getLayerResourceMessageKey(resourceStatus) });
    setErrMsgVisible({ msg, overResourceOutputs: output.map((id) => ({ sn, id })), closeTimeMs }, target);
  } else {
    tellRefusal(sn, reply);
  }
  return false;
}
