import { BoardModelId } from '../enums/device';

const INPUT_RESOURCE_CARD = 30976;
const OUTPUT_RESOURCE_CARD = 31040;

/** The cards that can carry another card. */
export const RESOURCE_CARD_MODEL_IDS: readonly number[] = [OUTPUT_RESOURCE_CARD, INPUT_RESOURCE_CARD];

/** The cards that are plugged onto another card: those for inputs, and those for outputs. */
export const DAUGHTER_CARD_MODEL_IDS: readonly (readonly number[])[] = [
  [
    BoardModelId._30977,
    BoardModelId._30978,
    BoardModelId._30979,
    BoardModelId._30980,
    BoardModelId._30981,
    BoardModelId._30982,
    BoardModelId._30983,
    BoardModelId._30984,
    BoardModelId._30985,
  ],
  [BoardModelId._31041, BoardModelId._31042, BoardModelId._31045],
];

/** The cards that can lend their layer resources to each other. */
export const VPU_OUTPUT_CARD_MODELS: readonly number[] = [OUTPUT_RESOURCE_CARD];
