import { uniqueLayerScreens, uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { deviceReportBus } from '../../device/reports/reportBus';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerInput } from '../lookups/layerPicture';
import { listShownSources } from '../lookups/shownSources';
import { type LayerGesture, noteLayerGesture } from './editsUnderWay';

/** Notes a change of what sources show as an edit of the layers that show them, for which switches, loads and saves wait. */
export function noteSourceChange(gesture: LayerGesture, isShownBy: (layer: EditorLayer) => boolean): void {
  const shown = useEditorStore.getState().layerList.filter(isShownBy);
  if (shown.length > 0) noteLayerGesture(gesture, uniqueLayerSns(shown), uniqueLayerScreens(shown));
}

/** Whether a layer shows an input, whole, in a part or as a cell of a merged source. */
const showsInput = (layer: EditorLayer, { sn, id }: DeviceKey) =>
  layer.sn === sn &&
  listShownSources(layer).some((general) => {
    const input = findLayerInput({ sn, source: { general } });
    return input?.interfaceId === id || input?.mosaicSourceList?.some((cell) => cell.id === id);
  });

/** Notes the gestures on settings of inputs. Gives the function that ends this. */
export const followInputChanges = () =>
  deviceReportBus.on('inputs-changing', ({ inputs, ...gesture }) =>
    noteSourceChange(gesture, (layer) => inputs.some((input) => showsInput(layer, input))),
  );
