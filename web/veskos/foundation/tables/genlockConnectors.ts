import { ModelId } from '../enums/device';
import { TWO_IN_ONE_MODELS } from './modelLists';

const FRAME_CONNECTOR = '13';
/** The number of the genlock connector on devices with a single board, after all inputs and outputs. */
const BOX_CONNECTOR = '5000';

/** The number of the genlock connector on the main card, by model. */
const CONNECTORS: Readonly<Partial<Record<ModelId, string>>> = {
  ...Object.fromEntries(TWO_IN_ONE_MODELS.map((model) => [model, BOX_CONNECTOR])),
  [ModelId.Fyrn3]: '8',
  [ModelId.Selm1]: FRAME_CONNECTOR,
  [ModelId.Selm2]: FRAME_CONNECTOR,
  [ModelId.Fyrn1]: FRAME_CONNECTOR,
  [ModelId.Fyrn2]: FRAME_CONNECTOR,
  [ModelId.Tavik]: FRAME_CONNECTOR,
  [ModelId.Morv]: FRAME_CONNECTOR,
};

export const getGenlockConnector = (modelId: ModelId): string => CONNECTORS[modelId] ?? '0';
