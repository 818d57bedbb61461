/*
 * Answers the requests about cameras, media servers, the programmes on keys and the KVM presets,
 * all kept in the shared service state. A handler finds its records through a lookup that refuses
 * an unknown id, then changes the state. Changes to cameras, servers, cue keys and roaming are
 * also reported with null in place of a device, while changes to KVM presets and the play type are
 * not. Cue keys refer to servers and programmes by id, so deleting a server has to clear them too.
 */
import { ALL_CUE_KEYS, type PERIPHERAL_ENDPOINTS } from '../../../web/veskos/api/contract/desk/peripherals';
import { KvmRoamingState, PtzSignalStatus } from '../../../web/veskos/foundation/enums/peripherals';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { KvmPresetRecord } from '../../../web/veskos/foundation/types/peripherals';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { getCamera, getDefaultPort, requireUsableCamera } from './cameras';
import { nextId } from './nextId';

const MAX_KVM_PRESETS = 3;

export const peripheralHandlers: Handlers<typeof PERIPHERAL_ENDPOINTS> = {
  // The list comes with the passwords, since the edit dialog fills its field from this answer and the next two reports.
  'GET vexhub/ptz/list-detail': ({ state }) => ({ list: state.cameras }),

  'POST vexhub/ptz/signal-add'({ state, body, report }) {
    // The order of the spread matters. Port, account and password stand before the body and serve
    // only when it leaves them out, while signalId and status stand after it, so a request cannot
    // set them.
    const camera = requireUsableCamera(state, {
      port: getDefaultPort(body.protocolType),
      account: '',
      password: '',
      ...body,
      signalId: nextId(state.cameras.map(({ signalId }) => signalId)),
      status: PtzSignalStatus.online,
    });
    state.cameras.push(camera);
    report(null, DeviceReportTag.signalAddTag, [camera]);
  },

  'PUT vexhub/ptz/signal-modify'({ state, body, report }) {
    const camera = getCamera(state, body.signalId);
    // The new values go into the stored camera itself, so it keeps its place in the list. The last
    // object is built before the assignment starts, so its status is still the old one and
    // overrides any status in the body.
    requireUsableCamera(state, Object.assign(camera, body, { status: camera.status }));
    report(null, DeviceReportTag.signalUpdateTag, camera);
  },

  'DELETE vexhub/ptz/signal-delete'({ state, body, report }) {
    // Every id is looked up before the list changes, so one unknown id refuses the whole deletion.
    const ids = body.map(({ signalId }) => getCamera(state, signalId).signalId);
    state.cameras = state.cameras.filter(({ signalId }) => !ids.includes(signalId));
    report(null, DeviceReportTag.signalDeleteTag, ids);
  },

  'GET vexhub/media/list-thumb': ({ state }) => ({
    list: state.mediaServers.map(({ programs: _programs, ...server }) => server),
  }),

  'GET vexhub/media/list-detail': ({ state, query }) => ({ list: [getServer(state, query.serverId)] }),

  'DELETE vexhub/media/media-delete'({ state, body, report }) {
    for (const serverId of body) getServer(state, serverId);
    state.mediaServers = state.mediaServers.filter(({ serverId }) => !body.includes(serverId));
    // A cue key left behind would point to a server that getServer no longer finds.
    state.cueKeys = state.cueKeys.filter(({ serverId }) => !body.includes(serverId));
    // The page adds a reported server to its list, so only those that remain are told.
    report(null, DeviceReportTag.mediaServerTag, state.mediaServers);
  },

  'PUT vexhub/media/key-bind'(step) {
    const { state, body } = step;
    for (const { key, serverId, programId } of body) {
      const { programs } = getServer(state, serverId);
      if (!programs.some((program) => program.programId === programId)) refuse(`no program ${programId}`);
      // The old entry of the key is dropped before the new one is added, so a key has one
      // programme at most. If the body names a key twice, the later entry wins.
      state.cueKeys = [...state.cueKeys.filter((cue) => cue.key !== key), { key, serverId, programId }];
    }
    reportServers(step, body);
  },

  'PUT vexhub/media/key-unbind'(step) {
    const { state, body } = step;
    for (const { key, serverId } of body) {
      // With ALL_CUE_KEYS all entries of that server go. With a single key its entry goes
      // whichever server it belongs to, and serverId only decides which server is reported.
      state.cueKeys = state.cueKeys.filter((cue) =>
        key === ALL_CUE_KEYS ? cue.serverId !== serverId : cue.key !== key,
      );
    }
    reportServers(step, body);
  },

  'PUT vexhub/media/program-play'({ state, body }) {
    state.mediaPlayType = body.type;
  },

  'GET vexhub/media/kvm-preset': ({ state }) => state.kvm.presets,

  'POST vexhub/media/kvm-preset'({ state, body }) {
    const { presets } = state.kvm;
    if (presets.length >= MAX_KVM_PRESETS) refuse(`the number of presets cannot exceed ${MAX_KVM_PRESETS}`);
    const preset = completeKvmPreset({ ...body, id: nextId(presets.map(({ id }) => id)) });
    presets.push(preset);
    // The preset must already be in the list here, since activateKvmPreset looks it up by id.
    if (preset.active) activateKvmPreset(state, preset.id);
    return preset;
  },

  /** Changes a preset, but not which one is active: that may have changed since the operator began the edit. */
  'PUT vexhub/media/kvm-preset'({ state, body }) {
    const preset = getKvmPreset(state, body.id);
    return Object.assign(preset, completeKvmPreset({ ...body, active: preset.active }));
  },

  'DELETE vexhub/media/kvm-preset'({ state, body }) {
    for (const id of body) getKvmPreset(state, id);
    state.kvm.presets = state.kvm.presets.filter(({ id }) => !body.includes(id));
  },

  'PUT vexhub/media/kvm-preset-active': ({ state, body }) => activateKvmPreset(state, body.id),

  'GET vexhub/media/media-state': ({ state }) => ({ state: state.kvm.roaming }),

  'PUT vexhub/media/media-onOff'({ state: { kvm }, report }) {
    if (kvm.roaming === KvmRoamingState.DEFAULT) refuse('no remote computer is connected');
    // Switches to the other state: OPEN becomes CLOSE, and CLOSE becomes OPEN.
    kvm.roaming = kvm.roaming === KvmRoamingState.OPEN ? KvmRoamingState.CLOSE : KvmRoamingState.OPEN;
    report(null, DeviceReportTag.mediaStateTag, { mediaState: kvm.roaming });
  },
};

