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

/** How long a notice stays during a drag. Each further step of the drag shows it anew. */
export const RESOURCE_OVER_TIPS_TIME = 1000;
export const RESOURCE_NOTICE_MS = 3000;

/** Says whether a device reports limits for its layers. A device whose resources are not known counts as limited. */
const hasResourceLimits = (sn: string) =>
  deviceManager
    .getDeviceStoreByKey(sn, DeviceStoreKey.screenResources)
    ?.some(({ resources }) => resources.some(({ subcards }) => subcards.length > 0)) ?? true;

/**
 * Says whether a change may go on after its assessment. An assessment is a question to the device, sent before the
 * change: are there enough resources for it? A lack is shown on the region of the screen. If the device has given no
 * verdict, the operator is told the reason for that.
 */
export function passesAssessment(
  reply: ServiceReply<Assessment>,
  { sn, layerIdObj }: LayerOnDevice,
  closeTimeMs = RESOURCE_NOTICE_MS,
): boolean {
  const { resourceStatus, output } = parseResourceAssessReply(reply, hasResourceLimits(sn));
  const isPassed = resourceStatus === LayerResourceState.notOver;
  if (!isSuccess(reply) && !isPassed) {
    tellRefusal(sn, reply);
    return false;
  }
  const target = { guid: layerIdObj.screenGuid, screenScene: layerIdObj.sceneType };
  const msg = formatMessage({ id: getLayerResourceMessageKey(resourceStatus) });
  const overResourceOutputs = output.map((id) => ({ sn, id }));
  setErrMsgVisible(isPassed ? undefined : { msg, overResourceOutputs, closeTimeMs }, target);
  return isPassed;
}
