import { DataChangeCommandTag as Page } from '../foundation/enums/messages';
import { DeviceReportTag as Report } from '../foundation/enums/reportTags';
import type { CommandEvents } from '../worker/commandBase';
import type { DataChangeReportTag } from './binding/tables';
import type { DataChangeManager, ManagerCommand } from './DataChangeManager';
import type { DataChangePayloads, PageCommandTag } from './dataChangeCommands';
import * as functions from './handlers/functions';
import * as inputs from './handlers/inputs';
import * as layers from './handlers/layers';
import * as presets from './handlers/presets';
import * as project from './handlers/project';
import type { Reporter } from './handlers/reporter';
import * as screenReports from './handlers/screenReports';
import * as screens from './handlers/screens';
import { dropKeysOfCut } from './keyBindings/clearBindings';
import { awaitLayerTag, layerMadeTag } from './keyBindings/newLayerKeys';

type PageHandler<Payload> = (manager: DataChangeManager, payload: Payload) => void;
/** What the manager does on a report. Each handler states the form of its own body. */
type ReportHandler = (manager: DataChangeManager, body: never, reporter: Reporter) => void;

const PAGE_COMMANDS: { [Tag in PageCommandTag]: PageHandler<DataChangePayloads[Tag]> } = {
  [Page.initDataChangeTag]: project.initDataChange,
  [Page.clearPanelBusinessTag]: project.clearPanelBusinessData,
  [Page.rePutDataChangeTag]: project.rePutDataChangeTag,
  [Page.miniConsoleReady]: project.rePutDataChangeTag,
  [Page.clearDataChangeBodyDataTag]: project.clearDataChangeBodyData,
  [Page.setIsClearConsoleData]: project.setIsClearConsoleData,

  [Page.activeScreenTag]: screens.updateActivedScreen,
  [Page.selectScreenTag]: screens.selectScreen,
  [Page.deleteScreenTag]: screens.deleteScreen,
  [Page.createEmptyScreenTag]: screens.createEmptyScreenTag,
  [Page.mvrModeChangeTag]: screens.mvrModeChangeTag,

  [Page.selectLayerTag]: layers.selectLayerTag,

  [Page.deletedLayersTag]: layers.takeOffKeys,
  [Page.layersCutTag]: dropKeysOfCut,
  [Page.awaitLayerTag]: awaitLayerTag,
  [Page.layerMadeTag]: layerMadeTag,

  [Page.changeDeviceTag]: inputs.changeDeviceTag,
  [Page.changeSignalTypeTag]: inputs.changeSignalTypeTag,
  [Page.isSelected13Select8MvrInterfaceTag]: inputs.isSelected13Select8MvrInterfaceTag,

  [Page.appendSceneBindDataTag]: presets.appendSceneBindDataTag,
  [Page.deletedPresetsTag]: presets.deletePresets,

  [Page.funcListTag]: functions.setFuncList,
  [Page.swapTag]: functions.swapTag,
  [Page.loadToPgmTag]: functions.loadToPgmTag,
  [Page.saveTag]: functions.saveTag,
  [Page.lockPanelTag]: functions.lockPanelTag,
  [Page.effectDataTag]: functions.effectDataTag,

  [Page.setMiniBindingConfigMap]: ({ orlanminiHandler }, payload) => orlanminiHandler.setMiniBindingConfigMap(payload),
  [Page.setMiniBindingPosition](manager, payload) {
    manager.orlanminiHandler.setMiniActivePositionList(payload);
    project.rePutDataChangeTag(manager);
  },
};

const REPORTS: Record<DataChangeReportTag, ReportHandler> = {
  [Report.createNormalScreenTag]: screenReports.createNormalScreenTag,
  [Report.createSuperScreenTag]: screenReports.createSuperScreenTag,
};

/** The manager's command table. */
export function bindCommandEvents(manager: DataChangeManager): CommandEvents<ManagerCommand> {
  const events: Record<string, (command: ManagerCommand) => void> = {};
  for (const [tag, handle] of Object.entries(PAGE_COMMANDS)) {
    events[tag] = ({ payload }) => handle(manager, payload as never);
  }
  for (const [tag, handle] of Object.entries(REPORTS)) {
    events[tag] = ({ header, payload }) => {
      if (!header?.sn || payload === undefined || payload === null) return;
      if (!manager.state.projectSnList.includes(header.sn)) return;
      const isOwn = header.source !== undefined && header.source === manager.webFetch.sourceId;
      handle(manager, payload as never, { sn: header.sn, seq: header.seq, isOwn });
    };
  }
  return events;
}
