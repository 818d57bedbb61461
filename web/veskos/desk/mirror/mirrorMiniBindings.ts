import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { BizDataTag, DataChangeCommandTag } from '../../foundation/enums/messages';
import { watchFields } from '../../foundation/stores/storeFields';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';

/**
 * Sends the worker the bindings of the small consoles. It needs them to let their keys pass, and to know where their
 * snapshots go.
 */
export function forwardMiniBindingConfigMap(bridge: ConsoleWorkerBridge): () => void {
  function send(): void {
    const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
    bridge.sendBizData(BizDataTag.miniBindingConfigMapTag, miniBindingConfigMap);
    bridge.sendDataChangeCommand(DataChangeCommandTag.setMiniBindingConfigMap, miniBindingConfigMap);
  }
  send();
  return watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], send);
}
