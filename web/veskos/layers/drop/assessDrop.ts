import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { LayerResourceState } from '../../foundation/enums/source';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { assessCreation, assessSources } from '../assess/layerQuestions';
import type { ResourceErrorMessage } from '../resourceNotices';
import type { DropChange } from './planDrop';

/** Asks whether the source's device has the resources for the change. A signal stands for a drag that goes on. */
export function assessDrop(change: DropChange, signal?: AbortSignal): Promise<ServiceReply<Assessment>> {
  const { sn, sourceId, sourceType } = change.source;
  const device = { sn, signal, timeoutMs: EDIT_TIMEOUT_MS };
  if (change.kind === 'create') return assessCreation([change.entry], device, !signal);
  const source = { general: { sourceId, sourceType } };
  return assessSources([{ sn, layerId: change.layer.layerId, source }], device, !signal);
}

/**
 * Says which resources a change lacks. Gives nothing when the change fits, and nothing when the device has given no
 * verdict.
 */
export function describeLack(reply: ServiceReply<Assessment>, change: DropChange): ResourceErrorMessage | undefined {
  if (!isSuccess(reply)) return undefined;
  const { resourceStatus, output } = parseResourceAssessReply(reply);
  if (resourceStatus === LayerResourceState.notOver) return undefined;
  const { sn } = change.source;
  // On a screen of several devices another device may still have room, so this message names the device.
  const isOneOfSeveral = resourceStatus === LayerResourceState.isNumberOver && change.screen.snList.length > 1;
  const id = isOneOfSeveral ? 'layer-resouce-number-msg-device' : getLayerResourceMessageKey(resourceStatus);
  return {
    msg: formatMessage({ id }, { deviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn }),
    overResourceOutputs: output.map((interfaceId) => ({ sn, id: interfaceId })),
  };
}
