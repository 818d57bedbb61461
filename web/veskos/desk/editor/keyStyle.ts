import { isEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyStyle } from '../../foundation/types/deskKeys';
import { parseKeyStyles } from '../keys/keyStyles';
import { findKeyConfig } from '../keys/paging';
import { type DrawnKey, updateKeyAttr } from './keyEdits';

const FIELDS: readonly (keyof KeyStyle)[] = [
  ...(['title', 'fontFamily', 'fontSize', 'lineHeight', 'fontWeight', 'fontStyle'] as const),
  ...(['textDecoration', 'textAlign', 'verticalAlgin', 'backgroundColor', 'backgroundImage'] as const),
];

/** Gives the part of a record that belongs to the look of a key. An empty text is the same as none. */
export function getCommonStyleFields(record: unknown): KeyStyle {
  if (!isRecord(record)) return {};
  return Object.fromEntries(FIELDS.flatMap((field) => (record[field] ? [[field, record[field]]] : [])));
}

/** Gives the look of a key, as the configuration has it. */
export const getStyles = (config: Pick<CustomConfig, 'areaList'> | undefined, key: DrawnKey): KeyStyle =>
  getCommonStyleFields(parseKeyStyles(findKeyConfig(key, config)?.keyStyles, undefined));

/**
 * Changes the look of a key. A colour takes the place of a picture, and a picture that of a colour. A key that looks
 * the same afterwards is left alone, since there is nothing to save.
 */
export function updateStyles(config: CustomConfig, key: DrawnKey, change: KeyStyle): CustomConfig {
  const before = getStyles(config, key);
  const style = { ...before, ...change };
  if (change.backgroundColor) delete style.backgroundImage;
  if (change.backgroundImage) delete style.backgroundColor;
  const after = getCommonStyleFields(style);
  return isEqual(before, after) ? config : updateKeyAttr(config, key, { keyStyles: JSON.stringify(after) });
}
