// The reports of what a show does with its screens: freeze, fade to black, programme edit and the selection.
import { toast } from '../../../kit/toast/toast';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { isOwnReport, type ReportHandlers, type ServiceReportHandlers } from '../../device/reports/reportBus';
import { type Hold, noteRelease } from '../../device/screenRules/commonState';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { releasesAtom } from '../model/releases';
import { orAsks } from './orAsks';
import { copyFields, type EntryReport, entriesOf, namesShare, patchShares } from './screenEntries';

type Freeze = Pick<DeviceScreenInfo, 'freeze'>;
type Ftb = Partial<Pick<DeviceScreenInfo, 'ftb'>>;

// Writes whether a screen is frozen. It is frozen or black, never both.
const writeFreeze = patchShares(({ freeze }: Freeze) => ({ freeze, ftb: freeze ? { enable: OnOff.off } : undefined }));
const writeFtb = patchShares(({ ftb }: Ftb) => ({ ftb, freeze: ftb?.enable ? OnOff.off : undefined }));
const writePgmEdit = copyFields('pgmEdit');
const writeSelect = copyFields('select');

export const showHandlers: ReportHandlers = {
  [Tag.screenFreezeTag]: orAsks(onScreenFreezeEnd, ({ freeze }) => freeze === undefined),
  [Tag.screenFtbTag]: orAsks(onScreenFtbEnd, ({ ftb }) => ftb?.enable === undefined),
  [Tag.screenPgmEditTag]: orAsks(onScreenPgmEdit, ({ pgmEdit }) => pgmEdit === undefined),
  [Tag.screenSelectTag]: orAsks(writeSelect, ({ select }) => select === undefined),
};

export const foreignSelectionHandlers: ServiceReportHandlers = {
  [Tag.screenSelectTag]({ protocolHeader }) {
    if (isDeviceAcceptedForLoading(protocolHeader?.sn)) return;
    logger.info(`[屏幕选中链路] 跨工程屏幕选中上报被过滤：设备 ${protocolHeader?.sn} 不在当前工程内`);
  },
};

function onScreenFreezeEnd(report: EntryReport<Freeze>): void {
  logger.info(`[perf][screen-freeze]: freeze end ${JSON.stringify(report.protocolData)}`);
  const frozen = collectNewlyFrozenScreens(report);
  if (frozen.length > 0) logger.info('[screen-freeze] newly frozen', { guids: frozen });
  writeFreeze(report);
  noteForeignHold('freeze', report, ({ freeze }) => freeze === OnOff.on);
}

/** The screens that this report freezes and that the page does not know as frozen yet. */
export const collectNewlyFrozenScreens = (report: EntryReport<Freeze>): string[] =>
  listNamed(report, ({ freeze }) => freeze === OnOff.on)
    .filter(({ freeze }) => freeze !== OnOff.on)
    .map(({ guid }) => guid);

function onScreenFtbEnd(report: EntryReport<Ftb>): void {
  logger.info(`[perf][screen-ftb]: ftb end ${JSON.stringify(report.protocolData)}`);
  writeFtb(report);
  noteForeignHold('black', report, ({ ftb }) => ftb?.enable === OnOff.on);
}

function onScreenPgmEdit(report: Parameters<typeof writePgmEdit>[0]): void {
  writePgmEdit(report);
  const isOn = ({ pgmEdit }: { pgmEdit?: OnOff }) => pgmEdit === OnOff.on;
  noteForeignHold('pgmEdit', report, isOn);
  if (listNamed(report, isOn).length > 0) toast.withdraw(formatMessage({ id: 'layer-edit-on-air' }));
}

/** Notes on which screens another console begins a hold. The next press here must not repeat an older end of that. */
function noteForeignHold<Fields>(hold: Hold, report: EntryReport<Fields>, isOn: (entry: Fields) => boolean): void {
  if (isOwnReport(report.protocolHeader)) return;
  const guids = listNamed(report, isOn).map(({ guid }) => guid);
  releasesAtom.set(noteRelease(releasesAtom.get(), hold, guids, false));
}

/** Lists the shares of the reporter that a report names, in entries of this kind. */
function listNamed<Fields>(report: EntryReport<Fields>, isMeant: (entry: Fields) => boolean): DeviceScreenInfo[] {
  const entries = entriesOf(report).filter(isMeant);
  return readDeviceScreenList(report.protocolHeader.sn).filter((share) =>
    entries.some((entry) => namesShare(entry, share)),
  );
}
