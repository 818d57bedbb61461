import type { LayerEditorState } from '../../layers/layerEditorStore';

type Screens = Pick<LayerEditorState, 'screenListModel' | 'viewScreenList'>;

let listed: (Screens & { snList: readonly string[] }) | undefined; // @owner stores

/**
 * The serial numbers of the devices that have a share in a screen on the canvas. Views ask for them at every step of a
 * drag, so the list is kept until the screens change.
 */
export function listShownDevices({ screenListModel, viewScreenList }: Screens): readonly string[] {
  if (listed?.screenListModel !== screenListModel || listed.viewScreenList !== viewScreenList) {
    const snList = screenListModel.flatMap((screen) => (viewScreenList.includes(screen.guid) ? screen.snList : []));
    listed = { screenListModel, viewScreenList, snList: [...new Set(snList)] };
  }
  return listed.snList;
}
