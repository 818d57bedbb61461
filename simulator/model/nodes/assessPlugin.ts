import { createHash } from 'node:crypto';
import * as v from 'valibot';
import type { AssessPluginFile } from '../../../web/veskos/api/contract/nodes/plugins';
import { type PluginFault, readPlugin } from '../../plugin/readPlugin';
import { FILE_DELAY, type Files } from '../machine';
import { refuse } from '../Refusal';
import type { NodeSections } from './sections';

/**
 * What can be wrong with the plug-in. An "altered" file has another digest, an "incomplete" one is sound but offers no
 * functions, and a "slow" one takes longer than a gesture. The others fail when they are asked: they panic, never end or
 * use up the memory.
 */
export const ASSESS_PLUGIN_FAULT = v.picklist([
  'missing',
  'slow',
  'altered',
  'incomplete',
  'throwing',
  'looping',
  'hungry',
]);
export type AssessPluginFault = v.InferOutput<typeof ASSESS_PLUGIN_FAULT>;

const SLOW_FILE_MS = 3000;

/** The device that never had a plug-in, as some have none. */
const WITHOUT_PLUGIN = 'SIM25116B';

/** The faults that lie within the plug-in. */
const INNER_FAULTS: Partial<Record<AssessPluginFault, PluginFault>> = {
  incomplete: 'silent',
  throwing: 'throwing',
  looping: 'looping',
  hungry: 'hungry',
};

export function findAssessPlugin({ baseInfo, assessPluginFault: fault }: NodeSections, files: Files): AssessPluginFile {
  const { sn, ip, port } = baseInfo;
  if (sn === WITHOUT_PLUGIN) refuse('no assessment plug-in');
  const sound = readPlugin(fault && INNER_FAULTS[fault]);
  const served = fault === 'altered' ? Buffer.concat([sound, Buffer.from([0])]) : sound;
  const path = fault === 'missing' ? 'files/resource.wasm' : files.keep(served, 'wasm');
  const query = fault === 'slow' ? `?${FILE_DELAY}=${SLOW_FILE_MS}` : '';
  return { url: `http://${ip}:${port}/${path}${query}`, md5: createHash('md5').update(sound).digest('hex') };
}
