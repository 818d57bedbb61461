import * as v from 'valibot';
import { ModelId } from '../../../web/veskos/foundation/enums/device';
import { type DescriptionFolder, readDocuments, toListing } from '../../featureDescriptions';
import { withLayerLimit } from '../layers/cardResources';
import type { LayerSections } from '../layers/sections';
import { refuse } from '../Refusal';
import type { NodeSections } from './sections';
import {
  FOREIGN_DESK_SN,
  FRAME_PROCESSOR_DS_SN,
  FRAME_PROCESSOR_SN,
  LED_PARTNER_SN,
  LED_WORKSHOP_SN,
  MACHINE_ROOM_SN,
  PROJECTION_ROOM_SN,
} from './seed';

const FOLDERS: Partial<Record<ModelId, DescriptionFolder[]>> = {
  [ModelId.Fyrn3]: ['shared', 'largeProcessor'],
  [ModelId.Fyrn2]: ['shared', 'largeProcessor'],
  [ModelId.Selm1]: ['shared', 'largeProcessor', 'simpleSwitcher'],
  [ModelId.Selm2]: ['shared', 'largeProcessor', 'frameSwitcher'],
  [ModelId.KetlaPro]: ['shared', 'allInOneBox', 'frameSwitcher', 'mixedCardBox'],
  [ModelId.Yorv1]: ['shared', 'allInOneBox', 'neutralBox'],
  [ModelId.Tavik]: ['shared', 'largeProcessor', 'matrixSwitcher'],
  [ModelId.Yorv2]: ['shared', 'allInOneBox'],
  [ModelId.OrlanMini]: ['smallDevice'],
};

/** The folders with documents in which single devices differ from their model. A later folder wins. */
const OWN_FOLDERS: Readonly<Record<string, DescriptionFolder[] | undefined>> = {
  [MACHINE_ROOM_SN]: ['machineRoom'],
  [PROJECTION_ROOM_SN]: ['machineRoom', 'projectionRoom'],
  [FRAME_PROCESSOR_SN]: ['frameSwitcher'],
  [FRAME_PROCESSOR_DS_SN]: ['frameSwitcher'],
  [LED_WORKSHOP_SN]: ['ledWorkshop'],
  [LED_PARTNER_SN]: ['ledWorkshop'],
  [FOREIGN_DESK_SN]: ['olderSmallDevice'],
};

/** How the description of one device differs from that of its model. Paths are those below "deviceconfig/". */
export const DESCRIPTION_CHANGES = v.object({
  /** Whether the device answers only when it is asked with `para` 0, like older firmware. */
  refusesPara1: v.optional(v.boolean()),
  /** The documents that differ: a text, sound or broken, replaces one, and `null` leaves it out. */
  documents: v.optional(v.record(v.string(), v.nullable(v.string()))),
  /** The one document that the listing holds, without all others. */
  only: v.optional(v.string()),
  /** Whether a small desk has keys for logos and backgrounds, beside those for the gallery. */
  hasPictureKeys: v.optional(v.boolean()),
});

export type DescriptionChanges = v.InferOutput<typeof DESCRIPTION_CHANGES>;

const getFolders = ({ baseInfo: { modelId, sn }, descriptionChanges }: NodeSections): DescriptionFolder[] => [
  ...(FOLDERS[modelId] ?? []),
  ...(OWN_FOLDERS[sn] ?? []),
  ...(descriptionChanges?.hasPictureKeys ? (['pictureKeys'] as const) : []),
];

/** The document that says what the device as a whole can do. */
export const readFeatures = (device: NodeSections): string =>
  getFolders(device)
    .map((folder) => readDocuments(folder)['device/feature.xml'])
    .findLast(Boolean) ?? '';

export function describeDevice(device: NodeSections & LayerSections, para: number | undefined): string {
  const { descriptionChanges = {} } = device;
  const { refusesPara1, documents, only } = descriptionChanges;
  const folders = getFolders(device);
  if (folders.length === 0 || (refusesPara1 && para === 1)) refuse('config file has err');

  const served = Object.entries<string | null>(Object.assign({}, ...folders.map(readDocuments), documents)).flatMap(
    ([path, text]) => (text !== null && (only ?? path) === path ? [[path, withLayerLimit(text, device)]] : []),
  );
  return toListing(Object.fromEntries(served));
}
