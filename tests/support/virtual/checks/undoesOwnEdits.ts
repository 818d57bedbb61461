import { isEqual } from '../../../../web/common/isEqual';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import type { MakeCheck, MeantValue } from '../Stage';
import { isLayerEdit, listChangedLayers } from './layerLives';

type Part = keyof LayerRecord;

/** The parts of a layer that an undo brings back by themselves, with the titles of the sections that change them. */
const SECTIONS: Partial<Record<Part, string>> = {
  window: 'position',
  source: 'source',
  border: 'layer-attr-border',
  shadow: 'layer-shadow',
  opacity: 'layer-attr-opacity',
  imageQuality: 'effect-adjust-color-title',
};
/** Steps that may make a layer. */
const MAKING = ['create', 'source', 'copy'];
/** So long an edit may wait for its turn. */
const PATIENCE_MS = 6000;
const PARTS = Object.keys(SECTIONS) as Part[];

const listChangedParts = (was: LayerRecord, is: LayerRecord) => PARTS.filter((part) => !isEqual(was[part], is[part]));

/** An undo takes back the newest edit, and changes only what the operator has changed before. */
export const undoesOwnEdits: MakeCheck = ({ report }) => {
  /** What the operator has changed: a layer as a whole, or a part of it. */
  const touched = new Set<string>();
  let isUndoing = false;
  let isInHand = false;
  let isOnLayer = false;
  /** When the operator last asked for a new layer, which may come after the press of undo. */
  let makingAtMs = -Infinity;
  /** When a source key was last pressed, which may be carried out after the press of undo too. */
  let sourceKeyAtMs = -Infinity;
  /** The newest edit, while it is one of a control and nothing speaks against it. */
  let newest: MeantValue | undefined;

  return {
    onStep({ name, by }) {
      if (by === 'fault') return;
      isOnLayer = name.endsWith('Layer');
      if (MAKING.includes(name)) makingAtMs = performance.now();
      // A click elsewhere sends what was typed or is held, and so does the one on undo.
      const wasInHand = isInHand;
      isInHand = name === 'type' || name === 'holdStep';
      if (wasInHand)
        for (const { sn, layerId } of useEditorStore.getState().selectedLayerData)
          touched.add(`${sn} ${layerId} window`);
      if (by === 'own' || by === 'desk') isUndoing = name === 'undo';
      if (!isUndoing) newest = undefined;
    },
    onKey(area) {
      if (area === 'sources') sourceKeyAtMs = performance.now();
    },
    onWish(wish, result) {
      // Undo is about layers alone.
      if (wish === 'set' && isOnLayer) newest = result as MeantValue;
    },
    onReply(_name, isAccepted) {
      if (!isAccepted) newest = undefined;
    },
    onChange(change) {
      if (change.isFromOther) return;
      const isEdit = isLayerEdit(change) || /^PUT layers\/(create|copy)$/.test(change.request ?? '');
      if (!isEdit) return;
      for (const { name, was, is } of listChangedLayers(change)) {
        if (!was || !is) {
          const isAwaited = performance.now() - makingAtMs < PATIENCE_MS;
          if (isUndoing && !isAwaited && !touched.has(name))
            report('an undo makes or deletes a layer of somebody else', { name });
          touched.add(name);
          continue;
        }
        const parts = listChangedParts(was, is);
        for (const part of parts) {
          const isByKey = part === 'source' && performance.now() - sourceKeyAtMs < PATIENCE_MS;
          const isOwn = isByKey || touched.has(`${name} ${part}`) || touched.has(name);
          if (isUndoing && !isOwn) report('an undo changes what the operator has not touched', { name, part });
          touched.add(`${name} ${part}`);
        }
        const isNewest =
          newest?.things.some((thing) => `${thing} `.startsWith(`${name} `)) &&
          parts.some((part) => SECTIONS[part] === newest?.section);
        if (isUndoing && newest && parts.length > 0 && !isNewest)
          report('an undo takes back another edit than the newest', { name, parts, newest });
        if (isUndoing) newest = undefined;
      }
    },
  };
};
