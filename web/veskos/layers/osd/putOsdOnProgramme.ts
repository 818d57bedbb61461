import type { SourceItem } from '../../device/sources/sourceItems';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { isInTheWay } from '../actions/isInTheWay';
import { useEditorStore } from '../layerEditorStore';
import { dropOsd } from './dropOsd';

/** Shows a text or a picture over the programme of the active screen, for operators who work by keyboard. */
export async function putOsdOnProgramme(source: SourceItem): Promise<boolean> {
  const { activatedScreenData: screen } = useEditorStore.getState();
  if (!screen) return !isInTheWay('editor-please-select-the-screen-first');
  const { x, y } = screen.mosaic.window;
  return dropOsd(source, { guid: screen.guid, sceneType: RegionFlag.PGM, point: { x, y } });
}
