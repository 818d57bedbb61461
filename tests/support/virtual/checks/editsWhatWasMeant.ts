import { LayerTypeBit, RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, MeantValue, Step } from '../Stage';
import {
  followLayerLives,
  isCreation,
  isLayerEdit,
  listChangedInputs,
  listChangedLayers,
  listChangedScreens,
} from './layerLives';
import { EXCHANGES } from './requests';

/** A hand that turns a knob does not stop between two steps that follow so fast. */
const ONE_TURN_MS = 400;
/** Nobody can know what another console has changed until the reports have come, and in the moment after that. */
const UNSEEN_MS = 125;
/** So long the page may need to select the layer of a key, which the next keys mean. */
const SELECTING_MS = 1000;
/** The page shows the look of a preset this long before the slowest devices have made its layers. */
const LOADING_MS = 1700;
/** So long a switch or preset waits for the answer to edits, but for the time that it needs to leave. */
const LONGEST_WAY_MS = 950;
/** So long a key of the desk is on its way. */
const KEY_WAY_MS = 50;
/** So long a press may wait for its turn. */
const PATIENCE_MS = 6000;
/** The same behind what a device does not answer. The page shows all the while what it is to become. */
const UNANSWERED_PATIENCE_MS = 26_000;
/** Requests that set something of inputs or screens. What follows from it for their outputs is not meant by itself. */
const SETTINGS = { 'PUT interface/(?!cutout/color)': listChangedInputs, 'PUT screen/(?!select)': listChangedScreens };

/** What the operator wanted to change with one press, or with all that one hand does without letting go. */
interface Aim {
  /** Since when the operator means each thing. What he has chosen is the thing, not its id. */
  sinceMs: ReadonlyMap<string, number>;
  /** The layer that a key of the desk showed, by what it is called. The page may learn late that it is selected. */
  title?: string;
  /** Whether a small desk has chosen a layer a moment before, and only it knows which. */
  isOfSmallDesk: boolean;
  isInProgramme: boolean;
  /** Whether it clears a whole region. That means as well what the operator's own switch is bringing there. */
  isClearing?: boolean;
  /** When it began. */
  begunAtMs: number;
  /** When the hand last did something for it. */
  atMs: number;
}

const isTurning = ({ by, name }: Step) => by === 'desk' && (name === 'knob' || name === 'fader');
const listSelected = () => useEditorStore.getState().selectedLayerIdData.map(({ sn, id }) => `${sn} ${id}`);
/** The name of a control's layer goes on after its id, so that it names no other one. */
const toName = (thing: string) => thing.split(' ').slice(0, 2).join(' ');

/**
 * Whatever an operator does by mouse, keyboard, field, key or knob changes only what he meant then: the things of the
 * control, or the layers that were selected.
 */
