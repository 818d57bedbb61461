import { LayerTypeBit } from './deviceData';

type TypedLayer = { layerIdObj: { type: LayerTypeBit } };

const isOsd = ({ layerIdObj }: TypedLayer) => layerIdObj.type === LayerTypeBit.osd;

/**
 * Gives the layers of a device that stay on air when a new look comes. A clock or a text belongs to the programme, and
 * only a look that brings an OSD of its own takes its place.
 */
export const listStayingOsd = <Layer extends TypedLayer>(onAir: readonly Layer[], coming: readonly TypedLayer[]) =>
  coming.some(isOsd) ? [] : onAir.filter(isOsd);
