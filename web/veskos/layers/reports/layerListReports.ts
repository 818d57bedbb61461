import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { dropWhere, putItems, replaceAll } from '../../device/reports/listChanges';
import { aboutSection, readAgain, wholeRecord } from '../../device/reports/readReport';
import { deviceReportBus, isOwnReport, type ReportHandlers } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { Layers } from '../changeLayers';
import { replaceLayers } from '../history/replaceLayers';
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
  if (!isOwnReport(protocolHeader)) replaceLayers(sn, (layers) => putItems(layers, 'layerId', created));
  else if (!created.every((layer) => isListed(sn, layer))) readAgain(sn, Key.layerList);
  deviceReportBus.emit('layers-added', { type: 'add', data: created.map((layer) => ({ ...layer, sn })) });
});

/** Handles the reports of layers that are created, deleted or exchanged. */
export const layerListReportHandlers: ReportHandlers = {
  [Tag.layerListTag]: aboutSection(Key.layerList, v.object({ list: LAYERS }), (sn, { list }, { protocolHeader }) =>
    replaceLayers(sn, (layers) => replaceAll(layers, 'layerId', list), !isOwnReport(protocolHeader)),
  ),
  [Tag.createLayerTag]: handleLayersCreatedReport,
  [Tag.secondCreateLayerTag]: handleLayersCreatedReport,
  [Tag.deleteLayerTag]: aboutSection(Key.layerList, IDS, (sn, gone, { protocolHeader }) => {
    if (!isOwnReport(protocolHeader)) replaceLayers(sn, (layers) => without(layers, gone));
    else if (gone.some((layer) => isListed(sn, layer))) readAgain(sn, Key.layerList);
  }),

  // Old layers go and new ones come in one change, so that nobody sees the region empty.
  [Tag.scenePlayTag]: aboutSection(
    Key.layerList,
    v.object({ deleteLayers: v.nullish(IDS, []), createLayers: v.nullish(LAYERS, []) }),
    (sn, { deleteLayers, createLayers }, { protocolHeader }) =>
      replaceLayers(
        sn,
        (layers) => putItems(without(layers, deleteLayers), 'layerId', createLayers),
        !isOwnReport(protocolHeader),
      ),
  ),
};
