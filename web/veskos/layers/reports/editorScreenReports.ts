import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import { dropWhere, putItems } from '../../device/reports/listChanges';
import { changesSection } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';

const RESOURCES = listOf({
  screenGuid: v.string(),
  screenId: id,
  resources: listOf({
    sceneType: id,
    subcards: listOf({ slotId: id, totalCount: id, usedCount: id, mainUsedCount: v.optional(id, 0) }),
  }),
});

/** Handles the reports that say how many layer places each screen has, and how many are in use. */
export const editorScreenReportHandlers: ReportHandlers = {
  [Tag.tag071202]: changesSection(Key.screenResources, RESOURCES, (old = [], screens) =>
    putItems(old, 'screenId', screens),
  ),
  [Tag.deleteNormalScreenTag]: changesSection(
    Key.screenResources,
    listOf({ guid: v.string() }),
    (old, gone) => old && dropWhere(old, ({ screenGuid }) => gone.some(({ guid }) => guid === screenGuid)),
  ),
};
