import * as v from 'valibot';
import type { AudioMatrix } from '../../../foundation/types/interfaceAudio';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { between, id, listOf, onOff } from '../fields';
import { nodeQuery, ofNode } from '../nodes/fields';

export const AUDIO_ENDPOINTS = {
  'GET audio/matrix-detail': ofDevice({ query: nodeQuery, reply: returns<AudioMatrix>() }),
  'POST audio/matrix-mapping': ofDevice({
    body: listOf({ columnHeader: v.string(), rowHeader: v.string(), mappingEnable: onOff }),
  }),
  'POST audio/matrix-base': ofDevice({
    body: ofNode({ volume: v.optional(between(0, 100)) }),
    isInferred: true,
  }),
  /** `source` is the interface whose sound goes with this one's picture. */
  'POST interface/audio-source': ofDevice({
    body: v.object({ interfaceId: id, audio: v.object({ source: v.optional(id), audioEnable: v.optional(onOff) }) }),
    isInferred: true,
  }),
} satisfies EndpointTable;
