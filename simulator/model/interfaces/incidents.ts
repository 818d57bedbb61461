/*
 * Defines the events that can befall interfaces from outside, such as lost signals, changed sound
 * and failing cameras. Each incident pairs a schema for its input with a function that changes the
 * device state and, except for the camera, reports the change. Unknown interfaces, channels or
 * cameras are refused.
 */
import * as v from 'valibot';
import { id, listOf } from '../../../web/veskos/api/contract/fields';
import { AudioChannelState, AudioChannelType } from '../../../web/veskos/foundation/enums/audio';
import { SignalState } from '../../../web/veskos/foundation/enums/interface';
import { IpcDecoderError } from '../../../web/veskos/foundation/enums/ipCamera';
import { AlarmKind, AlarmLevel } from '../../../web/veskos/foundation/enums/monitoring';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { incident } from '../incident';
import { raise } from '../led/alarms';
import { refuse } from '../Refusal';
import { runSourceBackup } from '../system/runSourceBackup';
import { getInterface, getSettings } from './lookups';
import { reportInterfaces } from './reportInterfaces';
import { setSignal } from './signal';
import { toTiming } from './timings';

export const INTERFACE_INCIDENTS = {
  /** The sound of an interface comes from another one, or its channels come, go or get other names. */
  sound: incident(
    v.object({
      interfaceId: id,
      sourceId: v.optional(id),
      channels: v.optional(
        listOf({
          channelIndex: id,
          channelType: v.enum(AudioChannelType),
          channelLabel: v.optional(v.string()),
          state: v.optional(v.enum(AudioChannelState)),
        }),
      ),
    }),
    (step, device, { interfaceId, sourceId, channels = [] }) => {
      // The channels found below are the entries of these settings themselves, so assigning to
      // them changes the device. Index and type together identify a channel, and fields that are
      // left out keep their values.
      const audio = getSettings(getInterface(device, interfaceId), 'audio');
      const changed = channels.map(({ channelIndex, channelType, ...fields }) => {
        const channel = audio.channelInfo.find(
          (one) => one.channelIndex === channelIndex && one.channelType === channelType,
        );
        return Object.assign(channel ?? refuse(`no channel ${channelIndex}`), fields);
      });
      if (sourceId !== undefined) audio.sourceId = getInterface(device, sourceId).interfaceId;
      // The report calls the state channelStatus and leaves out the mute and test settings. It is
      // built from the whole changed channel, so it also carries fields that the incident did not
      // name.
      const channelInfo = changed.map(({ state: channelStatus, isMute: _, testAudioEnable: __, ...channel }) => ({
        ...channel,
        channelStatus,
      }));
      // With a source, the report names only that source. Otherwise it lists the changed channels.
      step.report(device, DeviceReportTag.audioSourceInfoTag, [
        { interfaceId, ...(sourceId === undefined ? { channelInfo } : { sourceId }) },
      ]);
    },
  ),

  /** The picture of an IP camera comes or goes. No report tells of that. */
  camera: incident(v.object({ sourceId: id, state: v.enum(IpcDecoderError) }), (_, device, { sourceId, state }) => {
    const camera = device.ipCameraList.find((one) => one.sourceId === sourceId) ?? refuse(`no camera ${sourceId}`);
    camera.state = state;
  }),

  /** A signal comes, goes or turns bad. Without a timing, the source sends what the EDID asks for. */
  signal: incident(
    v.object({
      interfaceId: id,
      signal: v.picklist(['good', 'none', 'overloaded', 'unstable']),
      timing: v.optional(v.object({ width: id, height: id, frame: v.number(), interlaced: v.optional(id) })),
    }),
    (step, device, { interfaceId, signal, timing }) => {
      const input = getInterface(device, interfaceId);
      // The old state must be read before setSignal replaces it, since the log below depends on
      // comparing both.
      const before = input.state;
      setSignal(input, signal, timing && toTiming(timing));
      reportInterfaces(step, device);
      runSourceBackup(step, device);
      // Only devices with a wall keep a log.
      const isLost = signal === 'none';
      const wasLost = before === SignalState.noSignal;
      // Only a change to or from no signal is logged. Going from good to unstable raises nothing,
      // from good to none raises an error, and from none to good raises an entry of level normal.
      if (device.cabinetList.length === 0 || isLost === wasLost) return;
      raise(step, device, { kind: AlarmKind.source, level: isLost ? AlarmLevel.error : AlarmLevel.normal, value: 0 });
    },
  ),
};
