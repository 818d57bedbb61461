// The obstacles that keep the operator from beginning an edit.
import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { EditorMode, editorModeAtom } from '../editorMode';
import type { EditorLayer, ScreenHold } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, findDeviceBar, findLayerBar, findSceneBar } from './editBars';
import { findEditorScreen } from './findEditorScreen';

/** What a screen is busy with, as it is told to whoever wants something else of it. */
export const HOLD_TEXTS = {
  [ScreenLoadingType.tbar]: 'common-tbar-start',
  [ScreenLoadingType.cut]: 'screen-take-tips',
  [ScreenLoadingType.take]: 'screen-take-tips',
  [ScreenLoadingType.load]: 'presets-apply-loading',
  [ScreenLoadingType.save]: 'preset-saving',
} as const satisfies Record<ScreenHold, MessageId>;

/**
 * Finds the hold of a screen that is locked or switching itself. Such a hold also ends a drag that is under way there.
 */
export function findScreenHold(guid: string): MessageId | undefined {
  const { screenSenseLock, screenBlockList } = useEditorStore.getState();
  const hold = screenBlockList.find((block) => block.guid === guid)?.loadingType;
  if (editorModeAtom.get() === EditorMode.mergedSourceEdit) return 'mosaic-merged-source-editing';
  if (screenSenseLock) return 'page.screen.screenLocked';
  return hold && HOLD_TEXTS[hold];
}

/**
 * A hold is an obstacle that keeps new edits off a screen while it or its device is locked or switching. Edits that were
 * made before still go out while it takes or loads, and a take waits for those of its screens.
 */
export const findEditHold = (guid: string) => findScreenHold(guid) ?? findDeviceBar(findEditorScreen(guid));

export const findSceneObstacle = (scene: ActivatedScreen) => findEditHold(scene.guid) ?? findSceneBar(scene);

export const findLayerObstacle = (layer: EditorLayer) =>
  findEditHold(layer.layerIdObj.screenGuid) ?? findLayerBar(layer);

export const findDeletionObstacle = (layer: EditorLayer) =>
  findEditHold(layer.layerIdObj.screenGuid) ?? findDeletionBar(layer);
