import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { dropWhere, putItems, replaceAll } from '../../device/reports/listChanges';
import { aboutSection, readAgain, wholeRecord } from '../../device/reports/readReport';
import { deviceReportBus, findGivenUp, isOwnReport, type ReportHandlers } from '../../device/reports/reportBus';
import { noteMissedReports } from '../../device/reread/missedReports';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PageReport } from '../../foundation/types/pageReport';
import { renewRefs } from '../actions/layerRefs';
import { type Layers, updateDeviceLayerList } from '../changeLayers';
import { replaceLayers } from '../history/replaceLayers';
import { useEditorStore } from '../layerEditorStore';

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

/** Gives what draws created and deleted layers. Of its own, the edits of this console end the references. */
const drawerFor = ({ protocolHeader }: PageReport) =>
  isOwnReport(protocolHeader) ? updateDeviceLayerList : replaceLayers;

/**
 * Stores the layers that a switch or load has left. After one that was given up only the device can tell what it shows,
 * and nothing that waits for the screens of that switch is sent to their layers.
 */
function exchangeLayers(sn: string, { protocolHeader }: PageReport, change: (layers: Layers) => Layers): void {
  const guids = findGivenUp(protocolHeader);
  if (guids) {
    renewRefs(sn, 'replaced', guids);
    noteMissedReports(sn, [Key.layerList]);
    readAgain(sn, Key.layerList);
  } else replaceLayers(sn, change, !isOwnReport(protocolHeader));
}

const handleLayersCreatedReport = aboutSection(Key.layerList, LAYERS, (sn, created, report) => {
  drawerFor(report)(sn, (layers) => putItems(layers, 'layerId', created));
  useEditorStore.getState().setRectBounding(undefined);
  deviceReportBus.emit('layers-added', { type: 'add', data: created.map((layer) => ({ ...layer, sn })) });
});

/**
 * Stores which layers a device has deleted. The edits of this console tell of their own deletions, and the report of one
 * may come when the layer has been brought back.
 */
function handleLayersDeletedReport(sn: string, gone: { layerId: number }[], report: PageReport): void {
  drawerFor(report)(sn, (layers) => without(layers, gone));
  if (isOwnReport(report.protocolHeader)) return;
  // What the page lists all the same is newer than the report.
  const there = new Set(readDeviceLayerList(sn).map(({ layerId }) => layerId));
  const ids = gone.flatMap(({ layerId }) => (there.has(layerId) ? [] : layerId));
  if (ids.length > 0) deviceReportBus.emit('layers-deleted', { sn, ids });
}

/** Handles the reports of layers that are created, deleted or exchanged. */
export const layerListReportHandlers: ReportHandlers = {
  [Tag.layerListTag]: aboutSection(Key.layerList, v.object({ list: LAYERS }), (sn, { list }, report) =>
    exchangeLayers(sn, report, (layers) => replaceAll(layers, 'layerId', list)),
  ),
  [Tag.createLayerTag]: handleLayersCreatedReport,
  [Tag.secondCreateLayerTag]: handleLayersCreatedReport,
  [Tag.deleteLayerTag]: aboutSection(Key.layerList, IDS, handleLayersDeletedReport),

  // Old layers go and new ones come in one change, so that nobody sees the region empty.
  [Tag.scenePlayTag]: aboutSection(
    Key.layerList,
    v.object({ deleteLayers: v.nullish(IDS, []), createLayers: v.nullish(LAYERS, []) }),
    (sn, { deleteLayers, createLayers }, report) => {
      exchangeLayers(sn, report, (layers) => putItems(without(layers, deleteLayers), 'layerId', createLayers));
      if (findGivenUp(report.protocolHeader)) return;
      const ids = deleteLayers.map(({ layerId }) => layerId);
      deviceReportBus.emit('layers-deleted', { sn, ids, isReplaced: true });
    },
  ),
};
