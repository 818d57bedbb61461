import { uniqueLayerScreens, uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { deviceReportBus } from '../../device/reports/reportBus';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerInput } from '../lookups/layerPicture';
import { type LayerGesture, noteLayerGesture } from './editsUnderWay';

/** Notes a change of what sources show as an edit of the layers that show them, for which switches, loads and saves wait. */
export function noteSourceChange(gesture: LayerGesture, isShownBy: (layer: EditorLayer) => boolean): void {
  const shown = useEditorStore.getState().layerList.filter(isShownBy);
  if (shown.length > 0) noteLayerGesture(gesture, uniqueLayerSns(shown), uniqueLayerScreens(shown));
}

/** Lists what a layer shows: its source, or those that its live background is made of. */
const listSources = ({ sn, source: { general } }: EditorLayer): SourceReference[] =>
  general.sourceType === LayerSourceType.liveBKG
    ? (readDeviceLiveBkgSourceList(sn).find(({ id }) => id === general.sourceId)?.sourceList ?? []).map(
        ({ id, type }) => ({ sourceId: id, sourceType: type }),
      )
    : [general];

/** Whether a layer shows an input, whole, in a part or as a cell of a merged source. */
const showsInput = (layer: EditorLayer, { sn, id }: DeviceKey) =>
  layer.sn === sn &&
  listSources(layer).some((source) => {
    const input = findLayerInput({ sn, source: { ...layer.source, general: { ...layer.source.general, ...source } } });
    return input?.interfaceId === id || input?.mosaicSourceList?.some((cell) => cell.id === id);
  });

/** Notes the gestures on settings of inputs. Gives the function that ends this. */
export const followInputChanges = () =>
  deviceReportBus.on('inputs-changing', ({ inputs, ...gesture }) =>
    noteSourceChange(gesture, (layer) => inputs.some((input) => showsInput(layer, input))),
  );
