import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../../common/isEqual';
import { createSetting } from '../../../../kit/form/createSetting';
import { confirmChange, readAnswer } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { repeatChange } from '../../../api/changes/repeatChange';
import { tellUnder } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import {
  deleteMediaKvmPreset,
  getMediaKvmPreset,
  postMediaKvmPreset,
  putMediaKvmPreset,
  putMediaKvmPresetActive,
} from '../../../api/endpoints/videoStation';
import { keepReadable } from '../../../device/reports/serviceData';
import { holdRereadsUntil } from '../../../device/reread/drawnAhead';
import { KvmSource } from '../../../foundation/enums/peripherals';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage } from '../../../foundation/messages/lookup';
import type { KvmPresetRecord } from '../../../foundation/types/peripherals';
import { type KvmSettings, setScreenCount } from './kvmScreens';

/** How long a card waits for further edits, so that a burst of them becomes one request. */
const EDIT_REST_MS = 300;

const tell = tellUnder('media-panel-kvm-title');

const toSettings = ({ id: _id, active: _active, ...settings }: KvmPresetRecord): KvmSettings => settings;

export type KvmPresetStore = ReturnType<typeof createKvmPresetStore>;

/**
 * Makes the store of one panel, with the KVM presets of the service. An edit that is still on its way when the panel
 * closes is sent all the same, so each panel has a store of its own.
 */
export function createKvmPresetStore() {
  const store = createStore<{ kvmPresetList: readonly KvmPresetRecord[] }>(() => ({ kvmPresetList: [] }));
  const list = () => store.getState().kvmPresetList;
  /** The service reports no change of another console, so the list is read before each edit. */
  const kept = keepReadable(
    'kvm presets',
    { get: list, set: (kvmPresetList) => store.setState({ kvmPresetList }) },
    getMediaKvmPreset,
    (told): readonly KvmPresetRecord[] => told,
  );
  const find = (id: number) => list().find((preset) => preset.id === id);
  const replace = (id: number, change: Partial<KvmPresetRecord>) =>
    kept.change((presets) => presets.map((preset) => (preset.id === id ? { ...preset, ...change } : preset)));
  /** The preset that the service did not want to activate by itself. It is not tried again and again. */
  let refusedId: number | undefined;
  /** The presets that the service has been asked to delete, and still has. */
  const leaving = new Set<number>();

  /** Keeps what is drawn of an edit in the list, however often that is read until the service has answered. */
  function follow({ settled }: { settled: Promise<unknown> }): undefined {
    holdRereadsUntil([kept.name], settled);
  }

  const presetSetting = createSetting<KvmPresetRecord, KvmSettings, Failure>({
    read: toSettings,
    nameOf: ({ id }) => String(id),
    receiverOf: ({ id }) => String(id),
    track: ({ id }) => ({ key: id, find: () => find(id) }),
    askUnseen: async () => !(await readPresets()),
    draw: (edits) => {
      for (const { thing, value } of edits) replace(thing.id, value);
    },
    async send(_receiver, [edit], repetition) {
      if (!edit) return undefined;
      const { id, active } = find(edit.thing.id) ?? edit.thing;
      let answer: ReturnType<typeof putMediaKvmPreset> | undefined;
      const failure = await repeatChange(() => {
        answer = putMediaKvmPreset({ ...edit.value, id, active });
        return answer;
      }, repetition);
      const answered = answer && (await readAnswer(answer));
      const shown = find(id);
      // The answer counts only while the preset is as it was sent. It is older than what has been typed since.
      if (answered && shown && isEqual(toSettings(shown), edit.value)) replace(id, toSettings(answered));
      return failure;
    },
    tellRefusal: (_receiver, failure) => tell(failure),
    readBack: () => readPresets(),
    follow,
    pace: { afterRestMs: EDIT_REST_MS },
  });

  /**
   * The preset in use, as a setting. It is one for the whole list: activating a preset ends the turn of the one before.
   */
  const activeSetting = createSetting<object, number | undefined, Failure>({
    read: () => list().find(({ active }) => active === OnOff.on)?.id,
    nameOf: () => 'active',
    receiverOf: () => 'active',
    track: () => ({ key: 'active', find: () => store }),
    draw([edit]) {
      kept.change((presets) =>
        presets.map((preset) => ({ ...preset, active: preset.id === edit?.value ? OnOff.on : OnOff.off })),
      );
    },
    async send(_receiver, [edit], repetition) {
      if (edit?.value === undefined) return undefined;
      const { value } = edit;
      const failure = await repeatChange(() => putMediaKvmPresetActive({ id: value, active: OnOff.on }), repetition);
      if (failure) refusedId = value;
      return failure;
    },
    tellRefusal: (_receiver, failure) => tell(failure),
    readBack: () => readPresets(),
    follow,
  });

  async function readPresets(): Promise<Failure | undefined> {
    const failure = await kept.read();
    if (!failure) refusedId = undefined;
    return failure;
  }

  const updatePresetActive = (id: number) => activeSetting.set([store], () => id);

  return {
    store,
    presetSetting,
    updatePresetActive,

    getKvm: readPresets,

    /** Activates a preset when none is in use, since one always has to be. */
    activateOne(): void {
      const [first] = list();
      const hasActive = list().some(({ active }) => active === OnOff.on);
      if (first && !hasActive && first.id !== refusedId) void updatePresetActive(first.id);
    },

    async addKvm(): Promise<void> {
      const blank = { name: formatMessage({ id: 'kvm-setting-preset-name' }), mainScreenIndex: 1, mediaScreens: [] };
      const { mediaScreens, ...settings } = setScreenCount({ ...blank, source: KvmSource.HIMIIN }, 1, 0);
      const known = list().map(({ id }) => id);
      const send = () =>
        postMediaKvmPreset({
          ...settings,
          active: list().length === 0 ? OnOff.on : OnOff.off,
          mediaScreens: mediaScreens.map(({ presetID: _none, ...screen }) => screen),
        });
      const isMade = () => list().some(({ id, name }) => !known.includes(id) && name === settings.name);
      const { failure, answer } = await createOnce(`kvm ${settings.name}`, send, readPresets, isMade);
      if (answer && !find(answer.id)) kept.change((presets) => [...presets, answer]);
      if (failure) tell(failure);
    },

    /** Whether these may be deleted, since one preset always has to stay. */
    leavesOne: (ids: readonly number[]) => list().some(({ id }) => !ids.includes(id) && !leaving.has(id)),

    async deleteKvm(ids: readonly number[]): Promise<void> {
      for (const id of ids) leaving.add(id);
      const failure = await confirmChange(deleteMediaKvmPreset([...ids]), readPresets, () => !ids.some(find));
      for (const id of ids) leaving.delete(id);
      if (failure) tell(failure);
      else kept.change((presets) => presets.filter(({ id }) => !ids.includes(id)));
    },
  };
}
