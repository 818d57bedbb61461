import { DeviceXmlReader } from './DeviceXmlReader';
import type { XmlValue } from './xmlValue';

export interface ConnectorEntry {
  position: number | undefined;
  /** An `InterfaceType`. */
  type: number | undefined;
  /** An `InterfaceCategory`. */
  interfaceType: number | undefined;
  backUpPosition: number | undefined;
}

export interface ConnectorGroupEntry {
  name: string;
  /** The category of its first connector. */
  InterfaceType: number | undefined;
  position: number[];
}

export type SubcardBrief = ReturnType<SubcardXmlReader['brief']>;

export class SubcardXmlReader extends DeviceXmlReader {
  constructor(
    /** The card's model id. */
    readonly type: string,
    data: XmlValue,
  ) {
    super(data);
  }

  connectors(): ConnectorEntry[] {
    return this.list('Connectors.Connector').map((connector) => ({
      position: connector.number('Position'),
      type: connector.number('Type'),
      interfaceType: connector.number('InterfaceType'),
      backUpPosition: connector.number('BackupPos'),
    }));
  }

  positionConnector(): Record<number, ConnectorEntry> {
    return Object.fromEntries(this.connectors().map((connector) => [connector.position, connector]));
  }

  /** Finds the element that describes all connectors of one `InterfaceType` on this card. */
  connectorType(type: number | undefined): DeviceXmlReader | undefined {
    return this.find('Connectors.Types.Connector', type, 'Type');
  }

  groups(): ConnectorGroupEntry[] {
    const connectors = this.positionConnector();
    return this.list('ConnectorGroups.Capacity.ConnectorGroup').map((group) => {
      const position = group.list('Connector').flatMap((connector) => connector.number('Position') ?? []);
      const [first] = position;
      return { name: '', InterfaceType: first === undefined ? undefined : connectors[first]?.interfaceType, position };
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
    return this.list('Sections.Section').map((section) => section.getData('Code'));
  }

  brief() {
    return {
      name: this.getData('Name'),
      connectors: this.connectors(),
      connectorGroups: this.groups(),
      netConnectors: this.netGroup(),
    };
  }
}
