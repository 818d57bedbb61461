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

/** A report may be about one region of a screen, or name a region without its cards. The rest stays as it was. */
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

/** What the editor keeps of screens besides their records. */
export const editorScreenReportHandlers: ReportHandlers = {
  [Tag.tag071202]: changesSection(Key.screenResources, RESOURCES, putScreenResources),
  [Tag.deleteNormalScreenTag]: changesSection(
    Key.screenResources,
    listOf({ guid: v.string() }),
    (old, gone) => old && dropWhere(old, ({ screenGuid }) => gone.some(({ guid }) => guid === screenGuid)),
  ),
};
