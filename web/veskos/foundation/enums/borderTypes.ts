import { ModelId } from './device';
import { LayerBorderType } from './layer';

const { HARD_INNER, HARD_OUT, SOFT, HALO, HALO_IN, HALO_OUT } = LayerBorderType;

const OUTER_AND_HALO = [HARD_OUT, SOFT, HALO, HALO_IN, HALO_OUT];

const BORDER_TYPES: Readonly<Partial<Record<ModelId, readonly LayerBorderType[]>>> = {
  [ModelId.Selm1]: OUTER_AND_HALO,
  [ModelId.Fyrn1]: OUTER_AND_HALO,
  [ModelId.Selm2]: OUTER_AND_HALO,
  [ModelId.Fyrn2]: OUTER_AND_HALO,
  [ModelId.Morv]: OUTER_AND_HALO,
  [ModelId.Tavik]: OUTER_AND_HALO,
  [ModelId.Fyrn3]: OUTER_AND_HALO,
  [ModelId.KetlaPro]: [HARD_INNER],
};

/** Lists the types of border that a model offers, in the order of their buttons. Most models offer no choice. */
export const listBorderTypes = (modelId: ModelId | undefined): readonly LayerBorderType[] =>
  (modelId !== undefined && BORDER_TYPES[modelId]) || [];
