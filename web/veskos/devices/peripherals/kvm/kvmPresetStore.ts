import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../../common/isEqual';
import { createSetting } from '../../../../kit/form/createSetting';
import { toast } from '../../../../kit/toast/toast';
import { confirmChange, readAnswer } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import {
  deleteMediaKvmPreset,
  getMediaKvmPreset,
  postMediaKvmPreset,
  putMediaKvmPreset,
  putMediaKvmPresetActive,
} from '../../../api/endpoints/videoStation';
import { putItems } from '../../../device/reports/listChanges';
import { KvmSource } from '../../../foundation/enums/peripherals';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage } from '../../../foundation/messages/lookup';
import type { KvmPresetRecord } from '../../../foundation/types/peripherals';
import { type KvmSettings, setScreenCount } from './kvmScreens';

/** How long a card waits for further edits, so that a burst of them becomes one request. */
const EDIT_REST_MS = 300;

const tell = (failure: Failure) =>
  toast.error(`${formatMessage({ id: 'media-panel-kvm-title' })}: ${describeRefusal(failure)}`);

const toSettings = ({ id: _id, active: _active, ...settings }: KvmPresetRecord): KvmSettings => settings;

export type KvmPresetStore = ReturnType<typeof createKvmPresetStore>;

/**
 * Makes the store of one panel, with the KVM presets of the service. An edit that is still on its way when the panel
 * closes is sent all the same, so each panel has a store of its own.
 */
export function createKvmPresetStore() {
  const store = createStore<{ kvmPresetList: readonly KvmPresetRecord[] }>(() => ({ kvmPresetList: [] }));
  const list = () => store.getState().kvmPresetList;
  const show = (kvmPresetList: readonly KvmPresetRecord[]) => store.setState({ kvmPresetList });
  const find = (id: number) => list().find((preset) => preset.id === id);
  const replace = (id: number, change: Partial<KvmPresetRecord>) =>
    show(list().map((preset) => (preset.id === id ? { ...preset, ...change } : preset)));
  /** The preset that the service did not want to activate by itself. It is not tried again and again. */
  let refusedId: number | undefined;
  /** The presets that the service has been asked to delete, and still has. */
  const leaving = new Set<number>();

  const presetSetting = createSetting<KvmPresetRecord, KvmSettings, Failure>({
    read: toSettings,
    nameOf: ({ id }) => String(id),
    receiverOf: ({ id }) => String(id),
    track: ({ id }) => ({ key: id, find: () => find(id) }),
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
      const kept = answer && (await readAnswer(answer));
      const shown = find(id);
      // The answer counts only while the preset is as it was sent. It is older than what has been typed since.
      if (kept && shown && isEqual(toSettings(shown), edit.value)) replace(id, toSettings(kept));
      return failure;
    },
    tellRefusal: (_receiver, failure) => tell(failure),
    readBack: () => readPresets(),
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
      show(list().map((preset) => ({ ...preset, active: preset.id === edit?.value ? OnOff.on : OnOff.off })));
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
  });

  async function readPresets(): Promise<Failure | undefined> {
    const before = list();
    const reply = await getMediaKvmPreset();
    if (!isSuccess(reply)) return reply;
    refusedId = undefined;
    // What the operator has changed, added or deleted meanwhile is newer than the answer.
    const newer = list().filter((preset) => !before.includes(preset));
    const deleted = before.filter(({ id }) => !find(id)).map(({ id }) => id);
    const told = (reply.data ?? []).filter(({ id }) => !deleted.includes(id));
    show(putItems(told, 'id', newer));
    return undefined;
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
      if (answer && !find(answer.id)) show([...list(), answer]);
      if (failure) tell(failure);
    },

    /** Whether these may be deleted, since one preset always has to stay. */
    leavesOne: (ids: readonly number[]) => list().some(({ id }) => !ids.includes(id) && !leaving.has(id)),

    async deleteKvm(ids: readonly number[]): Promise<void> {
      for (const id of ids) leaving.add(id);
      const failure = await confirmChange(deleteMediaKvmPreset([...ids]), readPresets, () => !ids.some(find));
      for (const id of ids) leaving.delete(id);
      if (failure) tell(failure);
      else show(list().filter(({ id }) => !ids.includes(id)));
    },
  };
}
