import type { Description } from '../utils/xml/readers';

/**
 * Gives the number under which the device itself shows a layer. Some devices number their layers by place and do not
 * use `serial`.
 */
export const layerDisplayNumber = (layer: { layerIdObj: { id: number }; serial: number }, description: Description) =>
  description?.supports('Features.Layer.LayerId') ? layer.layerIdObj.id + 1 : layer.serial;
