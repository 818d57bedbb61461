// The obstacles that keep the operator from beginning an edit.
import type { MessageId } from '../../foundation/messages/lookup';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { EditorMode, editorModeAtom } from '../editorMode';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, findDeviceBar, findLayerBar, findSceneBar } from './editBars';
import { findEditorScreen } from './findEditorScreen';

/** Finds what holds all screens: the lock of the desk, or the editor of merged sources. It also ends a drag under way. */
export function findScreenHold(): MessageId | undefined {
  if (editorModeAtom.get() === EditorMode.mergedSourceEdit) return 'mosaic-merged-source-editing';
  return useEditorStore.getState().screenSenseLock ? 'page.screen.screenLocked' : undefined;
}

/** A hold is an obstacle that keeps new edits off a screen. No switch, load or save is one: edits follow those. */
export const findEditHold = (guid: string) => findScreenHold() ?? findDeviceBar(findEditorScreen(guid));

export const findSceneObstacle = (scene: ActivatedScreen) => findEditHold(scene.guid) ?? findSceneBar(scene);

export const findLayerObstacle = (layer: EditorLayer) =>
  findEditHold(layer.layerIdObj.screenGuid) ?? findLayerBar(layer);

export const findDeletionObstacle = (layer: EditorLayer) =>
  findEditHold(layer.layerIdObj.screenGuid) ?? findDeletionBar(layer);