export const editsWhatWasMeant: MakeCheck = ({ report, panels, service, device, desk, findReportedMs }) => {
  const lives = followLayerLives();
  const aims: Aim[] = [];
  /** What the operator has edited or made already. An undo may reach all of it. */
  const touched = new Set<string>();
  /** When the operator has made each layer. It is given its values after that. */
  const madeAtMs = new Map<string, number>();
  /** When the operator has loaded presets. */
  const loadsAtMs: number[] = [];
  let patienceMs = PATIENCE_MS;
  const isRecent = (atMs = -Infinity) => performance.now() - atMs < patienceMs;
  /** When another console first did something. */
  let foreignSinceMs = Infinity;
  let step: Step | undefined;
  let turnedAtMs = -Infinity;
  /** The layer that was last selected by its key. */
  let keyed = { title: '', atMs: -Infinity };
  /** When a small desk has last chosen a layer. */
  let chosenBySmallAtMs = -Infinity;
  /** Whether the newest step goes on with what an earlier one has begun. */
  let isGoingOn = false;
  const steppedAtMs = new Map<Step | undefined, number>();
  /** When a switch or preset has last left that had waited for edits as long as it may. */
  let impatientAtMs = -Infinity;
  /** When the last switch of this operator has left. */
  let switchedAtMs = Infinity;
  /** When one has last left that had waited for anything. What was changed meanwhile may leave at the same moment. */
  let patientAtMs = -Infinity;

  /** Since when each layer is selected. */
  const selectedSinceMs = new Map<string, number>();

  function lookAtSelection(): void {
    const selected = listSelected();
    for (const name of selectedSinceMs.keys()) if (!selected.includes(name)) selectedSinceMs.delete(name);
    for (const name of selected) if (!selectedSinceMs.has(name)) selectedSinceMs.set(name, performance.now());
  }

  /** The settings of a cut layer are also those of its fill layer. */
  function withFill(name: string): string[] {
    const [sn = '', id] = name.split(' ');
    const layers = [A, B].includes(sn) ? device(sn).layerList : [];
    const fillId = layers.find(({ layerId }) => String(layerId) === id)?.fillId;
    return fillId ? [name, `${sn} ${fillId}`] : [name];
  }

  function begin(things?: readonly string[]): void {
    const atMs = performance.now();
    lookAtSelection();
    const isUndo = step?.by === 'own' && step.name === 'undo';
    const isKeyed = step?.by === 'desk' && atMs - keyed.atMs < SELECTING_MS;
    // A knob may still move what it shows.
    const listChosen = () => (isKeyed && step && !isTurning(step) ? [] : listSelected());
    const names = things?.map(toName).flatMap(withFill) ?? (isUndo ? [...touched] : listChosen());
    aims.push({
      sinceMs: new Map(names.map((name) => [name, things || isUndo ? atMs : (selectedSinceMs.get(name) ?? atMs)])),
      title: isKeyed ? keyed.title : undefined,
      isOfSmallDesk: atMs - chosenBySmallAtMs < SELECTING_MS,
      isInProgramme: useEditorStore.getState().activatedScreen?.sceneType === RegionFlag.PGM,
      begunAtMs: atMs,
      atMs,
    });
  }

  /** What is held or typed counts until the hand lets go. */
  function goOnWithHeld(): void {
    const aim = aims.at(-1);
    if (aim && panels.isAtWork()) aim.atMs = performance.now();
  }

  /** Says when an edit that is carried out now meets something that no press of late was about. */
  function judge(name: string, shown: string, bornAtMs: number, isInPreview: boolean, detail: object): void {
    goOnWithHeld();
    const current = aims.filter(({ atMs }) => performance.now() - atMs < patienceMs);
    if (current.some(({ isOfSmallDesk }) => isOfSmallDesk)) return;
    const meant = current.filter(({ sinceMs, title }) => title === shown || sinceMs.has(name));
    const loads = loadsAtMs.filter((atMs) => bornAtMs > atMs && bornAtMs - atMs < LOADING_MS);
    const alive = meant.filter(({ sinceMs, begunAtMs, atMs }) => {
      const meantSinceMs = sinceMs.get(name) ?? atMs;
      // He may also have chosen it before the page could show that another console takes it away for a while.
      const seenAtMs = meantSinceMs - (meantSinceMs < foreignSinceMs ? 0 : UNSEEN_MS);
      const isSame =
        bornAtMs <= meantSinceMs || [meantSinceMs, seenAtMs].some((thenMs) => lives.hasNamed(name, thenMs));
      // After his own switch the operator means what he sees selected then.
      const isSeen = begunAtMs > bornAtMs && bornAtMs >= switchedAtMs;
      return isSame || isSeen || loads.some((loadedAtMs) => meantSinceMs >= loadedAtMs);
    });
    const where = isInPreview ? '' : ', on air';
    if (meant.length === 0) report(`a press changes what was not meant${where}`, { ...detail, aims: current });
    else if (alive.length === 0) report(`an edit reaches another layer than was meant${where}`, { ...detail, meant });
    else if (!isInPreview && !alive.some(({ isInProgramme }) => isInProgramme))
      report('an edit for the preview changes the programme', detail);
  }

  return {
    onStep(next) {
      lookAtSelection();
      step = next;
      steppedAtMs.set(next, performance.now());
      // What is dropped over the programme is selected by that.
      if (next.name.startsWith('drop')) turnedAtMs = -Infinity;
      if (next.name === 'smallLayer') chosenBySmallAtMs = performance.now();
      if (/^(noAnswer|noEffect|lostSilently)$/.test(next.name)) patienceMs = UNANSWERED_PATIENCE_MS;
      const aim = aims.at(-1);
      goOnWithHeld();
      isGoingOn = panels.goesOn(next.name);
      if (isTurning(next)) {
        isGoingOn = performance.now() - turnedAtMs < ONE_TURN_MS;
        if (aim && isGoingOn) aim.atMs = performance.now();
      }
    },
    onKey(area, { label: title = '' }) {
      const [aim, atMs] = [aims.at(-1), performance.now()];
      if (area === 'presets') loadsAtMs.push(atMs);
      if (area !== 'layers' || aim?.atMs !== atMs) return;
      const armedFor = service.state.desk.panel?.armedFor;
      // After DEL was held, a key clears its whole region.
      const isShown = ({ general }: LayerRecord) => armedFor === 'clearing' || general.name === title;
      const shown = [A, B].flatMap((sn) =>
        device(sn)
          .layerList.filter(isShown)
          .map(({ layerId }) => [`${sn} ${layerId}`, atMs] as const),
      );
      // The desk may still show the region that was chosen before.
      const isInProgramme = desk.read().keys.screens.some(({ notes }) => notes.includes('PGM'));
      Object.assign(aim, { title, sinceMs: new Map(shown), isInProgramme, isClearing: armedFor === 'clearing' });
      if (!armedFor && step?.name === 'layer') keyed = { title, atMs };
    },
    onOther() {
      foreignSinceMs = Math.min(foreignSinceMs, performance.now());
    },
    onWish(wish, result) {
      if (wish === 'load') loadsAtMs.push(performance.now());
      if (wish === 'select') {
        // A hand that has chosen another layer means that one from then on.
        turnedAtMs = -Infinity;
        keyed.atMs = -Infinity;
        selectedSinceMs.clear();
        lookAtSelection();
      }
      // A knob that works on nothing has begun nothing.
      if (wish === 'edit' && step && isTurning(step)) turnedAtMs = performance.now();
      if ((wish === 'edit' || wish === 'hold' || wish === 'set') && !isGoingOn)
        begin(wish === 'set' ? (result as MeantValue).things : undefined);
    },
    onSend(name) {
      const waitedMs = performance.now() - (steppedAtMs.get(findCause()) ?? Infinity);
      if (!EXCHANGES.includes(name)) return;
      switchedAtMs = performance.now();
      if (waitedMs > LONGEST_WAY_MS) impatientAtMs = performance.now();
      else if (waitedMs > KEY_WAY_MS) patientAtMs = performance.now();
    },
    onChange(change) {
      const { request = '', isFromOther } = change;
      const isMade = isCreation(change);
      for (const { name, was, is } of isLayerEdit(change) || isMade ? listChangedLayers(change) : []) {
        // A layer that gets a place in the order, or a number, takes it from another one.
        const withoutOrder = (layer: LayerRecord) => JSON.stringify({ ...layer, zorder: 0, serial: 0 });
        const isOnlyOrder = was && is && withoutOrder(was) === withoutOrder(is);
        if (isMade && !was) madeAtMs.set(name, performance.now());
        // The first device of a screen passes the switch and the colour of its background on to the others.
        const isPassedOn = change.sn !== undefined && !name.startsWith(`${change.sn} `);
        // A cut layer moves along with its fill layer.
        if (was && !was.fillId && !isPassedOn && !isOnlyOrder && !isRecent(madeAtMs.get(name))) {
          const bornAtMs = lives.findBirthMs(name, request);
          // A slow device may carry out what was sent before or beside such a switch only after it.
          const isOverdue =
            (change.sentAtMs < impatientAtMs && impatientAtMs <= bornAtMs) ||
            (change.sentAtMs === patientAtMs && patientAtMs <= bornAtMs);
          const isUnseen = bornAtMs >= foreignSinceMs && change.sentAtMs < findReportedMs(bornAtMs) + UNSEEN_MS;
          const { type, sceneType } = was.layerIdObj;
          // Texts and pictures lie over the programme alone, and the page finds the one on which something is dropped.
          const isOverlay = type === LayerTypeBit.osd;
          const isInPreview = sceneType !== RegionFlag.PGM || isOverlay;
          const isCleared =
            !is &&
            bornAtMs >= switchedAtMs &&
            bornAtMs < foreignSinceMs &&
            aims.some((aim) => aim.isClearing && isRecent(aim.atMs) && aim.isInProgramme !== isInPreview);
          if (!isUnseen && !isOverdue && !isCleared && !(isOverlay && findCause()?.name.startsWith('drop')))
            judge(name, was.general.name, bornAtMs, isInPreview, { request, name, bornAtMs, step });
        }
        touched.add(name);
      }
      for (const [start, listOf] of Object.entries(SETTINGS)) {
        if (isFromOther || !new RegExp(`^${start}`).test(request)) continue;
        // A setting may wait for long, since its control shows it all the while.
        for (const { name } of listOf(change))
          if (!aims.some(({ sinceMs }) => sinceMs.has(name)))
            report('a setting changes what was not meant', { request, name, step });
      }
      lives.note(change);
    },
  };
};
