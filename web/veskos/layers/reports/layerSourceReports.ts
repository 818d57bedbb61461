/*
 * Applies reports about sources to the layers of the device that sent them. A source report
 * replaces the source of the layers it lists, by way of withSource. A rename report lists no
 * layers: renamesSources goes through the layer list and finds those that show a source of the
 * right kind and id.
 */
import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import type { ReportedSource } from '../../device/layerRules/reportedSource';
import { changeEach } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { type BodySchema, wholeRecord, withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { isPictureSourceType, isWholeInput } from '../../device/sources/sourceKinds';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import { updateDeviceLayerList } from '../changeLayers';
import { withSource } from '../withSource';
import { changesEachLayer } from './layerFieldReports';

/**
 * The name is not required, as a device may report a source by kind and id alone.
 */
const SOURCE = wholeRecord<ReportedSource>({ general: v.object({ sourceId: id, sourceType: id }) });

/**
 * Makes the handler for a report that gives sources of one kind other names. Layers carry the names of their sources,
 * and not every device reports them again.
 */
const renamesSources = <Body>(
  isOfKind: (type: LayerSourceType) => boolean,
  schema: BodySchema<Body>,
  listNames: (body: Body) => (readonly [sourceId: number, name: string])[],
) =>
  withBody(schema, (body, sn) => {
    // If a report lists an id twice, the last name wins.
    const names = new Map(listNames(body));
    updateDeviceLayerList(sn, (layers) =>
      changeEach(layers, (layer) => {
        const { sourceId, sourceType } = layer.source.general;
        // Ids repeat between kinds, so the kind is checked too: renaming crop 1 must not touch a
        // layer that shows input 1. Without a match, or with an empty name, this is undefined and
        // the layer keeps its old name.
        const sourceName = (isOfKind(sourceType) && names.get(sourceId)) || undefined;
        return mergeReported(layer, { source: { general: { sourceName } } });
      }),
    );
  });

export const layerSourceReportHandlers: ReportHandlers = {
  [Tag.layerSourceTag]: changesEachLayer(v.object({ layerId: id, source: SOURCE }), (layer, { source }, sn) =>
    withSource(layer, source, sn),
  ),

  [Tag.renameInputSourceTag]: renamesSources(
    isWholeInput,
    listOf({ interfaceId: id, general: v.object({ name: v.string() }) }),
    (inputs) => inputs.map(({ interfaceId, general }) => [interfaceId, general.name]),
  ),
  [Tag.interfaceCropTag]: renamesSources(
    (type) => type === LayerSourceType.crop,
    listOf({ cropId: id, name: v.string() }),
    (crops) => crops.map(({ cropId, name }) => [cropId, name]),
  ),
  [Tag.pictureChangeNameTag]: renamesSources(
    isPictureSourceType,
    v.object({ pictureId: id, name: v.string() }),
    ({ pictureId, name }) => [[pictureId, name]],
  ),
  [Tag.liveBkgRenameTag]: renamesSources(
    (type) => type === LayerSourceType.liveBKG,
    listOf({ id, general: v.object({ name: v.string() }) }),
    (backgrounds) => backgrounds.map((one) => [one.id, one.general.name]),
  ),
};
