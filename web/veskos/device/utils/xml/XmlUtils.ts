// Gives the page its feature descriptions. Code that also runs in a worker uses `readDeviceXml` instead, and a view
// `useDeviceSection`.
import { isSuccess } from '../../../api/client/serviceReply';
import { getFeatureDescription } from '../../../api/endpoints/deviceList';
import { logger } from '../../../foundation/logging/logger';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { findRunningLoad } from './loadDescription';
import { parseDeviceConfigFiles } from './parseListing';
import { DeviceConfigReader, type DeviceXmlConsumeReader } from './readers';
import { VexhubXmlConsumeReader } from './VexhubXmlConsumeReader';

export const xmlCousumeCur = {
  /** Gives the description of a device. Waits for one that is on its way, but starts no request of its own. */
  async getCurDevice(sn: string | undefined): Promise<DeviceXmlConsumeReader | undefined> {
    return sn ? (readDeviceXml(sn) ?? findRunningLoad(sn)) : undefined;
  },
};

let consoleDescription: Promise<VexhubXmlConsumeReader> | undefined; // @owner page

/**
 * Gives the description of the console itself, which is fetched only once. After a failure the reader has no sections,
 * and the next call fetches the description again.
 */
export function vexhubXmlConsume(): Promise<VexhubXmlConsumeReader> {
  consoleDescription ??= fetchConsoleDescription().catch((error) => {
    logger.error('[XML] the description of the console could not be read', error);
    consoleDescription = undefined;
    return new VexhubXmlConsumeReader(new DeviceConfigReader());
  });
  return consoleDescription;
}

async function fetchConsoleDescription(): Promise<VexhubXmlConsumeReader> {
  const reply = await getFeatureDescription();
  const map = isSuccess(reply) && parseDeviceConfigFiles(reply.data);
  if (!map) throw new Error(`The reply with code ${reply.code} holds no documents.`);
  return new VexhubXmlConsumeReader(new DeviceConfigReader(map));
}
