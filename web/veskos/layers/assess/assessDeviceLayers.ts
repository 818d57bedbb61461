import type { ServiceReply } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { AssessResultCode } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { AssessCheckResult } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { type LayerLook, toAssessLayer } from './caches/layerCache';
import { runLayerAssess } from './context/askPlugin';
import type { AssessableLayer } from './layerReading';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';

type ChangedLayer = AssessableLayer & LayerLook;

export const hasAssessPlugin = (sn: string) => AssessPluginRegistry.getInstance().getDevice(sn)?.pluginEnable ?? false;

interface LayerQuestion {
  sn: string;
  /** The name of the change in the log. */
  logContext: string;
  /** Is false at the steps of a drag that goes on, which are not logged in detail. */
  isFinal?: boolean;
  /** The layers as they would be. New ones have no id, and neither have copies. */
  layers: readonly ChangedLayer[];
  /** Puts the same question to the device service. */
  askService(): Promise<ServiceReply<Assessment>>;
}

/**
 * Asks whether a device has the resources for a change of its layers. Every edit comes through here. The plug-in
 * answers at once. While it is missing, still loading or failing, the device service is asked. Both answer in the same
 * form, so the operator reads the same words.
 */
export async function assessChange({
  sn,
  layers,
  askService,
  logContext,
  isFinal = true,
}: LayerQuestion): Promise<ServiceReply<Assessment>> {
  if (!hasAssessPlugin(sn)) return askService();
  const request = { sn, layers: layers.map(toAssessLayer), isFinalInteractionAssess: isFinal };
  const result = await runLayerAssess(request);
  if (result.code !== AssessResultCode.success) {
    const details = { sn, result, layers, logContext, isFinalInteractionAssess: isFinal };
    businessLogger.error('[资源评估插件] 图层评估失败', details);
    return askService();
  }
  const { state, interfaces } = result.data;
  return {
    code: ReplyCode.success,
    message: '',
    data: state === AssessCheckResult.pass ? [] : [{ state, interfaces }],
  };
}
