/*
 * Checks that the sound choice is looked up by connector type in the device's feature description.
 */
import { expect, it } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { InterfaceType } from '../../foundation/enums/interface';
import { getAudioConnectorType } from './audioConnectorType';

it('offers the choice of sound only on the kinds of connector that the device lists', () => {
  const { HDMI_2_0, ETH } = InterfaceType;
  // Only one type is listed, so the network type finds no entry. The first check reads the type
  // back from the entry it found.
  const types = `<ConnectorTypes><ConnectorType Type="${HDMI_2_0}"/></ConnectorTypes>`;
  const description = describedBy({
    'device/feature.xml': `<Device><Audio><AudioInputSourceEdit>${types}</AudioInputSourceEdit></Audio></Device>`,
  });
  expect(getAudioConnectorType({ type: HDMI_2_0 }, description)?.number('Type')).toBe(HDMI_2_0);
  expect(getAudioConnectorType({ type: ETH }, description)).toBeUndefined();
});
