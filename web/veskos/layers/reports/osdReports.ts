import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import { id, recordOf } from '../../api/contract/fields';
import { getOsdFontList } from '../../api/endpoints/nodeSettings';
import { deviceManager } from '../../device/core/DeviceManager';
import { loadSlots } from '../../device/core/loadSlots';
import { changeNamed } from '../../device/reports/listChanges';
import { changesSection, logged, wholeRecord } from '../../device/reports/readReport';
import type { ReportHandlers, SignedReport } from '../../device/reports/reportBus';
import { OsdType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { LayerOsd, OsdTemplate } from '../../foundation/types/osd';
import { withWindow } from '../withWindow';
import { changesEachLayer } from './layerFieldReports';

/** The devices whose fonts are being read. The value says whether the fonts were asked for again meanwhile. */
const readsAgain = new Map<string, boolean>(); // @owner request

/**
 * Reads the fonts that a device has for texts. Only one request at a time is under way for a device, and one more
 * follows for all who asked during it.
 */
export async function refreshOsdFontList(sn: string): Promise<void> {
  const isReading = readsAgain.has(sn);
  readsAgain.set(sn, true);
  if (isReading) return;
  try {
    while (readsAgain.get(sn)) {
      readsAgain.set(sn, false);
      await loadSlots.use(() => readFonts(sn), false);
    }
  } finally {
    readsAgain.delete(sn);
  }
}

async function readFonts(sn: string): Promise<void> {
  if (!deviceManager.canLoad(sn)) return;
  const reply = await getOsdFontList({ sn });
  if (!isSuccess(reply) || !Array.isArray(reply.data?.list) || !deviceManager.canLoad(sn)) return;
  deviceManager.storeAnswer(sn, Key.osdFontList, (old) => keepIfEqual(old, reply.data.list));
}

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
    return refreshOsdFontList(report.protocolHeader.sn);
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
