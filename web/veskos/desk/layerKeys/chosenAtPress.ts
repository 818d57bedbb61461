import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { readInputTime } from '../../foundation/utils/readInputTime';
import { toPageTime } from '../../foundation/utils/toPageTime';
import { findReferredLayer, type LayerRef, refTo } from '../../layers/actions/layerRefs';
import { noteChoice } from '../../layers/actions/selectWhenMade';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';

type Successors = Promise<readonly EditorLayer[]>;

interface Choice {
  region: ActivatedScreen | undefined;
  layers: readonly EditorLayer[];
  /** The layers that are being made to take the place of the chosen ones. The next keys mean these. */
  successors?: Successors;
  /** When a click ended the choice. The one in force has no end. */
  endedAtMs?: number;
}

/** How many earlier choices are kept. A page that is busy for seconds takes up no more clicks. */
const KEPT_COUNT = 20;

/**
 * Remembers which region and layers were chosen when. While the page is busy, keys of the desk and clicks wait, and a
 * later click may be taken up first.
 */
export function rememberChoices() {
  /** The choices that the operator has given up, the oldest first. */
  let past: readonly (Omit<Choice, 'layers'> & { endedAtMs: number; refs: readonly LayerRef[] })[] = [];
  /** What is being made for the choice in force. */
  let making: { successors: Successors; hasMovedOn: ReturnType<typeof noteChoice> } | undefined;

  const stop = useEditorStore.subscribe((now, old) => {
    if (now.activatedScreen === old.activatedScreen && now.selectedLayerIdData === old.selectedLayerIdData) return;
    const endedAtMs = readInputTime();
    // What the page has chosen by itself, or for a key, counts for every key that comes after.
    if (endedAtMs === undefined) return;
    const successors = making?.hasMovedOn(old) ? undefined : making?.successors;
    const choice = { endedAtMs, region: old.activatedScreen, refs: old.selectedLayerData.map(refTo), successors };
    past = [...past.slice(1 - KEPT_COUNT), choice];
    making = undefined;
  });

  /** Finds the choice that was in force at a moment, if a click has ended it since. */
  function findPast(atMs: number) {
    const pressedAtMs = toPageTime(atMs);
    const choice = past.find(({ endedAtMs }) => pressedAtMs < endedAtMs);
    // A key that was pressed without a region waits for the next one.
    return choice?.region && choice;
  }

  function read(atMs: number): Choice {
    const { activatedScreen, selectedLayerData } = useEditorStore.getState();
    const choice = findPast(atMs);
    if (choice) return { ...choice, layers: choice.refs.flatMap((ref) => findReferredLayer(ref) ?? []) };
    const successors = making?.hasMovedOn() ? undefined : making?.successors;
    return { region: activatedScreen, layers: selectedLayerData, successors };
  }

  /** Has the keys that were pressed under the choice of this moment mean the layers that are being made for it. */
  function follow(atMs: number, successors: Successors): void {
    const choice = findPast(atMs);
    if (choice) past = past.map((one) => (one === choice ? { ...one, successors } : one));
    else making = { successors, hasMovedOn: noteChoice() };
    void successors.then((layers) => {
      if (making?.successors === successors) making = undefined;
      const refs = layers.map(refTo);
      past = past.map((one) => (one.successors === successors ? { ...one, successors: undefined, refs } : one));
    });
  }

  /**
   * Notes the layer of a key that was pressed before a click which the page has taken up already. Only the keys between
   * the two mean that layer. Says whether there was such a click.
   */
  function chooseBeforeClick(atMs: number, layer: EditorLayer): boolean {
    const choice = findPast(atMs);
    if (!choice) return false;
    const { screenGuid: guid, sceneType } = layer.layerIdObj;
    const chosen = { endedAtMs: choice.endedAtMs, region: { guid, sceneType }, refs: [refTo(layer)] };
    past = past.map((one) => (one === choice ? chosen : one));
    return true;
  }

  return { read, follow, chooseBeforeClick, stop };
}
