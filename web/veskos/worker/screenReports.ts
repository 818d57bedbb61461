// Applies reports to the worker's copy of the screens. A key toggles the state that its light shows, and the light
// follows the reports at once. The page gets the same reports but may be busy, so the copy does not wait for it.
import { changeEach } from '../device/reports/listChanges';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { OnOff } from '../foundation/enums/screen';
import type { DeskScreen, DeskShare, WorkerEditorModel } from './modelTypes';
import type { PanelCommand } from './protocol';

type Switches = Pick<DeskShare['screenInfo'], 'freeze' | 'ftb' | 'pgmEdit'>;

interface ReportedItem extends Partial<Omit<Switches, 'ftb'>> {
  ftb?: Partial<Switches['ftb']>;
  /** The guid of the screen. Reports name a screen by either guid, or by its id on the reporting device. */
  screenGuid?: string;
  guid?: string;
  screenId?: number;
}

/**
 * The changes that each report makes. A screen is never both frozen and black. Devices may leave out a state that is off,
 * and the light of the key goes out then too.
 */
const CHANGES: Partial<Record<number, (share: Switches, item: ReportedItem) => Partial<Switches>>> = {
  [DeviceReportTag.screenFreezeTag]: ({ ftb }, { freeze = OnOff.off }) => ({
    freeze,
    ...(freeze === OnOff.on && { ftb: { ...ftb, enable: OnOff.off } }),
  }),
  [DeviceReportTag.screenFtbTag]: (share, { ftb }) => ({
    ftb: { ...share.ftb, enable: OnOff.off, ...ftb },
    ...(ftb?.enable === OnOff.on && { freeze: OnOff.off }),
  }),
  [DeviceReportTag.screenPgmEditTag]: (_share, { pgmEdit = OnOff.off }) => ({ pgmEdit }),
};

/** The reports that change the lights of keys without the page. */
export const SCREEN_REPORT_TAGS = Object.keys(CHANGES).map(Number);

/** Leaves out what keys do not need of a share. */
export const toDeskShare = ({ sn, workMode, deviceStatus, isOffline, screenInfo }: DeskShare): DeskShare => {
  const { guid, screenId, freeze, ftb, pgmEdit } = screenInfo;
  return { sn, workMode, deviceStatus, isOffline, screenInfo: { guid, screenId, freeze, ftb, pgmEdit } };
};

/** Finds what a report says of a screen. `screenId` is the id on the device that reports. */
const findItem = (data: readonly unknown[], { guid, screenId }: { guid: string; screenId: number | undefined }) =>
  (data as readonly (ReportedItem | null)[]).findLast((item) => {
    const named = item?.screenGuid || item?.guid;
    return named ? named === guid : screenId !== undefined && item?.screenId === screenId;
  });

/** Applies a report to a screen. A device speaks for its own share alone, since the others may have refused. */
export function changeReportedShare<Screen extends Pick<DeskScreen, 'deviceList'>>(
  screen: Screen,
  { tag, sn, data }: { tag: number; sn: string | undefined; data: readonly unknown[] },
): Screen {
  const deviceList = changeEach(screen.deviceList, (share) => {
    const item = share.sn === sn ? findItem(data, share.screenInfo) : undefined;
    const change = item && CHANGES[tag]?.(share.screenInfo, item);
    return change ? { ...share, screenInfo: { ...share.screenInfo, ...change } } : share;
  });
  return deviceList === screen.deviceList ? screen : { ...screen, deviceList };
}

/** Gives the screens as they are after a report. */
export const applyScreenReport = (
  { screenListModel }: WorkerEditorModel,
  { tag, header, data }: PanelCommand,
): Pick<WorkerEditorModel, 'screenListModel'> => ({
  screenListModel: Array.isArray(data)
    ? screenListModel.map((screen) => changeReportedShare(screen, { tag, sn: header?.sn, data }))
    : screenListModel,
});
