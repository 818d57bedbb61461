import { createHash } from 'node:crypto';
import * as v from 'valibot';
import type { AssessPluginFile } from '../../../web/veskos/api/contract/nodes/plugins';
import { PLUGIN_FAULTS, readPlugin } from '../../plugin/readPlugin';
import { FILE_DELAY, type Files } from '../machine';
import { refuse } from '../Refusal';
import type { NodeSections } from './sections';

/**
 * What can be wrong with the plug-in. An "altered" file has another digest, and a "slow" one takes longer than a
 * gesture. The others lie within the plug-in.
 */
export const ASSESS_PLUGIN_FAULT = v.picklist(['missing', 'slow', 'altered', ...PLUGIN_FAULTS]);
export type AssessPluginFault = v.InferOutput<typeof ASSESS_PLUGIN_FAULT>;

const SLOW_FILE_MS = 3000;

/** The device that never had a plug-in, as some have none. */
const WITHOUT_PLUGIN = 'SIM25116B';

export function findAssessPlugin({ baseInfo, assessPluginFault: fault }: NodeSections, files: Files): AssessPluginFile {
  const { sn, ip, port } = baseInfo;
  if (sn === WITHOUT_PLUGIN) refuse('no assessment plug-in');
  const sound = readPlugin(PLUGIN_FAULTS.find((inner) => inner === fault));
  const served = fault === 'altered' ? Buffer.concat([sound, Buffer.from([0])]) : sound;
  const path = fault === 'missing' ? 'files/resource.wasm' : files.keep(served, 'wasm');
  const query = fault === 'slow' ? `?${FILE_DELAY}=${SLOW_FILE_MS}` : '';
  return { url: `http://${ip}:${port}/${path}${query}`, md5: createHash('md5').update(sound).digest('hex') };
}
