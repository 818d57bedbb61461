import type { KeyArea, KeyFace } from '../../../../simulator/desk/deskView';
import { listPresetScreenGuids } from '../../../../web/veskos/device/presets/presetList';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { presetsAtom } from '../../../../web/veskos/scenes/list/presets';
import { presetDialogAtom } from '../../../../web/veskos/scenes/panel/presetDialog';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step, Wish } from '../Stage';
import { listChangedLayers, nameChosenSource } from './layerLives';
import { listSwitchedScreens } from './readLook';
import { findWish } from './requests';

/** What acts on the chosen screens. */
const SWITCHES: readonly Wish[] = ['black', 'freeze', 'cut', 'match', 'take', 'tbar'];

/** For so long a project is closed before it is opened again. */
const LONGEST_CLOSURE_MS = 200;

const isOn = (key?: KeyFace) => key !== undefined && key.light !== 'off';

/** A key of the desk does what it showed when it was pressed, to what was chosen then. */
export const keysMeanWhatTheyShow: MakeCheck = ({ report, desk, service, listWords }) => {
  /** The key that each step has pressed, and whether a preset was to be saved then. */
  const keys = new Map<Step | undefined, { area: KeyArea; label: string; isForSaving: boolean }>();
  /** The screens that keys have let go of since the desk last showed all of it, with the step of each. */
  const letGo = new Map<string, Step | undefined>();
  /** When the operator has last closed the project, to open it again. Until then the desk shows what was in it. */
  let closedAtMs = -Infinity;
  /** The same at each step that switches. */
  const switched = new Map<Step | undefined, typeof letGo>();

  const isOnKey = (name: string, label: string) => label.includes(name) || name.includes(label);
  const nameOfScreen = (guid: string) =>
    useEditorStore.getState().screenListModel.find((screen) => screen.guid === guid)?.name ?? guid;

  return {
    onStep({ by, name }) {
      if (name === 'reopenProject') closedAtMs = performance.now();
      // The page selects by itself then, or the small desk has chosen a screen again.
      if (by !== 'desk' || name === 'smallScreen') letGo.clear();
    },
    onKey(area, key) {
      const { label = '' } = key;
      const { functions } = desk.read().keys;
      // The desk may light late what the page shows already.
      const isForSaving =
        presetDialogAtom.get()?.kind === 'save' || isOn(functions.find((one) => one.label === 'SAVE'));
      // After DEL or BACKUP a key does only that, or nothing.
      const isForOther = functions.some((one) => (one.label === 'DEL' || one.label === 'BACKUP') && isOn(one));
      keys.set(findCause(), { area, label, isForSaving });
      // The page chooses the screens of a preset that is loaded.
      if (area === 'presets' && !isForSaving && !isForOther)
        for (const { name, sceneInfoList } of presetsAtom.get())
          if (isOnKey(name, label))
            for (const guid of listPresetScreenGuids(sceneInfoList)) letGo.delete(nameOfScreen(guid));
      // The desk tells by the light whether a press chooses the screen or lets it go.
      if (area !== 'screens' || isForOther || performance.now() - closedAtMs < LONGEST_CLOSURE_MS) return;
      if (isOn(key)) letGo.set(label, findCause());
      else letGo.delete(label);
    },
    onWish(wish, result) {
      // A T-bar on its way goes on with the screens with which it has begun.
      const isGoingOn = wish === 'tbar' && useEditorStore.getState().tbarPercent > 0;
      if (SWITCHES.includes(wish) && !isGoingOn && result === undefined) switched.set(findCause(), new Map(letGo));
    },
    onChange(change) {
      const key = keys.get(findCause());
      if (key?.area !== 'sources' || !/^PUT layers\/(source|create)$/.test(change.request ?? '')) return;
      for (const { name, is } of listChangedLayers(change)) {
        const device = change.after.devices[name.split(' ')[0] ?? ''];
        const given = device && is && nameChosenSource(device, is);
        if (given !== undefined && given !== key.label)
          report('a source key gives another source than its own', { key, given });
      }
    },
    onSend(name, body) {
      const [key, strange] = [keys.get(findCause()), switched.get(findCause())];
      if (name === 'POST vexhub/preset/apply' && key) {
        const shares = [A, B].flatMap((sn) => service.state.devices[sn]?.presetList ?? []);
        const serials = shares.flatMap(({ guid, serial }) => (body.includes(guid) ? serial : []));
        // A device that was away while another console saved over the preset still has its old name.
        const names = shares.flatMap(({ serial, name }) => (serials.includes(serial) ? name : []));
        if (key.isForSaving) report('a preset key loads while a preset is to be saved', key);
        if (names.length > 0 && !names.some((one) => isOnKey(one, key.label)))
          report('a preset key loads another preset than it shows', { key, names });
      }
      const wish = findWish(name, body);
      if (strange && wish && SWITCHES.includes(wish)) {
        const meant = listSwitchedScreens(body).map(nameOfScreen);
        // A screen key that was refused in words has changed nothing.
        const wrong = meant.filter((one) => strange.has(one) && listWords(strange.get(one)).length === 0);
        if (wrong.length > 0) report('a key switches a screen that was let go of', { wrong, meant });
      }
    },
  };
};
