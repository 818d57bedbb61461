import { LayerTypeBit, RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import type { MakeCheck, Step } from '../Stage';
import { followLayerLives, isLayerEdit, listChangedLayers } from './layerLives';

/** A hand that turns a knob does not stop between two steps that follow so fast. */
const ONE_TURN_MS = 400;

const isTurning = ({ by, name }: Step) => by === 'desk' && (name === 'knob' || name === 'fader');

/** What the operator does by mouse or keyboard to the selected layers, without a click on them. */
const SELECTION_STEPS = ['deleteSelected', 'orderSelected', 'slideLayer', 'chooseLayer', 'paintLayer', 'holdStep'];
/** The keys of the desk that work on the selected layers. */
const SELECTION_KEYS = ['source', 'full', 'top', 'bottom', 'knob', 'fader'];
/** Nobody can know what another console has changed in the last moment. */
const UNSEEN_MS = 150;
/** So long the page may need to select the layer of a key. */
const SELECTING_MS = 1000;
/** So long a key may wait for its turn. */
const PATIENCE_MS = 6000;

const listSelected = () => useEditorStore.getState().selectedLayerIdData.map(({ sn, id }) => `${sn} ${id}`);

/** An edit of layers reaches only a layer that was there when the operator began it, and only the region at work. */
export const editsWhatWasMeant: MakeCheck = ({ report, panels }) => {
  const lives = followLayerLives();
  /** When the operator began the newest edit. */
  let begunAtMs = -Infinity;
  let isInProgramme = false;
  /** When another console last did something. */
  let foreignAtMs = Infinity;
  let step: Step | undefined;
  let turnedAtMs = -Infinity;
  let chosenAtMs = -Infinity;
  const wasLayerChosen = () => performance.now() - chosenAtMs < SELECTING_MS;
  /** Whether the newest step goes on with what an earlier one has begun. */
  let isGoingOn = false;

  const editedByMouse = new Set<string>();
  /** When a key was last meant for each layer. Its change may come when the next key is down. */
  const aimedAtMs = new Map<string, number>();
  /** The layers that a key shall work on. Without a list, the edit says itself which layer it is about. */
  let aims: readonly string[] | undefined;

  const isAimedAt = (name: string) => performance.now() - (aimedAtMs.get(name) ?? -Infinity) < PATIENCE_MS;
  const isAimedAtProgramme = () => useEditorStore.getState().activatedScreen?.sceneType === RegionFlag.PGM;

  /** Since when each layer is selected. What was chosen is the layer, not its id. */
  const selectedSinceMs = new Map<string, number>();

  function lookAtSelection(): void {
    const selected = listSelected();
    for (const name of selectedSinceMs.keys()) if (!selected.includes(name)) selectedSinceMs.delete(name);
    for (const name of selected) if (!selectedSinceMs.has(name)) selectedSinceMs.set(name, performance.now());
  }

  function begin(): void {
    begunAtMs = performance.now();
    const isOnChosen = step && (step.by === 'own' ? SELECTION_STEPS : SELECTION_KEYS).includes(step.name);
    if (isOnChosen) begunAtMs = Math.min(begunAtMs, ...selectedSinceMs.values());
    isInProgramme = isAimedAtProgramme();
    const isOnSelection = step?.by === 'desk' && SELECTION_KEYS.includes(step.name) && !wasLayerChosen();
    aims = isOnSelection ? listSelected() : undefined;
    for (const name of aims ?? []) aimedAtMs.set(name, performance.now());
    // What was begun by mouse may still wait when a key is pressed.
    if (step?.by === 'own') for (const name of listSelected()) editedByMouse.add(name);
  }

  return {
    onStep(next) {
      lookAtSelection();
      step = next;
      isGoingOn = next.name === 'enter' || (next.name.startsWith('slide') && panels.isHolding());
      // A hand that has chosen another layer means that one from then on.
      if (next.name === 'select') turnedAtMs = -Infinity;
      if (isTurning(next)) {
        isGoingOn = performance.now() - turnedAtMs < ONE_TURN_MS;
        turnedAtMs = performance.now();
      }
      // What is typed is meant for what was selected then. It is sent when the field is left.
      if (next.name === 'type') begin();
    },
    onOther() {
      foreignAtMs = performance.now();
    },
    onWish(wish) {
      if (wish === 'select') {
        selectedSinceMs.clear();
        lookAtSelection();
      }
      if (wish === 'select' && step?.by === 'desk') chosenAtMs = performance.now();
      if ((wish === 'edit' || wish === 'set') && !isGoingOn) begin();
    },
    onChange(change) {
      if (isLayerEdit(change)) {
        for (const { name, was, is } of listChangedLayers(change)) {
          // A cut layer moves along with its fill layer.
          if (!was || was.fillId) continue;
          const isOnlyOrder = is && JSON.stringify({ ...was, zorder: 0 }) === JSON.stringify({ ...is, zorder: 0 });
          if (isOnlyOrder) continue;
          const isOnAir = was.layerIdObj.sceneType === RegionFlag.PGM;
          const bornAtMs = lives.findBirthMs(name);
          if (bornAtMs >= foreignAtMs && performance.now() - bornAtMs < UNSEEN_MS) continue;
          const detail = { request: change.request, name, begunAtMs, bornAtMs, step };
          if (bornAtMs > begunAtMs)
            report(`an edit reaches another layer than was meant${isOnAir ? ', on air' : ''}`, detail);
          else if (aims && !isAimedAt(name) && !editedByMouse.has(name))
            report('a key changes a layer that was not selected', { ...detail, aims });
          else if (isOnAir && !isInProgramme && was.layerIdObj.type !== LayerTypeBit.osd)
            report('an edit for the preview changes the programme', detail);
        }
      }
      lives.note(change);
    },
  };
};
