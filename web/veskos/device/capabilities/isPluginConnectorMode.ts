import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { readPlaceTraits } from './layerFeatures';

/** Whether the connectors of a device sit on cards that can be exchanged. */
export const isPluginConnectorMode = async (sn: string): Promise<boolean> =>
  readPlaceTraits(readDeviceXml(sn)).hasSlots;
