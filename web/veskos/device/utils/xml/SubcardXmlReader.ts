/*
 * Turns the XML element of a card into plain objects: its connectors, the groups they form and its
 * network connectors. The groups refer to connectors by position only, so their category is looked
 * up among the connectors, and `brief` joins these lists with the name of the card.
 */
import { DeviceXmlReader } from './DeviceXmlReader';
import type { XmlValue } from './xmlValue';

export type SubcardBrief = ReturnType<SubcardXmlReader['brief']>;

export class SubcardXmlReader extends DeviceXmlReader {
  connectors() {
    return this.list('Connectors.Connector').map((connector) => ({
      position: connector.number('Position'),
      /** An `InterfaceType`. */
      type: connector.number('Type'),
      /** An `InterfaceCategory`. */
      interfaceType: connector.number('InterfaceType'),
      backUpPosition: connector.number('BackupPos'),
    }));
  }

  positionConnector() {
    // If two connectors have the same position, the later one replaces the earlier.
    return new Map(this.connectors().map((connector) => [connector.position, connector]));
  }

  /** Finds the element that describes all connectors of one `InterfaceType` on this card. */
  connectorType(type: number | undefined): DeviceXmlReader | undefined {
    return this.find('Connectors.Types.Connector', type, 'Type');
  }

  /** Gives each group with the `InterfaceCategory` of its first connector. */
  groups() {
    const connectors = this.positionConnector();
    return this.list('ConnectorGroups.Capacity.ConnectorGroup').map((group) => {
      const position = group.list('Connector').flatMap((connector) => connector.number('Position') ?? []);
      // A group with positions 2 and 3 takes the category of the connector at 2, which is
      // undefined if the card lists no such connector.
      return { name: '', InterfaceType: connectors.get(position[0])?.interfaceType, position };
    });
  }

  netGroup() {
    return this.list('NetConnectors.Connector').map((connector) => ({
      type: connector.number('Type'),
      interfaceType: connector.number('InterfaceType'),
      index: connector.number('Index'),
    }));
  }

  sections(): XmlValue[] {
    // A section without `Code` leaves an undefined entry, so the indexes still match the document.
    return this.list('Sections.Section').map((section) => section.getData('Code'));
  }

  brief() {
    return {
      name: this.text('Name'),
      connectors: this.connectors(),
      connectorGroups: this.groups(),
      netConnectors: this.netGroup(),
    };
  }
}
