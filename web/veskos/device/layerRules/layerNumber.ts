import type { Description } from '../utils/xml/readers';

/** The number that the device itself shows. Some count their layers by place, and have no use for the serial. */
export const layerDisplayNumber = (layer: { layerIdObj: { id: number }; serial: number }, description: Description) =>
  description?.supports('Features.Layer.LayerId') ? layer.layerIdObj.id + 1 : layer.serial;
