import { useEditorStore } from '../../layers/layerEditorStore';

/** Gives the devices of the screens that are selected or shown on the canvas. */
export function listDevicesInUse(): Set<string> {
  const { screenListModel, screenEditSelectEdit, viewScreenList } = useEditorStore.getState();
  const guids = new Set([...screenEditSelectEdit.selectScreenslist, ...viewScreenList]);
  return new Set(screenListModel.flatMap(({ guid, snList }) => (guids.has(guid) ? snList : [])));
}
