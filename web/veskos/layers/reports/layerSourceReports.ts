import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { id, listOf } from '../../api/contract/fields';
import { changeEach } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { wholeRecord, withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { getSourceName } from '../../device/sources/sourceName';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord, LayerSource, SourceReference } from '../../foundation/types/layer';
import { changeLayers } from '../changeLayers';
import { changesEachLayer } from './layerFieldReports';

type ReportedSource = Partial<Omit<LayerSource, 'general'>> & {
  general: SourceReference & Partial<LayerSource['general']>;
};

const SOURCE = wholeRecord<ReportedSource>({ general: v.object({ sourceId: id, sourceType: id }) });

/** Nothing of the old source may stay, least of all its name. Not every device tells the new one's. */
function withSource(layer: LayerRecord, reported: ReportedSource, sn: string): LayerRecord {
  const { sourceId, sourceType, sourceName = findName(layer, reported.general, sn) } = reported.general;
  const primary = reported.primary ?? { sourceId, sourceType };
  const source = keepIfEqual(layer.source, { ...reported, general: { ...reported.general, sourceName }, primary });
  return source === layer.source ? layer : { ...layer, source };
}

function findName({ source: { general: shown } }: LayerRecord, { sourceId, sourceType }: SourceReference, sn: string) {
  if (shown.sourceId === sourceId && shown.sourceType === sourceType) return shown.sourceName;
  const isOfInterface = sourceType === LayerSourceType.input || sourceType === LayerSourceType.crop;
  return isOfInterface ? getSourceName(readDeviceInterfaceList(sn), sourceId, sourceType) : '';
}

export const layerSourceReportHandlers: ReportHandlers = {
  [Tag.layerSourceTag]: changesEachLayer('source', v.object({ layerId: id, source: SOURCE }), (layer, { source }, sn) =>
    withSource(layer, source, sn),
  ),

  [Tag.renameInputSourceTag]: withBody(
    listOf({ interfaceId: id, general: v.object({ name: v.string() }) }),
    (entries, sn) => {
      const names = new Map(entries.map(({ interfaceId, general }) => [interfaceId, general.name]));
      changeLayers(sn, (layers) =>
        changeEach(layers, (layer) => {
          const { sourceId, sourceType } = layer.source.general;
          const sourceName = sourceType === LayerSourceType.input ? names.get(sourceId) : undefined;
          return mergeReported(layer, { source: { general: { sourceName } } });
        }),
      );
    },
  ),
};
