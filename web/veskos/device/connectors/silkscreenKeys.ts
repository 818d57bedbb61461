import type { Description } from '../utils/xml/readers';
import { DeviceXmlReader } from '../utils/xml/readers';

export interface SilkscreenKey {
  slot: number;
  connector: number;
  order: number;
}

/** Lists the connectors as they are printed on the device. Gives no entries where the description does not say. */
export function readSilkscreenKeyOrder(description: Description): SilkscreenKey[] {
  const document = description?.data?.['deviceconfig/device/silkscreen.xml'];
  return (document ? new DeviceXmlReader(document).list('Device.Keys.Key') : [])
    .flatMap((key) => {
      const [slot, connector, order] = ['Slot', 'Connector', 'Order'].map((name) => key.number(name));
      return slot === undefined || connector === undefined || order === undefined ? [] : { slot, connector, order };
    })
    .sort((a, b) => a.order - b.order);
}
