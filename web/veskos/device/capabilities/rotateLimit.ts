import { logger } from '../../foundation/logging/logger';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { Description } from '../utils/xml/readers';

export interface RotateLimit {
  isCheckLimit: boolean;
  /** The largest size of a rotated output, in pixels. */
  limit: { hLimit: number; vLimit: number } | null;
}

/** Reads how large a rotated output may be. The last device that has a limit decides. */
export function readConnectRotateLimit(descriptions: readonly Description[]): RotateLimit {
  const limits = descriptions.flatMap((description) => {
    const rotate = description?.feature()?.child('ConnectRotate');
    const [hLimit, vLimit] = [rotate?.number('HLimit'), rotate?.number('VLimit')];
    return rotate?.supports() && hLimit && vLimit ? { hLimit, vLimit } : [];
  });
  return { isCheckLimit: limits.length > 0, limit: limits.at(-1) ?? null };
}

export function getConnectRotateLimit(snList: readonly string[]): RotateLimit {
  const descriptions = snList.map((sn) => readDeviceXml(sn));
  for (const description of descriptions) {
    logger.info('[分辨率4096限制判断ConnectRotateXML]：', description?.feature()?.getData('ConnectRotate'));
  }
  return readConnectRotateLimit(descriptions);
}
