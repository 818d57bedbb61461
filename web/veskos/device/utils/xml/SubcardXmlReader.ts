import { DeviceXmlReader } from './DeviceXmlReader';

export interface ConnectorGroupEntry {
  /** The `InterfaceCategory` of its first connector. */
  InterfaceType: number | undefined;
  position: number[];
}

export class SubcardXmlReader extends DeviceXmlReader {
  /** Finds the element that describes all connectors of one `InterfaceType` on this card. */
  connectorType(type: number | undefined): DeviceXmlReader | undefined {
    return this.find('Connectors.Types.Connector', type, 'Type');
  }

  groups(): ConnectorGroupEntry[] {
    return this.list('ConnectorGroups.Capacity.ConnectorGroup').map((group) => {
      const position = group.list('Connector').flatMap((connector) => connector.number('Position') ?? []);
      const first = this.find('Connectors.Connector', position[0], 'Position');
      return { InterfaceType: first?.number('InterfaceType'), position };
    });
  }
}
