import { isRecord } from '../../../../common/isRecord';

/** Attributes stand beside the child elements. An element that occurs once is a record, one that repeats is a list. */
export interface XmlElement {
  readonly [name: string]: XmlValue;
}

export type XmlValue = XmlElement | readonly XmlValue[] | string | number | boolean | null | undefined;

/** The root of each document of a description, by its path. Plain data: it can be stored and sent to a worker. */
export type ConfigMap = Readonly<Record<string, XmlElement>>;

export const isElement = (value: XmlValue): value is XmlElement => isRecord(value);

/** For what may occur never, once or several times. */
export function toArray(value: XmlValue): readonly XmlValue[] {
  if (value === undefined || value === null) return [];
  return Array.isArray(value) ? value : [value];
}

export const enumObjToArray = (value: XmlValue) => (isElement(value) ? Object.values(value) : toArray(value));

/** Names are joined by dots, list positions stand in brackets: "Connectors.Connector[0].Type". */
export function valueAt(start: XmlValue, path = ''): XmlValue {
  let value = start;
  for (const step of path.split(/\.|(?=\[)/)) {
    if (step.startsWith('[')) value = toArray(value)[Number(step.slice(1, -1))];
    else if (step) value = isElement(value) ? value[step] : undefined;
  }
  return value;
}
