import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { BizDataTag, DataChangeCommandTag } from '../../foundation/enums/messages';
import { watchFields } from '../../foundation/stores/storeFields';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';

/** The worker needs the bindings twice: to let a small console's keys pass, and to know where its snapshot goes. */
export function forwardMiniBindingConfigMap(bridge: ConsoleWorkerBridge): () => void {
  function send(): void {
    const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
    bridge.sendBizData(BizDataTag.miniBindingConfigMapTag, miniBindingConfigMap);
    bridge.sendDataChangeCommand(DataChangeCommandTag.setMiniBindingConfigMap, miniBindingConfigMap);
  }
  send();
  return watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], send);
}
