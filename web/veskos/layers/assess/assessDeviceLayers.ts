import type { ServiceReply } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import type { ResourceVerdict } from '../../device/resources/resourceVerdict';
import { AssessResultCode } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { AssessCheckResult, LayerResourceState } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { type LayerLook, toAssessLayers } from './caches/layerCache';
import { LayerAssessRuntime } from './LayerAssessRuntime';
import type { AssessableLayer } from './layerReading';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';

interface AssessOutcome extends ResourceVerdict {
  /** Set when the plug-in gave no verdict. The change then counts as too much, because nothing may overload on air. */
  isFailure?: true;
}

export interface AssessOptions {
  /** The name of the change in the log. */
  logContext?: string;
  /** Marks the last assessment of a gesture, which alone is logged in detail. */
  isFinalInteractionAssess?: boolean;
}

type ChangedLayer = AssessableLayer & LayerLook;

/** Asks the plug-in of a device whether these layers fit. They are given as they would be after the change. */
async function assessDeviceLayers(
  sn: string,
  layers: readonly ChangedLayer[],
  { logContext = 'assess-layer', isFinalInteractionAssess = false }: AssessOptions = {},
): Promise<AssessOutcome> {
  const request = { sn, layers: toAssessLayers(layers), isFinalInteractionAssess };
  const result = await LayerAssessRuntime.getInstance().assessLayer(request);
  if (result.code !== AssessResultCode.success) {
    const details = { sn, result, layers, logContext, isFinalInteractionAssess };
    businessLogger.error('[资源评估插件] 图层评估失败', details);
    return { resourceStatus: LayerResourceState.isResourceOver, output: [], isFailure: true };
  }
  const { state, interfaces } = result.data;
  // The two enumerations have the same numbers.
  const resourceStatus = state as number as LayerResourceState;
  return { resourceStatus, output: interfaces.map(({ interfaceId }) => interfaceId) };
}

export const hasAssessPlugin = (sn: string) => AssessPluginRegistry.getInstance().getDevice(sn)?.pluginEnable ?? false;

export interface LayerQuestion extends AssessOptions {
  sn: string;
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
  ...options
}: LayerQuestion): Promise<ServiceReply<Assessment>> {
  if (!hasAssessPlugin(sn)) return askService();
  const { isFailure, resourceStatus, output } = await assessDeviceLayers(sn, layers, options);
  if (isFailure) return askService();
  const state = resourceStatus as number as AssessCheckResult;
  const verdict = { state, interfaces: output.map((interfaceId) => ({ interfaceId })) };
  return { code: ReplyCode.success, message: '', data: state === AssessCheckResult.pass ? [] : [verdict] };
}
