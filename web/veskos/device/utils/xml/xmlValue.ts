import { isRecord } from '../../../../common/isRecord';

/**
 * A parsed XML element. Its attributes and child elements are fields of the same record. A child that occurs once is a
 * record, and one that repeats is a list.
 */
export interface XmlElement {
  readonly [name: string]: XmlValue;
}

export type XmlValue = XmlElement | readonly XmlValue[] | string | number | boolean | null | undefined;

/** The root of each document of a description, by its path. As plain data it can be stored and sent to a worker. */
export type ConfigMap = Readonly<Record<string, XmlElement>>;

export const isElement = (value: XmlValue): value is XmlElement => isRecord(value);

/** Lists an element's occurrences, whether there are none, one or several. */
export function toArray(value: XmlValue): readonly XmlValue[] {
  if (value === undefined || value === null) return [];
  return Array.isArray(value) ? value : [value];
}

/**
 * Finds a value by its path, such as "Connectors.Connector[0].Type". Names are joined by dots, and positions in a list
 * stand in brackets.
 */
export function valueAt(start: XmlValue, path = ''): XmlValue {
  let value = start;
  for (const step of path.split(/\.|(?=\[)/)) {
    if (step.startsWith('[')) value = toArray(value)[Number(step.slice(1, -1))];
    else if (step) value = isElement(value) ? value[step] : undefined;
  }
  return value;
}
