// Shares equal descriptions among the devices of a project, which has many devices but few different descriptions. Each
// description is parsed once and held once.
import { isObject } from '../../../../common/isRecord';
import { fnv1a32 } from '../../../foundation/ids/fnv1a32';
import { parseDeviceConfigFiles } from './parseListing';
import type { ConfigMap } from './xmlValue';

export interface SharedMap {
  /** The name of the content, which is the same for equal listings. */
  contentId: string;
  data: ConfigMap;
}

const maps = new Map<string, ConfigMap>(); // @owner page

/** Gives the map that all devices with this content share. The given map becomes that one if there is none yet. */
export function shareMap({ contentId, data }: SharedMap): ConfigMap {
  const shared = maps.get(contentId) ?? freezeDeeply(data);
  maps.set(contentId, shared);
  return shared;
}

/**
 * Parses a listing, unless an equal one was parsed before. Gives nothing for a listing without documents. Throws when
 * the listing is damaged.
 */
export function shareListing(listing: string, asJson = false): SharedMap | undefined {
  const contentId = `${listing.length}-${fnv1a32(listing)}`;
  const data = maps.get(contentId) ?? parseDeviceConfigFiles(listing, asJson);
  return data ? { contentId, data: shareMap({ contentId, data }) } : undefined;
}

/**
 * Makes a value unchangeable at every depth. A change that is made for one device would otherwise reach all that share
 * the value.
 */
function freezeDeeply<Value>(value: Value): Value {
  if (isObject(value)) for (const member of Object.values(Object.freeze(value))) freezeDeeply(member);
  return value;
}
