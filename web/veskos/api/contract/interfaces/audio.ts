import * as v from 'valibot';
import { AudioChannelType, AudioMuteState } from '../../../foundation/enums/audio';
import type { AudioMatrix } from '../../../foundation/types/interfaceAudio';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, listOf, onOff } from '../fields';
import { nodeQuery } from '../nodes/fields';
import { ANYTHING } from '../records/shape';

export const AUDIO_ENDPOINTS = {
  /** The answer passes as it came, since without one header every line after it would move up. */
  'GET audio/matrix-detail': ofDevice({ query: nodeQuery, reply: returns<AudioMatrix>(ANYTHING) }),
  'POST audio/matrix-mapping': ofDevice({
    body: listOf({ columnHeader: v.string(), rowHeader: v.string(), mappingEnable: onOff }),
  }),
  /** Mutes channels, or has them sound a test tone. */
  'POST audio/matrix-base': ofDevice({
    body: listOf({
      interfaceId: id,
      channelIndex: id,
      channelType: v.enum(AudioChannelType),
      isMute: v.enum(AudioMuteState),
      testAudioEnable: onOff,
    }),
    isInferred: true,
  }),
  /** Joins the sound of another interface, `source`, with the picture of this one. */
  'POST interface/audio-source': ofDevice({
    body: v.object({ interfaceId: id, audio: v.object({ source: v.optional(id), audioEnable: v.optional(onOff) }) }),
    isInferred: true,
  }),
} satisfies EndpointTable;
