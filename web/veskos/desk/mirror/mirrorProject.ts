/*
 * Keeps the model store and the worker told of the open project, once at the start and then
 * whenever its `identify` or name changes. Both get the same reduced record, or `undefined` when
 * no project is open. If one project gives way to another or to none, the panel is cleared first
 * and the new data follows in the same run of the subscriber.
 */
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { BizDataTag, ConsoleModelTag, DataChangeCommandTag } from '../../foundation/enums/messages';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { ProjectRecord } from '../../foundation/types/device';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { EMPTY_LISTS } from '../stores/modelTags';

/**
 * Sends the open project. Two changes are never merged: also when the next project opens at once, nothing of the old
 * one may stay on the keys.
 */
export function mirrorProject(bridge: ConsoleWorkerBridge): () => void {
  function send(project: ProjectRecord | undefined): void {
    const data = project && { identify: project.identify, name: project.name };
    useBizModelStore.getState().setter({ tag: ConsoleModelTag.engineCommonDataTag, data });
    bridge.sendBizData(BizDataTag.engineData, data);
  }
  send(useProjectDeviceStore.getState().project);

  return useProjectDeviceStore.subscribe(({ project }, { project: old }) => {
    // Changes to other fields of the project end here. A new name alone passes this line but not
    // the next condition, so the panel stays and only the data is sent again.
    if (project?.identify === old?.identify && project?.name === old?.name) return;
    // Must stay ahead of `send`: going from project A to B clears and then sends B, while opening
    // A when none was open clears nothing.
    if (old && old.identify !== project?.identify) clearPanelOnProjectClose(bridge);
    send(project);
  });
}

function clearPanelOnProjectClose(bridge: ConsoleWorkerBridge): void {
  bridge.sendDataChangeCommand(DataChangeCommandTag.clearPanelBusinessTag, undefined);
  bridge.sendDataChangeCommand(DataChangeCommandTag.clearDataChangeBodyDataTag, undefined);
  useConsoleConfigStore.setState({
    activeHabitConfig: undefined,
    selectPanelDeviceSn: undefined,
    signalType: LayerSourceTabLabel.InputSource,
  });
  useBizModelStore.setState(EMPTY_LISTS);
}
