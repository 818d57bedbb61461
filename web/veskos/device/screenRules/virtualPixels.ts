import { logger } from '../../foundation/logging/logger';
import type { DeviceXmlReader } from '../utils/xml/readers';

export interface VirtualPixels {
  enable: number;
  vW: number;
  vH: number;
  realWidth: number;
  realHeight: number;
}

/** Reads the physical-size element of a screen's feature description. Gives nothing when a part is missing. */
export function readVirtualPixels(element: DeviceXmlReader): VirtualPixels | undefined {
  const enable = element.number('Enable.Value');
  const width = readSide(element.child('Width'));
  const height = readSide(element.child('Height'));
  if (enable === undefined || !width || !height) {
    logger.error('[screen1/Attr] 解析虚拟点数 XML 失败', { enable, width, height });
    return undefined;
  }
  return { enable, vW: width.virtual, vH: height.virtual, realWidth: width.real, realHeight: height.real };
}

function readSide(side: DeviceXmlReader | undefined) {
  const [virtual, coefficient] = [side?.number('Value'), side?.number('Coefficient')];
  return virtual === undefined || coefficient === undefined ? undefined : { virtual, real: virtual * coefficient };
}
