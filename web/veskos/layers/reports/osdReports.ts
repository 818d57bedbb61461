import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { id, recordOf } from '../../api/contract/fields';
import { changeNamed } from '../../device/reports/listChanges';
import { changesSection, logged, readAgain, wholeRecord } from '../../device/reports/readReport';
import type { ReportHandlers, SignedReport } from '../../device/reports/reportBus';
import { OsdType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { LayerOsd, OsdTemplate } from '../../foundation/types/osd';
import { withWindow } from '../withWindow';
import { changesEachLayer } from './layerFieldReports';

const CHANGED_OSD = v.object({ layerId: id, osd: wholeRecord<LayerOsd>({ osdInfo: recordOf() }) });

/**
 * Makes the handler for a changed OSD and its window. A picture fills the window of its layer, of which not every
 * device sends a report of its own.
 */
const setsOsdAndWindow = changesEachLayer(CHANGED_OSD, (layer, { osd }) => {
  const position = osd.osdType === OsdType.PICTURE ? osd.osdInfo.picture?.position : undefined;
  return keepIfEqual(layer, position ? withWindow({ ...layer, osd }, position) : { ...layer, osd });
});

export const osdReportHandlers: ReportHandlers = {
  // The report of a changed OSD is also the only sign that fonts have come or gone.
  [Tag.layerOsdTag](report: SignedReport<unknown>) {
    setsOsdAndWindow(report);
    readAgain(report.protocolHeader.sn, Key.osdFontList);
  },
  [Tag.osdSaveAsTag]: logged(
    'OSD预设另存上报--',
    changesSection(
      Key.osdTemplateList,
      v.object({ presets: v.array(wholeRecord<OsdTemplate>({ id })) }),
      (old, { presets }) => changeNamed(old, 'id', presets, keepIfEqual),
    ),
  ),
};
