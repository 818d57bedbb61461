import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { dropWhere, putItems, replaceAll } from '../../device/reports/listChanges';
import { aboutSection, changesSection, readAgain, wholeRecord } from '../../device/reports/readReport';
import { deviceReportBus, isOwnReport, type ReportHandlers, type SignedReport } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { type Layers, updateDeviceLayerList } from '../changeLayers';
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

const isListed = (sn: string, { layerId }: { layerId: number }) =>
  readDeviceLayerList(sn).some((layer) => layer.layerId === layerId);

// The page has drawn the layers that it created or deleted itself from the replies, and devices give ids out again. An
// echo that does not fit what is drawn may be late or doubled, so the device is asked.
const handleLayersCreatedReport = aboutSection(Key.layerList, LAYERS, (sn, created, { protocolHeader }) => {
  LayerEditorStore.getState().setRectBounding(undefined);
  if (!isOwnReport(protocolHeader)) updateDeviceLayerList(sn, (layers) => putItems(layers, 'layerId', created));
  else if (!created.every((layer) => isListed(sn, layer))) readAgain(sn, Key.layerList);
  deviceReportBus.emit('layers-added', { type: 'add', data: created.map((layer) => ({ ...layer, sn })) });
});

/** Handles the reports of layers that are created, deleted or exchanged. */
export const layerListReportHandlers: ReportHandlers = {
  [Tag.layerListTag]: changesSection(Key.layerList, v.object({ list: LAYERS }), (layers, { list }) =>
    replaceAll(layers, 'layerId', list),
  ),
  [Tag.createLayerTag]: handleLayersCreatedReport,
  [Tag.secondCreateLayerTag]: handleLayersCreatedReport,
  [Tag.deleteLayerTag]: aboutSection(Key.layerList, IDS, (sn, gone, { protocolHeader }) => {
    if (!isOwnReport(protocolHeader)) updateDeviceLayerList(sn, (layers) => without(layers, gone));
    else if (gone.some((layer) => isListed(sn, layer))) readAgain(sn, Key.layerList);
  }),

  // Old layers go and new ones come in one change, so that nobody sees the region empty.
  [Tag.scenePlayTag]: changesSection(
    Key.layerList,
    v.object({ deleteLayers: v.nullish(IDS, []), createLayers: v.nullish(LAYERS, []) }),
    (layers, { deleteLayers, createLayers }) => putItems(without(layers, deleteLayers), 'layerId', createLayers),
  ),
  [Tag.vexhubLayerCutTag]: ({ protocolHeader }: SignedReport<unknown>) => readAgain(protocolHeader.sn, Key.layerList),
};
