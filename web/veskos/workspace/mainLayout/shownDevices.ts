import type { LayerEditorState } from '../../layers/layerEditorStore';

/** The serial numbers of the devices that have a share in a screen on the canvas. */
export const listShownDevices = ({ screenListModel, viewScreenList }: LayerEditorState) => [
  ...new Set(screenListModel.flatMap(({ guid, snList }) => (viewScreenList.includes(guid) ? snList : []))),
];
