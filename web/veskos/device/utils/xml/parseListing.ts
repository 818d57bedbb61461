import { XMLParser, XMLValidator } from 'fast-xml-parser';
import { logger } from '../../../foundation/logging/logger';
import { CONFIG_ROOT } from './kinds';
import { type ConfigMap, isElement, toArray, valueAt, type XmlElement, type XmlValue } from './xmlValue';

type ParserOptions = ConstructorParameters<typeof XMLParser>[0];

export const xmlParserDefaults: ParserOptions = {
  ignoreAttributes: false,
  ignoreDeclaration: true,
  ignorePiTags: true,
  parseAttributeValue: true,
  numberParseOptions: { leadingZeros: true, hex: true, skipLike: /\+\d{10}/ },
};

/**
 * The faults for which a listing is rejected. Others, such as a repeated attribute or a bare "&", are no reason to do
 * without a device.
 */
const STRUCTURE_FAULTS = ['InvalidTag', 'InvalidXml'];

/** How many characters of a listing are logged. A whole listing would fill a log file. */
export const LOGGED_LISTING_LENGTH = 1000;

export const createXmlParser = (extras?: ParserOptions) => new XMLParser({ ...xmlParserDefaults, ...extras });

/**
 * Parses a listing, the text in which a device sends all documents of its description. Null for a listing without
 * documents. Throws when the listing is damaged.
 */
export function parseDeviceConfigFiles(listing: string | XmlElement | null | undefined, asJson = false) {
  if (!listing) return null;
  const root = typeof listing === 'string' ? parseText(listing, asJson) : listing;
  const map = buildConfigPathMap(toArray(valueAt(root, 'Files.File') ?? valueAt(root, 'File')));
  if (Object.keys(map).length > 0) return map;
  logger.error(`解析数据xml>>> ${JSON.stringify(listing).slice(0, LOGGED_LISTING_LENGTH)}`);
  return null;
}

function parseText(text: string, asJson: boolean): XmlValue {
  if (asJson) return JSON.parse(text);
  // The text is checked first, because the parser silently loses every document after a tag that is not closed.
  const verdict = XMLValidator.validate(`<Listing>${text}</Listing>`);
  if (verdict !== true && STRUCTURE_FAULTS.includes(verdict.err.code)) throw new Error(verdict.err.msg);
  return createXmlParser({ attributeNamePrefix: '' }).parse(text);
}

function buildConfigPathMap(files: readonly XmlValue[]): ConfigMap {
  const entries = files.flatMap((file) => {
    const [path, data] = [valueAt(file, 'path'), valueAt(file, 'data')];
    if (typeof path !== 'string' || data === undefined) throw new Error(`The file "${path}" has no path or no data.`);
    const root = valueAt(data, 'Vexhub') ?? valueAt(data, 'DCS');
    const key = path.slice(Math.max(path.indexOf(CONFIG_ROOT), 0)).replaceAll('\\', '/');
    return isElement(root) ? [[key, root] as const] : [];
  });
  return Object.fromEntries(entries);
}
