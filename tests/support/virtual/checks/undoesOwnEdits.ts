import type { ServiceState } from '../../../../simulator/model/state';
import { isEqual } from '../../../../web/common/isEqual';
import { LayerTypeBit, RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck } from '../Stage';
import { isCreation, isLayerEdit, listChangedLayers } from './layerLives';
import { listDifferences } from './listDifferences';

/** After this time without a press nothing is under way, and after the longer one also if a fault may hold it up. */
const QUIET_MS = 900;
const SURELY_QUIET_MS = 2400;
/** What the page sends for an edit. One that has sent nothing may have nothing to change. */
const BEGINNING = /assess|^(PUT|POST|DELETE) (vexhub\/)?layers(?!\/select)/;
/** The layer and the part of it that a request sets. Not every request names the device in its body. */
const SET_PART = /"layerId":(\d+),(?:"sn":"[^"]+",)?"(\w+)"/g;
/** Faults that only make things late, and are over when all is at rest. */
const DELAYS = /^(slow|busyPage|lateReports|doubledReports)/;

/** The cut layer of a pair is made with that, and outlasts it unseen. */
const isSwitchedOffCut = ({ enable, layerIdObj: { type } }: LayerRecord) =>
  type === LayerTypeBit.cut && enable === OnOff.off;

/** All that can be set of the layers in the previews, whatever ids they have. */
const readPreviews = ({ devices }: ServiceState) =>
  [A, B].map((sn) =>
    (devices[sn]?.layerList ?? [])
      .filter(({ layerIdObj: { sceneType, type } }) => sceneType === RegionFlag.PVW && type !== LayerTypeBit.bkg)
      .filter((layer) => !isSwitchedOffCut(layer))
      .sort((a, b) => a.zorder - b.zorder)
      .map(({ layerId, zorder, cutId, fillId, ...layer }) => ({
        ...layer,
        layerIdObj: { ...layer.layerIdObj, id: undefined },
        cutout: { ...layer.cutout, cursor: undefined },
      })),
  );
type Previews = ReturnType<typeof readPreviews>;

/** The parts of a layer that have changed, but its place among the others, which also follows from theirs. */
const listChangedParts = (was: LayerRecord, is: LayerRecord) =>
  (Object.keys(is) as (keyof LayerRecord)[]).filter((part) => part !== 'zorder' && !isEqual(was[part], is[part]));

/** An undo leaves all as it was before the newest edit, and changes only what the operator has changed before. */
export const undoesOwnEdits: MakeCheck = ({ report, service, panels }) => {
  /** What the operator has changed: a layer as a whole, or a part of it. */
  const touched = new Set<string>();
  const isUndoing = () => findCause()?.name === 'undo';

  /** The previews before each edit that can be taken back, as far as all was quiet between them. */
  let edits: { before: Previews; hasBegun: boolean; hasChanged: boolean }[] = [];
  let expected: Previews | undefined;
  let pressedAtMs = -Infinity;
  /** Whether all was over before the newest press. */
  let isQuiet = true;
  /** Whether a fault may hold up the next press, or has held up an earlier one. */
  let isDelaying = false;
  let isDelayed = false;
  let isTroubled = false;
  /** Whether the hand goes on with what it holds, which is one edit. */
  let isGoingOn = false;
  /** Whether a field is still open from before, whose value becomes the newest edit only when it is left. */
  let isFieldOpen = false;

  function forget(): void {
    edits = [];
    expected = undefined;
  }

  function compare(): void {
    const differences = expected ? listDifferences(readPreviews(service.state), expected) : [];
    if (differences.length > 0) report('an undo does not bring back what was before the newest edit', differences);
    expected = undefined;
  }

  function noteEdit(): void {
    if (isGoingOn) return;
    if (!isQuiet || isFieldOpen) forget();
    else if (!isTroubled) edits.push({ before: readPreviews(service.state), hasBegun: false, hasChanged: false });
  }

  function noteUndo(): void {
    while (isQuiet && edits.length > 0 && !edits.at(-1)?.hasChanged) edits.pop();
    const newest = edits.pop();
    expected = newest?.hasBegun ? newest.before : undefined;
    if (!expected) forget();
  }

  return {
    onStep({ name, by }) {
      if (by === 'fault') {
        isDelaying = true;
        isTroubled ||= !DELAYS.test(name);
        if (isTroubled) forget();
        return;
      }
      isQuiet = performance.now() - pressedAtMs > (isDelayed ? SURELY_QUIET_MS : QUIET_MS);
      isDelayed ||= isDelaying;
      isGoingOn = panels.goesOn(name);
      isFieldOpen = !isGoingOn && panels.isAtWork();
      if (isQuiet) compare();
      else if (expected) forget();
      pressedAtMs = performance.now();
    },
    onWish(wish) {
      if (isUndoing() && wish === 'create') noteUndo();
      if (!isUndoing() && ['edit', 'set', 'hold'].includes(wish)) noteEdit();
    },
    onSend(name) {
      const newest = edits.at(-1);
      if (newest && BEGINNING.test(name)) newest.hasBegun = true;
    },
    onReply(_name, isAccepted, _isByFault, body) {
      if (isAccepted) return;
      forget();
      // A gesture whose value was refused sends it once more when it ends, which an undo makes it do before its own work.
      if (isUndoing()) return;
      for (const [, id, part] of body.matchAll(SET_PART)) for (const sn of [A, B]) touched.add(`${sn} ${id} ${part}`);
    },
    onChange(change) {
      if (!isLayerEdit(change) && !isCreation(change)) {
        if (!isEqual(readPreviews(change.before), readPreviews(change.after))) forget();
        return;
      }
      const newest = edits.at(-1);
      if (newest && !isUndoing()) newest.hasChanged = true;
      for (const { name, was, is } of listChangedLayers(change)) {
        // An edit of the programme cannot be taken back, and older ones neither from then on.
        if ((was ?? is)?.layerIdObj.sceneType === RegionFlag.PGM) forget();
        const isOwn = touched.has(name);
        if (!was || !is) {
          if (was && isUndoing() && !isOwn) report('an undo deletes a layer of somebody else', { name });
          touched.add(name);
          continue;
        }
        for (const part of listChangedParts(was, is)) {
          if (isUndoing() && !isOwn && !touched.has(`${name} ${part}`))
            report('an undo changes what the operator has not touched', { name, part });
          touched.add(`${name} ${part}`);
        }
      }
    },
    atRest: compare,
  };
};
