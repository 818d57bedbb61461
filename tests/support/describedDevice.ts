import { toListing } from '../../simulator/featureDescriptions';
import { parseDeviceConfigFiles } from '../../web/veskos/device/utils/xml/parseListing';
import { DeviceXmlConsumeReader } from '../../web/veskos/device/utils/xml/readers';

/** Makes a description of documents. Each is given by its path below "deviceconfig/" and what stands in its root. */
export function describedBy(documents: Record<string, string>) {
  const rooted = Object.entries(documents).map(([path, content]) => [path, `<Vexhub>${content}</Vexhub>`]);
  return new DeviceXmlConsumeReader(parseDeviceConfigFiles(toListing(Object.fromEntries(rooted))));
}