function getServer({ mediaServers }: ServiceState, id: number) {
  return mediaServers.find(({ serverId }) => serverId === id) ?? refuse(`no media server ${id}`);
}

/** The page reads only the first server of a report. */
function reportServers({ state, report }: Step, entries: { serverId: number }[]): void {
  // Each server gets a report of its own, and the set keeps a server that several entries name
  // from being reported twice.
  for (const id of new Set(entries.map(({ serverId }) => serverId))) {
    report(null, DeviceReportTag.mediaServerTag, [getServer(state, id)]);
  }
}

function getKvmPreset({ kvm }: ServiceState, id: number): KvmPresetRecord {
  return kvm.presets.find((preset) => preset.id === id) ?? refuse(`no KVM preset ${id}`);
}

function completeKvmPreset(preset: KvmPresetRecord): KvmPresetRecord {
  // The index may equal the number of screens: with two screens 2 passes and 3 is refused. The
  // screens are then stamped with the preset's id, which a new preset gets only on the server
  // side.
  if (preset.mainScreenIndex > preset.mediaScreens.length) refuse(`no screen ${preset.mainScreenIndex}`);
  return { ...preset, mediaScreens: preset.mediaScreens.map((screen) => ({ ...screen, presetID: preset.id })) };
}

function activateKvmPreset(state: ServiceState, id: number): void {
  // Clearing all of them first keeps at most one preset active.
  for (const preset of state.kvm.presets) preset.active = OnOff.off;
  getKvmPreset(state, id).active = OnOff.on;
}
