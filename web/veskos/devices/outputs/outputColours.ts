// The colours that a single output sends. While a screen uses it, they are only shown here.
import { getScreenTypeColorOptions } from '../../device/capabilities/colourFeatures';
import { STREAM_CONNECTOR_TYPES } from '../../device/connectors/interfaceFacts';
import { findScreenOnInterface, isInterfaceUsedByScreen } from '../../device/screenRules/isInterfaceUsedByScreen';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { connectorColourSection } from '../../device/timing/connectorColour';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { connectorHdrSection } from '../../inputs/attributes/inputColour';

/** The outputs of a screen have their colours from it. */
export const findScreenBar = ({ sn, interfaceId }: DeviceInterface) =>
  isInterfaceUsedByScreen(sn, interfaceId) ? 'used-interface-disabled-tip' : undefined;

export const outputColourSections = (['colorSpace', 'colorDepth', 'dynamicRange', 'colorGamut'] as const).map((field) =>
  connectorColourSection(field, 'output', {
    findBar: findScreenBar,
    findState({ sn, interfaceId, type }) {
      // A stream has fewer colours than the screen may give to its other outputs.
      if (STREAM_CONNECTOR_TYPES.includes(type)) return undefined;
      const screen = findScreenOnInterface(sn, interfaceId);
      return screen && getScreenTypeColorOptions(field, screen.type, readDeviceXml(sn));
    },
  }),
);

export const outputHdrSection: typeof connectorHdrSection = {
  ...connectorHdrSection,
  fields: connectorHdrSection.fields.map((field) => ({ ...field, findObstacle: (_, record) => findScreenBar(record) })),
};
