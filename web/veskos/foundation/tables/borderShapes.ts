import { LayerBorderType } from '../enums/layer';

const { HARD_INNER, HARD_OUT, HARD_INNER_OUT, SOFT, HALO, HALO_IN, HALO_OUT } = LayerBorderType;

/** The shares of a border's width outside and inside the layer's edge. A soft border fades away from that edge. */
const BORDER_SHAPES: Record<LayerBorderType, { outside: number; inside: number; isSoft: boolean }> = {
  [HARD_INNER]: { outside: 0, inside: 1, isSoft: false },
  [HARD_OUT]: { outside: 1, inside: 0, isSoft: false },
  [HARD_INNER_OUT]: { outside: 0.5, inside: 0.5, isSoft: false },
  [SOFT]: { outside: 0, inside: 1, isSoft: true },
  [HALO]: { outside: 0.5, inside: 0.5, isSoft: true },
  [HALO_IN]: { outside: 0, inside: 1, isSoft: true },
  [HALO_OUT]: { outside: 1, inside: 0, isSoft: true },
};

/** Gives the shape of a border. Devices may have types that are not known here. */
export const getBorderShape = (type: LayerBorderType) => BORDER_SHAPES[type] ?? BORDER_SHAPES[HARD_INNER];
