import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { listSwitchRuns } from '../../../../web/veskos/scenes/switching/SwitchRun';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step, Wish } from '../Stage';
import { followLayerLives } from './layerLives';

/** Nobody can know what another console has changed in the last moment. */
const UNSEEN_MS = 150;

const SWITCHES: readonly Wish[] = ['cut', 'take', 'match', 'tbar', 'load'];
const CHOOSES_SCREENS = /^(screen|smallScreen)$/;
const TELLS_ANEW = /^(createScreen|mosaic|cutFill|deviceAway|disconnect|noAnswer)$/;

const listSelected = () => useEditorStore.getState().selectedLayerIdData.map(({ sn, id }) => `${sn} ${id}`);

/** What the operator has selected by a click stays selected until the next press, whatever has waited until then. */
export const keepsTheSelection: MakeCheck = ({ report, losesReports, isDrawing }) => {
  const lives = followLayerLives();
  /** The layer that was clicked, by its name and by what it is called, and whether a screen key before it still waits. */
  let clicked: { name: string; title: string; atMs: number; isKeyLate: boolean } | undefined;

  /** Whether a busy page has still to take up a screen key. The canvas then goes to that screen, and lets go of layers. */
  let isKeyWaiting = false;

  let selectedBefore: readonly string[] = [];
  /** The steps that have switched, or loaded presets. */
  const switches = new Set<Step | undefined>();

  /** Whether devices have left the project. They come back with nothing selected. */
  let haveLeft = false;

  /**
   * Whether reports were lost, or all layers were told anew, as after a new screen, other outputs, a new cut layer, a lost
   * answer or connection, or what another console has done.
   * Nobody knows then whether a layer is still the same one, and the page lets go of it.
   */
  let isBlind = false;

  const findTitle = (name: string) =>
    useEditorStore.getState().layerList.find(({ sn, layerId }) => `${sn} ${layerId}` === name)?.general.name;

  function look(): void {
    if (!clicked || haveLeft) return;
    const { name, title, atMs, isKeyLate } = clicked;
    const selected = listSelected();
    const isThere = findTitle(name) === title && lives.findBirthMs(name) < atMs - UNSEEN_MS;
    // A switch, load or late screen key may let go of the layer when it comes, and then nothing is selected.
    const mayLetGo = isBlind || isKeyLate || switches.size > 0;
    if (isThere && !selected.includes(name) && !(mayLetGo && selected.length === 0))
      report('an earlier press takes the selection away from a newer click', { clicked, selected });
  }

  return {
    onStep({ by, name }) {
      haveLeft ||= name === 'devicesLeave';
      isBlind ||= losesReports() || by === 'other' || TELLS_ANEW.test(name);
      look();
      isKeyWaiting = (isKeyWaiting && isDrawing()) || (by === 'desk' && CHOOSES_SCREENS.test(name));
      selectedBefore = listSelected();
      // A switch gives the layers other ids, whoever has asked for it.
      if (by !== 'fault' || name === 'restart') clicked = undefined;
    },
    onWish(wish, result) {
      if (SWITCHES.includes(wish)) switches.add(findCause());
      const [name] = Array.isArray(result) ? result : [];
      // A click on what is selected already changes nothing, and tells the page nothing.
      // During a switch, the page still shows the layers of the look that goes.
      const isPassing = listSwitchRuns().some(({ seq }) => seq > 0);
      if (wish === 'select' && !selectedBefore.includes(name) && !isPassing)
        clicked = name && { name, title: findTitle(name), atMs: performance.now(), isKeyLate: isKeyWaiting };
    },
    onChange(change) {
      lives.note(change);
      // Another look has layers of its own, however much they are like those before.
      const isSwitch = switches.has(findCause()) || findCause()?.by === 'other';
      const hasOtherLayers = [A, B].some(
        (sn) => change.before.devices[sn]?.layerList !== change.after.devices[sn]?.layerList,
      );
      if (isSwitch && hasOtherLayers) clicked = undefined;
    },
    atRest: look,
  };
};
