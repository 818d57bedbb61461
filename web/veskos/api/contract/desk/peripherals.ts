import * as v from 'valibot';
import { type KvmRoamingState, KvmSource, PtzProtocolType } from '../../../foundation/enums/peripherals';
import { OnOff } from '../../../foundation/enums/screen';
import type {
  KvmPresetRecord,
  MediaServerDetail,
  MediaServerRecord,
  PtzSignalRecord,
} from '../../../foundation/types/peripherals';
import { type EndpointTable, returns } from '../endpoint';
import { between, id, integer, listOf, onOff, port } from '../fields';
import { CAMERA } from '../records/consoleShapes';
import { KVM_PRESET, MEDIA_PROGRAM, MEDIA_SERVER } from '../records/peripheralShapes';
import { optional } from '../records/shape';
import { ofConsole } from './addressees';

/** The id that stands for all keys of a media server when keys are unbound. */
export const ALL_CUE_KEYS = -1;

/** How long adding a camera may take. The service tries the camera before it answers. */
const PTZ_ADD_TIMEOUT_MS = 15_000;

const shortText = v.pipe(v.string(), v.maxLength(64));

const camera = {
  name: v.pipe(shortText, v.nonEmpty()),
  protocolType: v.enum(PtzProtocolType),
  ip: v.pipe(v.string(), v.ipv4()),
  port: v.optional(port),
  account: v.optional(shortText),
  password: v.optional(shortText),
  manufacturer: v.optional(id),
  portStream: v.optional(port),
  addrStream: v.optional(v.string()),
};

const kvmScreen = v.object({
  presetID: v.optional(id),
  screenIndex: between(1, 16),
  screenWidth: between(800, 8192),
  screenHeight: between(600, 8192),
});

const kvmPreset = {
  name: shortText,
  active: onOff,
  source: v.enum(KvmSource),
  mainScreenIndex: between(1, 16),
  mediaScreens: v.pipe(v.array(kvmScreen), v.minLength(1), v.maxLength(16)),
};

export const PERIPHERAL_ENDPOINTS = {
  'GET vexhub/ptz/list-detail': ofConsole({ reply: returns<{ list: PtzSignalRecord[] }>({ list: [CAMERA] }) }),
  'POST vexhub/ptz/signal-add': ofConsole({ timeoutMs: PTZ_ADD_TIMEOUT_MS, body: v.object({ ...camera, speed: id }) }),
  /** Changes a camera. `speed` may be missing, as it is in the page's copy between an edit and its report. */
  'PUT vexhub/ptz/signal-modify': ofConsole({ body: v.object({ ...camera, signalId: id, speed: v.optional(id) }) }),
  'DELETE vexhub/ptz/signal-delete': ofConsole({ body: listOf({ signalId: id }) }),

  'GET vexhub/media/list-thumb': ofConsole({ reply: returns<{ list: MediaServerRecord[] }>({ list: [MEDIA_SERVER] }) }),
  'GET vexhub/media/list-detail': ofConsole({
    query: v.object({ serverId: id }),
    reply: returns<{ list: Pick<MediaServerDetail, 'programs'>[] }>({ list: [{ programs: [MEDIA_PROGRAM] }] }),
  }),
  'DELETE vexhub/media/media-delete': ofConsole({ body: v.array(id) }),
  'PUT vexhub/media/key-bind': ofConsole({
    body: listOf({ serverId: id, programId: id, key: id, programName: v.string() }),
  }),
  'PUT vexhub/media/key-unbind': ofConsole({
    body: listOf({ serverId: id, key: v.pipe(integer, v.minValue(ALL_CUE_KEYS)) }),
  }),
  'PUT vexhub/media/program-play': ofConsole({ body: v.object({ type: integer }) }),

  'GET vexhub/media/kvm-preset': ofConsole({ reply: returns<KvmPresetRecord[]>([KVM_PRESET]) }),
  'POST vexhub/media/kvm-preset': ofConsole({ body: v.object(kvmPreset), reply: returns<KvmPresetRecord>(KVM_PRESET) }),
  /** The answer may have the preset as it was stored. */
  'PUT vexhub/media/kvm-preset': ofConsole({
    body: v.object({ ...kvmPreset, id }),
    reply: returns<KvmPresetRecord | undefined>(optional(KVM_PRESET)),
  }),
  'DELETE vexhub/media/kvm-preset': ofConsole({ body: v.array(id) }),
  'PUT vexhub/media/kvm-preset-active': ofConsole({ body: v.object({ id, active: v.literal(OnOff.on) }) }),
  'GET vexhub/media/media-state': ofConsole({ reply: returns<{ state: KvmRoamingState }>({ state: 0 }) }),
  /** Switches roaming on or off, whichever it is not. */
  'PUT vexhub/media/media-onOff': ofConsole({}),
} satisfies EndpointTable;
