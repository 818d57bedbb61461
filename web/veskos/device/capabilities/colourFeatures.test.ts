import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { ColorGamut } from '../../foundation/enums/colour';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import { getColourFieldState } from './colourFeatures';

const INPUT = {
  sn: 'A',
  interfaceId: 1,
  slotId: 0,
  interfaceIdObj: { slotId: 0, connectorId: 0 },
  auxiliaryInfo: { connectorInfo: { type: 6, capacity: 4, interfaceType: 2 } },
};
const CARD = { slotId: 0, modelId: 30976, connectors: [{ interfaceId: 1, index: 0 }] };

test.for([
  ['', 'Editable="1"', true, true],
  ['', 'Editable="0"', true, false],
  ['Editable="0"', '', true, false],
  ['Support="0"', '', false, true],
] as const)('gamuts with "%s" for a connector type and "%s" for its inputs', ([whole, own, isSupport, isEditable]) => {
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  manager.registerDevice('A');
  const gamuts = `<ColorGamuts ${whole}>
    <Interface Type="4"><ColorGamut Support="1" Editable="1"/></Interface>
    <Interface Type="2"><ColorGamut Support="1" ${own}><Enum>2</Enum></ColorGamut></Interface>
  </ColorGamuts>`;
  const description = describedBy({
    'connector/6.xml': `<Connectors><Connector Type="6">${gamuts}</Connector></Connectors>`,
  });
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.xml, description);
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.interfaceList, [INPUT] as never);
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.subcardList, [CARD] as never);
  expect(getColourFieldState('colorGamut', INPUT, 'input')).toMatchObject({
    isSupport,
    isEditable,
    options: [{ value: ColorGamut.Rec2020 }],
  });
});
