import { LayerTypeBit } from './deviceData';

type TypedLayer = { layerIdObj: { type: LayerTypeBit } };

const isOsd = ({ layerIdObj }: TypedLayer) => layerIdObj.type === LayerTypeBit.osd;

/**
 * Lists the layers of a device that stay on air when a take or a preset replaces the others. A clock or a text belongs
 * to the programme, and only a new OSD replaces it.
 */
export const listStayingOsd = <Layer extends TypedLayer>(onAir: readonly Layer[], coming: readonly TypedLayer[]) =>
  coming.some(isOsd) ? [] : onAir.filter(isOsd);
