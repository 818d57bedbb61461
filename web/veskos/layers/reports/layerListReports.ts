import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { dropWhere, putItems, replaceAll } from '../../device/reports/listChanges';
import { aboutSection, changesSection, readAgain, wholeRecord } from '../../device/reports/readReport';
import { deviceReportBus, type ReportHandlers, type SignedReport } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { changeLayers, type Layers } from '../changeLayers';
import { LayerEditorStore } from '../layerEditorStore';

const LAYERS = v.array(
  wholeRecord<LayerRecord>({
    layerId: id,
    layerIdObj: recordOf(),
    window: recordOf(),
    general: recordOf(),
    source: v.object({ general: recordOf() }),
  }),
);
const IDS = listOf({ layerId: id });

const without = (layers: Layers, gone: { layerId: number }[]) =>
  dropWhere(layers, (layer) => gone.some(({ layerId }) => layerId === layer.layerId));

const handleLayersCreatedReport = aboutSection(Key.layerList, LAYERS, (sn, created) => {
  LayerEditorStore.getState().setRectBounding(undefined);
  changeLayers(sn, (layers) => putItems(layers, 'layerId', created));
  deviceReportBus.emit('layers-added', { type: 'add', data: created.map((layer) => ({ ...layer, sn })) });
});

/** Layers come and go. */
export const layerListReportHandlers: ReportHandlers = {
  [Tag.tag081100]: changesSection(Key.layerList, v.object({ list: LAYERS }), (layers, { list }) =>
    replaceAll(layers, 'layerId', list),
  ),
  [Tag.createLayerTag]: handleLayersCreatedReport,
  [Tag.tag08111B]: handleLayersCreatedReport,
  [Tag.deleteLayerTag]: changesSection(Key.layerList, IDS, without),

  // In one change, so that nobody sees the region empty.
  [Tag.scenePlayTag]: changesSection(
    Key.layerList,
    v.object({ deleteLayers: v.nullish(IDS, []), createLayers: v.nullish(LAYERS, []) }),
    (layers, { deleteLayers, createLayers }) => putItems(without(layers, deleteLayers), 'layerId', createLayers),
  ),
  [Tag.vexhubLayerCutTag]: ({ protocolHeader }: SignedReport<unknown>) => readAgain(protocolHeader.sn, Key.layerList),
};
