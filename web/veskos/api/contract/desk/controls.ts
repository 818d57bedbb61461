import * as v from 'valibot';
import { AdditionInfoSign } from '../../../foundation/enums/businessSnapshot';
import { ControlKind, KnobPushRodIndex } from '../../../foundation/enums/desk';
import {
  BarSendState,
  CalibrationSensitivity,
  CalibrationSignal,
  KeyActionState,
} from '../../../foundation/enums/deskConfig';
import type { OnOff } from '../../../foundation/enums/screen';
import type {
  PanelFuncRecord,
  PanelInputRecord,
  PanelLayerRecord,
  PanelPresetRecord,
  PanelScreenRecord,
} from '../../../foundation/types/businessSnapshot';
import type {
  LeverPosition,
  LeverTolerance,
  MidiBindAttribute,
  MiniClientBinding,
} from '../../../foundation/types/deskConfig';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { between, filledText, id, integer, listOf, onOff, recordOf } from '../fields';
import { presetCreateData } from '../presets';
import { BOUND_CONTROL, CLIENT_BINDING, LEVER_POSITION, LEVER_TOLERANCE } from '../records/deskShapes';
import { ofConsole, ofDesk } from './addressees';

const SNAPSHOT_TIMEOUT_MS = 80_000;
const MIDI_TIMEOUT_MS = 5000;

const section = <Entry extends object>() => v.optional(v.array(recordOf<Entry>()));
const additionInfos = v.optional(listOf({ infoSign: v.enum(AdditionInfoSign), content: v.string() }));
const clientBinding = v.object({ sn: v.string(), uuid: v.string() });

export const controlKind = v.picklist([ControlKind.knob, ControlKind.pushRod]);

/** The form of a key's command, in which the desk also reports it. */
export const keyCommand = v.object({
  index: integer,
  command: integer,
  additionInfos,
  payload: v.optional(v.looseObject({})),
});

export const DESK_CONTROL_ENDPOINTS = {
  /**
   * Sends the desk what its keys show. With the header `Proxy` the request is for a small console, which gets only
   * screens, layers and functions.
   */
  'PUT vexhub/video-station/data-change': ofConsole({
    timeoutMs: SNAPSHOT_TIMEOUT_MS,
    body: v.object({
      screens: section<PanelScreenRecord>(),
      layers: section<PanelLayerRecord>(),
      inputs: section<PanelInputRecord>(),
      presets: section<PanelPresetRecord>(),
      funcs: section<PanelFuncRecord>(),
      medias: v.optional(v.array(v.unknown())),
      cues: v.optional(v.array(v.unknown())),
      additionInfos,
      newProtocol: v.optional(integer),
    }),
  }),
  'POST vexhub/video-station/key/command': ofDesk({ timeoutMs: SNAPSHOT_TIMEOUT_MS, body: keyCommand }),
  'PUT vexhub/video-station/key/action': ofDesk({ body: listOf({ key: id, state: v.enum(KeyActionState) }) }),
  'PUT vexhub/video-station/key/response-state': ofDesk({ body: v.object({ state: onOff }) }),

  /** Replaces all bindings by this list. */
  'POST vexhub/video-station/midi/binding': ofDesk({
    timeoutMs: MIDI_TIMEOUT_MS,
    body: v.object({ attributes: listOf({ unique: filledText, type: controlKind, index: v.enum(KnobPushRodIndex) }) }),
    reply: returns<{ attributes: MidiBindAttribute[] }>({ attributes: [BOUND_CONTROL] }),
  }),
  'PUT vexhub/video-station/midi/bar-position': ofDesk({
    timeoutMs: MIDI_TIMEOUT_MS,
    body: listOf({ unique: filledText, value: between(0, 100) }),
  }),
  'PUT vexhub/video-station/midi/bar-state': ofDesk({ body: v.object({ isNotSend: v.enum(BarSendState) }) }),
  'GET vexhub/video-station/midi/push-default': ofDesk({}),
  'GET vexhub/video-station/midi/tbar-position': ofDesk({ reply: returns<LeverPosition[]>([LEVER_POSITION]) }),
  'GET vexhub/video-station/midi/tbar-tolerance': ofDesk({ reply: returns<LeverTolerance[]>([LEVER_TOLERANCE]) }),
  'PUT vexhub/video-station/bar-calibration': ofDesk({
    body: v.object({ id, signal: v.enum(CalibrationSignal), tolerance: v.enum(CalibrationSensitivity) }),
    reply: returns<{ abnormal: OnOff }>({ abnormal: 0 }),
  }),

  // A small console answers the requests below itself.
  'GET video-station/binding': ofDevice({
    reply: returns<{ videoStationSn: string; deviceSn: string }>({ videoStationSn: '', deviceSn: '' }),
  }),
  /** Chooses the switcher that the small console works. An empty `deviceSn` means none. */
  'POST video-station/binding': ofDevice({
    body: v.object({ videoStationSn: v.string(), deviceSn: v.string() }),
    isInferred: true,
  }),
  'GET video-station/client-binding': ofDevice({ reply: returns<MiniClientBinding>(CLIENT_BINDING) }),
  'POST video-station/client-binding': ofDevice({ body: clientBinding, isInferred: true }),
  /** Tells a small console how its switcher has saved the newest preset. It saves by the same choices. */
  'POST video-station/data-sync': ofDevice({
    client: 'sharedApiClient',
    body: v.object({ ...clientBinding.entries, data: presetCreateData }),
    isInferred: true,
  }),
} satisfies EndpointTable;
