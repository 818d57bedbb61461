import { ModelId } from '../enums/device';

/** The slots with output connectors and those with AUX connectors, each in the order in which they stand. */
export interface OutputSlotLayout {
  slotData: number[];
  AUXSlotData: number[];
}

/** The layout with one output card in a slot of its own. The main card carries the AUX connectors. */
const ONE_OUTPUT_CARD: OutputSlotLayout = { slotData: [2], AUXSlotData: [100] };
/** The layout in which the card in slot 3 may have outputs beside its inputs. */
const WITH_MIXED_CARD: OutputSlotLayout = { slotData: [2, 3], AUXSlotData: [100] };

const LAYOUTS: { readonly [Model in ModelId]?: OutputSlotLayout } = {
  [ModelId.Selm1]: ONE_OUTPUT_CARD,
  [ModelId.Selm2]: ONE_OUTPUT_CARD,
  [ModelId.Fyrn1]: WITH_MIXED_CARD,
  [ModelId.Fyrn2]: WITH_MIXED_CARD,
};

/** Gives a copy of the layout for these models. Other models have none: their slots stand in the order of numbers. */
export const getSlotDataByModel = (modelId: ModelId | undefined): OutputSlotLayout | undefined =>
  structuredClone(modelId === undefined ? undefined : LAYOUTS[modelId]);
