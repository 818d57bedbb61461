import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import { dropWhere, putItems } from '../../device/reports/listChanges';
import { changesSection } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { ScreenResources } from '../../foundation/types/layer';

const RESOURCES = listOf({
  screenGuid: v.string(),
  screenId: id,
  resources: listOf({
    sceneType: id,
    subcards: v.optional(listOf({ slotId: id, totalCount: id, usedCount: id, mainUsedCount: v.optional(id, 0) })),
  }),
});

type SceneResources = ScreenResources['resources'];
type ReportedScenes = v.InferOutput<typeof RESOURCES>[number]['resources'];

/**
 * Lays the reported regions of a screen over the known ones. A report may be about one region only, or name a region
 * without its cards; what it leaves out stays as it was.
 */
function mergeSceneResourceLists(old: SceneResources, reported: ReportedScenes): SceneResources {
  const scenes = new Map(old.map((scene) => [scene.sceneType, scene]));
  for (const { sceneType, subcards = scenes.get(sceneType)?.subcards ?? [] } of reported)
    scenes.set(sceneType, { sceneType, subcards });
  return [...scenes.values()];
}

function putScreenResources(old: readonly ScreenResources[] = [], reported: v.InferOutput<typeof RESOURCES>) {
  const scenesOf = (screenId: number) => old.find((screen) => screen.screenId === screenId)?.resources ?? [];
  const screens = reported.map((screen) => ({
    ...screen,
    resources: mergeSceneResourceLists(scenesOf(screen.screenId), screen.resources),
  }));
  return putItems(old, 'screenId', screens);
}

/** Handles the reports that say how many layer places each screen has, and how many are in use. */
export const editorScreenReportHandlers: ReportHandlers = {
  [Tag.screenResourceTag]: changesSection(Key.screenResources, RESOURCES, putScreenResources),
  [Tag.deleteNormalScreenTag]: changesSection(
    Key.screenResources,
    listOf({ guid: v.string() }),
    (old, gone) => old && dropWhere(old, ({ screenGuid }) => gone.some(({ guid }) => guid === screenGuid)),
  ),
};
