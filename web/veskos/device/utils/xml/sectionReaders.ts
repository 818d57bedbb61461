import { DeviceXmlReader } from './DeviceXmlReader';
import { enumObjToArray, isElement, type XmlElement, type XmlValue } from './xmlValue';

export interface HdcpModeEntry {
  key: number;
  /** Absent for a mode that has no label. */
  value: string | undefined;
}

export const HdcpModeName: Readonly<Record<number, string>> = {
  0: '关闭',
  1: 'HDCP 1.4',
  2: 'HDCP 1.3',
  3: 'HDCP 2.2',
};

const toSwitches = (element: DeviceXmlReader | undefined) =>
  element ? { editable: element.number('Editable'), support: element.number('Support') } : null;

export class FeatureXmlReader extends DeviceXmlReader {
  /** Gives the HDR settings on offer, with the conversions always as a list. */
  hdr(): XmlElement | undefined {
    const hdr = this.getData('HDR');
    if (!isElement(hdr)) return undefined;
    const conversion = hdr.HDRConvertCfg;
    if (!isElement(conversion) || conversion.Enum === undefined) return hdr;
    // A single `<Enum Value="1"/>` is parsed as a record and not as a list, so it must not be taken for a record of
    // several values.
    const isSingleEntry = isElement(conversion.Enum) && 'Value' in conversion.Enum;
    const Enum = isSingleEntry ? [conversion.Enum] : enumObjToArray(conversion.Enum);
    return { ...hdr, HDRConvertCfg: { ...conversion, Enum } };
  }

  features() {
    return this.getDataByPath<XmlElement>('Features');
  }

  general() {
    return this.getDataByPath<XmlElement>('General');
  }

  networks() {
    return this.getDataByPath<XmlElement>('NetWorks');
  }

  edit() {
    return this.getDataByPath<XmlElement>('Edit');
  }
}

export class LayerXmlReader extends DeviceXmlReader {
  border() {
    return this.child('Border') ? this.getData('Border.Color') : null;
  }

  window() {
    return this.getData<XmlElement>('Window');
  }

  sceneType() {
    return this.getData('SceneType');
  }
}

export class ScreenXmlReader extends DeviceXmlReader {
  deviceModes() {
    return toSwitches(this.child('DeviceModes'));
  }

  features(name?: string) {
    const features = this.child('Features');
    return features ? features.getData<XmlElement>(name) : null;
  }

  featuresGeneral() {
    return this.getDataByPath<XmlElement>('Features.General');
  }
}

export class ConnectorXmlReader extends DeviceXmlReader {
  constructor(
    readonly type: string,
    data: XmlValue,
  ) {
    super(data);
  }

  /**
   * Gives the HDCP modes on offer, by interface category. The category is the `Value` of the `Type` element that lists
   * the modes.
   */
  hdcp(): Record<string, HdcpModeEntry[]> | null;
  hdcp(category: number | string): HdcpModeEntry[] | null | undefined;
  hdcp(category?: number | string) {
    if (!this.child('HDCP')) return null;
    const modes: Record<string, HdcpModeEntry[]> = {};
    for (const entry of this.list('HDCP.Interface')) {
      // The HDCP modes lie inside a `Type` element, or beside it if `Type` is an attribute.
      const plainType = entry.text('Type');
      const values = entry.numbers(plainType === undefined ? 'Type.Enum' : 'Enum');
      modes[plainType ?? entry.text('Type.Value') ?? ''] = values.map((key) => ({ key, value: HdcpModeName[key] }));
    }
    return category === undefined ? modes : modes[category];
  }

  colorDepths() {
    return toSwitches(this.child('ColorDepths'));
  }
}
