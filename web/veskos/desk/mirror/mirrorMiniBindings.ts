import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { BizDataTag } from '../../foundation/enums/messages';
import { watchFields } from '../../foundation/stores/storeFields';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';

/**
 * Sends the worker the bindings of the small consoles. It needs them to let their keys pass, and to know where their
 * snapshots go.
 */
export function forwardMiniBindingConfigMap(bridge: ConsoleWorkerBridge): () => void {
  const send = () =>
    bridge.sendBizData(BizDataTag.miniBindingConfigMapTag, OrlanMiniControlModel.getState().miniBindingConfigMap);
  send();
  return watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], send);
}
