import { createHash } from 'node:crypto';
import * as v from 'valibot';
import type { AssessPluginFile } from '../../../web/veskos/api/contract/nodes/plugins';
import { readPlugin } from '../../plugin/readPlugin';
import { FILE_DELAY, type Files } from '../machine';
import { refuse } from '../Refusal';
import type { NodeSections } from './sections';

/**
 * What can be wrong with the plug-in. An "altered" file has another digest, an "incomplete" one is sound but offers no
 * functions, and a "slow" one takes longer than a gesture.
 */
export const ASSESS_PLUGIN_FAULT = v.picklist(['missing', 'slow', 'altered', 'incomplete', 'throwing']);
export type AssessPluginFault = v.InferOutput<typeof ASSESS_PLUGIN_FAULT>;

const SLOW_FILE_MS = 3000;

/** The device that never had a plug-in, as some have none. */
const WITHOUT_PLUGIN = 'SIM25116B';

/** A module that starts and registers nothing. */
const EMPTY_MODULE = Buffer.from(
  [
    '0061736d01000000',
    '010802600000' + '60017c00', // the types of its functions
    '0303020001',
    '0503010001', // its memory
    '071903' + '0573746172740000' + '0463616c6c0001' + '066d656d6f72790200', // "start", "call" and "memory"
    '0a0702' + '02000b' + '02000b',
  ].join(''),
  'hex',
);

export function findAssessPlugin({ baseInfo, assessPluginFault: fault }: NodeSections, files: Files): AssessPluginFile {
  const { sn, ip, port } = baseInfo;
  if (sn === WITHOUT_PLUGIN) refuse('no assessment plug-in');
  const sound = fault === 'incomplete' ? EMPTY_MODULE : readPlugin(fault === 'throwing' ? 'throwing' : 'resource');
  const served = fault === 'altered' ? Buffer.concat([sound, Buffer.from([0])]) : sound;
  const path = fault === 'missing' ? 'files/resource.wasm' : files.keep(served, 'wasm');
  const query = fault === 'slow' ? `?${FILE_DELAY}=${SLOW_FILE_MS}` : '';
  return { url: `http://${ip}:${port}/${path}${query}`, md5: createHash('md5').update(sound).digest('hex') };
}
