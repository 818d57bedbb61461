import { DeviceXmlReader } from './DeviceXmlReader';

export class SubcardXmlReader extends DeviceXmlReader {
  /** Finds the element that describes all connectors of one `InterfaceType` on this card. */
  connectorType(type: number | undefined): DeviceXmlReader | undefined {
    return this.find('Connectors.Types.Connector', type, 'Type');
  }

  /** Gives each group with the `InterfaceCategory` of its first connector. */
  groups() {
    return this.list('ConnectorGroups.Capacity.ConnectorGroup').map((group) => {
      const position = group.list('Connector').flatMap((connector) => connector.number('Position') ?? []);
      const first = this.find('Connectors.Connector', position[0], 'Position');
      return { InterfaceType: first?.number('InterfaceType'), position };
    });
  }
}
