import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { useEditorStore } from '../layerEditorStore';

export const findEditorScreen = (guid: string | undefined) =>
  findScreenByGuid(guid, useEditorStore.getState().screenListModel);
