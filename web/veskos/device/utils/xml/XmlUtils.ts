// Gives the page its feature descriptions. Code that also runs in a worker uses `readDeviceXml` instead, and a view
// `useDeviceSection`.
import { isSuccess } from '../../../api/client/serviceReply';
import { getFeatureDescription } from '../../../api/endpoints/deviceList';
import { logger } from '../../../foundation/logging/logger';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { findSection } from './kinds';
import { findRunningLoad } from './loadDescription';
import { parseDeviceConfigFiles } from './parseListing';
import { type ConfigMap, type DeviceXmlConsumeReader, DeviceXmlReader } from './readers';

export const xmlCousumeCur = {
  /** Gives the description of a device. Waits for one that is on its way, but starts no request of its own. */
  async getCurDevice(sn: string | undefined): Promise<DeviceXmlConsumeReader | undefined> {
    return sn ? (readDeviceXml(sn) ?? findRunningLoad(sn)) : undefined;
  },
  /** Gives the description of a device if the page has it already. */
  getCurSync: readDeviceXml,
};

let consoleDescription: Promise<ConfigMap | undefined> | undefined; // @owner page

type ConsoleSection = 'key' | 'light' | 'monitor' | 'network' | 'time' | 'timeCode' | 'vexhubFeature' | 'vexhubScreen';

/**
 * Gives a section of the description of the console itself, which is fetched only once. After a failure there are no
 * sections, and the next call fetches the description again.
 */
export async function readConsoleSection(kind: ConsoleSection): Promise<DeviceXmlReader | undefined> {
  consoleDescription ??= fetchConsoleDescription().catch((error) => {
    logger.error('[XML] the description of the console could not be read', error);
    consoleDescription = undefined;
    return undefined;
  });
  const section = findSection(await consoleDescription, kind);
  return section ? new DeviceXmlReader(section) : undefined;
}

async function fetchConsoleDescription(): Promise<ConfigMap> {
  const reply = await getFeatureDescription();
  const map = isSuccess(reply) && parseDeviceConfigFiles(reply.data);
  if (!map) throw new Error(`The reply with code ${reply.code} holds no documents.`);
  return map;
}
