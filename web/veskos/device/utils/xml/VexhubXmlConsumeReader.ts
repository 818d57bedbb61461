import type { DeviceConfigReader } from './DeviceConfigReader';
import { DeviceXmlReader } from './DeviceXmlReader';
import type { XmlKind } from './kinds';

/** The description of the console itself, which comes from the local device service. */
export class VexhubXmlConsumeReader {
  constructor(readonly reader: DeviceConfigReader) {}

  readonly feature = () => this.open('vexhubFeature');
  readonly screen = () => this.open('vexhubScreen');
  readonly key = () => this.open('key');
  readonly light = () => this.open('light');
  readonly monitor = () => this.open('monitor');
  readonly network = () => this.open('network');
  readonly time = () => this.open('time');
  readonly timeCode = () => this.open('timeCode');

  /** Opens the document of one kind, after which it is named. */
  private open(sort: XmlKind): DeviceXmlReader | null {
    const section = this.reader.getBy({ sort, type: sort });
    return section === null ? null : new DeviceXmlReader(section);
  }
}
