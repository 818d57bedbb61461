import type { KeyFace } from '../../../../simulator/desk/deskView';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetDialogAtom } from '../../../../web/veskos/scenes/panel/presetDialog';
import { A, B } from '../../showBench';
import type { MakeCheck, Wish } from '../Stage';
import { listChangedLayers } from './layerLives';
import { listSwitchedScreens } from './readLook';
import { findWish } from './requests';

/** What acts on the chosen screens. */
const SWITCHES: readonly Wish[] = ['black', 'freeze', 'cut', 'match', 'take', 'tbar'];
/** So long a key may wait for the page. */
const PATIENCE_MS = 6000;

const isOn = (key?: KeyFace) => key !== undefined && key.light !== 'off';

/** A key of the desk does what it showed when it was pressed, to what was chosen then. */
export const keysMeanWhatTheyShow: MakeCheck = ({ report, desk, service }) => {
  let preset: { label: string; isForSaving: boolean; atMs: number } | undefined;
  /** The source keys that may still wait for their turn. */
  let sources: { label: string; atMs: number }[] = [];
  /** When a source was last dropped by mouse, and a preset loaded so. Both may still wait. */
  let droppedAtMs = -Infinity;
  let loadedAtMs = -Infinity;
  /** The screens that the operator has chosen or let go of by their keys, since the desk last showed all of it. */
  const chosen = new Map<string, boolean>();
  let switched: { wish: Wish; screens: Map<string, boolean>; atMs: number } | undefined;

  const nameOfScreen = (guid: string) =>
    useEditorStore.getState().screenListModel.find((screen) => screen.guid === guid)?.name ?? guid;

  return {
    onStep({ by, name }) {
      // The page selects by itself then.
      if (by !== 'desk') chosen.clear();
      if (by === 'own') preset = undefined;
      if (by === 'own') sources = [];
      if (by === 'own' && (name === 'source' || name === 'create')) droppedAtMs = performance.now();
      if (by === 'own' && name === 'load') loadedAtMs = performance.now();
    },
    onKey(area, key) {
      const { label = '' } = key;
      const atMs = performance.now();
      const { functions } = desk.read().keys;
      // The desk may light late what the page shows already.
      const isForSaving =
        presetDialogAtom.get()?.kind === 'save' || isOn(functions.find((one) => one.label === 'SAVE'));
      const isForDeletion = isOn(functions.find(({ label }) => label === 'DEL'));
      if (area === 'presets') preset = { label, isForSaving, atMs };
      if (area === 'sources') sources.push({ label, atMs });
      if (area === 'screens' && !isForDeletion) chosen.set(label, !(chosen.get(label) ?? isOn(key)));
    },
    onWish(wish, result) {
      // A T-bar on its way goes on with the screens with which it has begun.
      const isGoingOn = wish === 'tbar' && useEditorStore.getState().tbarPercent > 0;
      if (!SWITCHES.includes(wish) || isGoingOn) return;
      switched = result === undefined ? { wish, screens: new Map(chosen), atMs: performance.now() } : undefined;
    },
    onChange(change) {
      if (change.isFromOther || !/^PUT layers\/(source|create)$/.test(change.request ?? '')) return;
      const labels = sources.flatMap(({ label, atMs }) => (performance.now() - atMs > PATIENCE_MS ? [] : label));
      if (labels.length === 0 || performance.now() - droppedAtMs < PATIENCE_MS) return;
      for (const { is } of listChangedLayers(change)) {
        const shown = is?.source.general.sourceName;
        if (shown !== undefined && !labels.includes(shown))
          report('a source key shows another source than its own', { labels, shown });
      }
    },
    onSend(name, body) {
      if (name === 'POST vexhub/preset/apply' && preset && performance.now() - preset.atMs < PATIENCE_MS) {
        const { label, isForSaving } = preset;
        preset = undefined;
        if (isForSaving) report('a preset key loads while a preset is to be saved', { label });
        const names = [A, B].flatMap((sn) =>
          (service.state.devices[sn]?.presetList ?? []).flatMap((one) => (body.includes(one.guid) ? one.name : [])),
        );
        const isByMouse = performance.now() - loadedAtMs < PATIENCE_MS;
        if (!isByMouse && names.length > 0 && !names.some((one) => label.includes(one) || one.includes(label)))
          report('a preset key loads another preset than it shows', { label, names });
      }
      if (switched && switched.wish === findWish(name, body) && performance.now() - switched.atMs < PATIENCE_MS) {
        const { screens } = switched;
        switched = undefined;
        const meant = listSwitchedScreens(body).map(nameOfScreen);
        const wrong = meant.filter((one) => screens.get(one) === false);
        if (wrong.length > 0) report('a key switches a screen that was let go of', { wrong, meant });
      }
    },
  };
};
