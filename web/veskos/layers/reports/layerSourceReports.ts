import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import type { ReportedSource } from '../../device/layerRules/reportedSource';
import { changeEach } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { wholeRecord, withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { isWholeInput } from '../../device/sources/sourceKinds';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { updateDeviceLayerList } from '../changeLayers';
import { withSource } from '../withSource';
import { changesEachLayer } from './layerFieldReports';

const SOURCE = wholeRecord<ReportedSource>({ general: v.object({ sourceId: id, sourceType: id }) });

export const layerSourceReportHandlers: ReportHandlers = {
  [Tag.layerSourceTag]: changesEachLayer('source', v.object({ layerId: id, source: SOURCE }), (layer, { source }, sn) =>
    withSource(layer, source, sn),
  ),

  [Tag.renameInputSourceTag]: withBody(
    listOf({ interfaceId: id, general: v.object({ name: v.string() }) }),
    (entries, sn) => {
      const names = new Map(entries.map(({ interfaceId, general }) => [interfaceId, general.name]));
      updateDeviceLayerList(sn, (layers) =>
        changeEach(layers, (layer) => {
          const { sourceId, sourceType } = layer.source.general;
          const sourceName = isWholeInput(sourceType) ? names.get(sourceId) : undefined;
          return mergeReported(layer, { source: { general: { sourceName } } });
        }),
      );
    },
  ),
};
