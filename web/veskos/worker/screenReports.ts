// Applies reports to the worker's copy of the screens. A key toggles the state that its light shows, and the light
// follows the reports at once. The page gets the same reports but may be busy, so the copy does not wait for it.
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { OnOff } from '../foundation/enums/screen';
import type { DeskScreen, WorkerEditorModel } from './modelTypes';
import type { PanelCommand } from './protocol';

interface ReportedItem extends Partial<Pick<DeskScreen, 'screenId' | 'freeze' | 'pgmEdit'>> {
  ftb?: Partial<DeskScreen['ftb']>;
  /** The guid of the screen. Reports name a screen by either guid, or by its id on the reporting device. */
  screenGuid?: string;
  guid?: string;
  select?: OnOff;
}

/**
 * The changes that each report makes. A screen is never both frozen and black. Devices may leave out a state that is off,
 * and the light of the key goes out then too.
 */
const CHANGES: Partial<Record<number, (screen: DeskScreen, item: ReportedItem) => Partial<DeskScreen>>> = {
  [DeviceReportTag.screenFreezeTag]: (screen, { freeze = OnOff.off }) => ({
    freeze,
    ...(freeze === OnOff.on && { ftb: { ...screen.ftb, enable: OnOff.off } }),
  }),
  [DeviceReportTag.screenFtbTag]: (screen, { ftb }) => ({
    ftb: { ...screen.ftb, enable: OnOff.off, ...ftb },
    ...(ftb?.enable === OnOff.on && { freeze: OnOff.off }),
  }),
  [DeviceReportTag.screenPgmEditTag]: (_screen, { pgmEdit = OnOff.off }) => ({ pgmEdit }),
};

/**
 * Finds the fields that a report changes. The report of a selection made on this page is ignored, because the page has
 * sent newer data since.
 *
 * Whether a screen is frozen or black, its main device says, as on the page. The others may have refused, and a key must
 * then bring the screen to where the page shows it.
 */
export function applyScreenReport(
  { screenListModel, screenEditSelectEdit }: WorkerEditorModel,
  { tag, header, data }: PanelCommand,
  ownSourceId: string | undefined,
): Partial<WorkerEditorModel> | undefined {
  if (!Array.isArray(data)) return undefined;
  const itemOf = ({ guid, sn, screenId, isSuperScreen }: DeskScreen) =>
    (data as (ReportedItem | null)[]).findLast((item) => {
      const named = item?.screenGuid || item?.guid;
      return named ? named === guid : !isSuperScreen && header?.sn === sn && item?.screenId === screenId;
    });

  if (tag === DeviceReportTag.screenSelectTag && header?.source !== ownSourceId) {
    const selected = new Set(screenEditSelectEdit.selectScreenslist);
    for (const screen of screenListModel) {
      const item = itemOf(screen);
      if (item?.select) selected.add(screen.guid);
      else if (item) selected.delete(screen.guid);
    }
    return { screenEditSelectEdit: { selectScreenslist: [...selected] } };
  }

  const change = CHANGES[tag];
  if (!change) return undefined;
  return {
    screenListModel: screenListModel.map((screen) => {
      const item = screen.sn === header?.sn ? itemOf(screen) : undefined;
      return item ? { ...screen, ...change(screen, item) } : screen;
    }),
  };
}
