import { ModelId } from '../enums/device';

const FRAME_CONNECTOR = '13';

/** The number of the genlock connector on the main card, by model. */
const CONNECTORS: Readonly<Partial<Record<ModelId, string>>> = {
  [ModelId.Fyrn3]: '8',
  [ModelId.Selm1]: FRAME_CONNECTOR,
  [ModelId.Selm2]: FRAME_CONNECTOR,
  [ModelId.Fyrn1]: FRAME_CONNECTOR,
  [ModelId.Fyrn2]: FRAME_CONNECTOR,
  [ModelId.Tavik]: FRAME_CONNECTOR,
  [ModelId.Morv]: FRAME_CONNECTOR,
};

export const getGenlockConnector = (modelId: ModelId): string => CONNECTORS[modelId] ?? '0';
