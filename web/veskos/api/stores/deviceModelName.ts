import { ModelDisplayName, ModelId, NeutralConfigMode } from '../../foundation/enums/device';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../foundation/types/device';
import type { NeutralEntry } from '../../foundation/types/deviceSettings';

export interface NeutralConfigEntry extends Partial<NeutralEntry> {
  sn: string;
  mode: NeutralConfigMode;
}

type Cards = readonly Pick<SubcardRecord, 'name'>[];

interface NamedDevice {
  sn?: string;
  modelId: ModelId;
  subcards?: Cards;
  /** The cards that a virtual device was given. */
  virtualDeviceSubcards?: Cards;
  /** The name that the device itself gives. */
  neutral?: NeutralEntry;
}

/**
 * Says whether these are the cards of a DS set. No model id tells that, so they are known by the name that they report.
 */
export const isDsSet = (cards: Cards) => cards.some(({ name }) => /\bDS\b/.test(name));

/**
 * The name under which the console shows a device's model. It is empty for a model that the console does not know,
 * unless its owner has named it.
 */
export function getDeviceModelDisplayName(
  { sn, modelId, subcards, virtualDeviceSubcards, neutral }: NamedDevice,
  neutralConfigs: readonly NeutralConfigEntry[] = sn && neutral ? [{ sn, ...neutral }] : [],
): string {
  const baseName = ModelDisplayName[ModelId[modelId] as keyof typeof ModelId] ?? '';
  const entry = neutralConfigs.find((config) => config.sn === sn);
  const cards = [virtualDeviceSubcards, sn ? readDeviceSubcardList(sn) : [], subcards].find((list) => list?.length);
  if (baseName && entry?.mode === NeutralConfigMode.neutral) return `${baseName}-Z`;
  if (baseName && cards && isDsSet(cards)) return `${baseName}-DS`;
  return entry?.modelName || baseName;
}
