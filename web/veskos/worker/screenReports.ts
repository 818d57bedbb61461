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
  select?: OnOff;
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

/** Leaves out what keys do not need of a share. */
export const toDeskShare = ({ sn, workMode, isOffline, screenInfo }: DeskShare): DeskShare => {
  const { guid, screenId, freeze, ftb, pgmEdit } = screenInfo;
  return { sn, workMode, isOffline, screenInfo: { guid, screenId, freeze, ftb, pgmEdit } };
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

/**
 * Finds the fields that a report changes. The report of a selection made on this page is ignored, because the page has
 * sent newer data since.
 */
export function applyScreenReport(
  { screenListModel, screenEditSelectEdit }: WorkerEditorModel,
  { tag, header, data }: PanelCommand,
  ownSourceId: string | undefined,
): Partial<WorkerEditorModel> | undefined {
  if (!Array.isArray(data)) return undefined;
  if (tag === DeviceReportTag.screenSelectTag && header?.source !== ownSourceId) {
    const selected = new Set(screenEditSelectEdit.selectScreenslist);
    for (const { guid, isSuperScreen, deviceList } of screenListModel) {
      const share = isSuperScreen ? undefined : deviceList.find(({ sn }) => sn === header?.sn);
      const item = findItem(data, { guid, screenId: share?.screenInfo.screenId });
      if (item?.select) selected.add(guid);
      else if (item) selected.delete(guid);
    }
    return { screenEditSelectEdit: { selectScreenslist: [...selected] } };
  }
  if (!CHANGES[tag]) return undefined;
  return {
    screenListModel: screenListModel.map((screen) => changeReportedShare(screen, { tag, sn: header?.sn, data })),
  };
}
