import { DataChangeCommandTag as Page } from '../foundation/enums/messages';
import type { CommandEvents } from '../worker/commandBase';
import type { DataChangeCommand } from '../worker/protocol';
import type { DataChangeManager } from './DataChangeManager';
import type { DataChangePayloads, PageCommandTag } from './dataChangeCommands';
import { takeCreatedScreen } from './handlers/createdScreens';
import * as functions from './handlers/functions';
import * as layers from './handlers/layers';
import * as presets from './handlers/presets';
import * as project from './handlers/project';
import * as screens from './handlers/screens';
import { dropKeysOfCut } from './keyBindings/clearBindings';
import { awaitLayerTag, layerMadeTag } from './keyBindings/newLayerKeys';

type PageHandler<Payload> = (manager: DataChangeManager, payload: Payload) => void;

const PAGE_COMMANDS: { [Tag in PageCommandTag]: PageHandler<DataChangePayloads[Tag]> } = {
  [Page.clearPanelBusinessTag]: project.clearPanelBusinessData,
  [Page.rePutDataChangeTag]: project.rePutDataChangeTag,
  [Page.miniConsoleReady]: project.rePutDataChangeTag,
  [Page.clearDataChangeBodyDataTag]: project.clearDataChangeBodyData,
  [Page.setIsClearConsoleData]: project.setIsClearConsoleData,

  [Page.selectScreenTag]: screens.selectScreen,
  [Page.deleteScreenTag]: screens.deleteScreen,
  [Page.createEmptyScreenTag]: screens.createEmptyScreenTag,
  [Page.createdScreenTag]: takeCreatedScreen,

  [Page.selectLayerTag]: layers.selectLayerTag,

  [Page.deletedLayersTag]: layers.takeOffKeys,
  [Page.layersCutTag]: dropKeysOfCut,
  [Page.awaitLayerTag]: awaitLayerTag,
  [Page.layerMadeTag]: layerMadeTag,

  [Page.sceneSortTag]: presets.sceneSortTag,
  [Page.appendSceneBindDataTag]: presets.appendSceneBindDataTag,
  [Page.deletedPresetsTag]: presets.deletePresets,

  [Page.funcListTag]: functions.setFuncList,
  [Page.saveTag]: functions.saveTag,
  [Page.lockPanelTag]: functions.lockPanelTag,

  [Page.setMiniBindingPosition](manager, payload) {
    manager.orlanminiHandler.setMiniActivePositionList(payload);
    project.rePutDataChangeTag(manager);
  },
};

/** The manager's command table. */
export function bindCommandEvents(manager: DataChangeManager): CommandEvents<DataChangeCommand> {
  const events: Record<string, (command: DataChangeCommand) => void> = {};
  for (const [tag, handle] of Object.entries(PAGE_COMMANDS)) {
    events[tag] = ({ payload }) => handle(manager, payload as never);
  }
  return events;
}
