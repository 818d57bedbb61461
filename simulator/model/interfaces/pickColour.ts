/*
 * Answers a colour pick on an interface's picture. The point is checked against the actual thumb
 * timing, then stored with its colour in the cutout cursor, and that same cursor goes into both
 * the report and the answer.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import { CutoutType } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { findPictureColour } from '../../preview/sourcePicture';
import { refuse } from '../Refusal';
import type { Asked } from './changeInterfaces';
import { getInterface, getSettings } from './lookups';

/** Moves the cursor and tells the colour under it. The key changes only when the console sends that colour back. */
export function pickColour({ device, body, report }: Asked<Body<'PUT interface/cutout/color'>>) {
  const { interfaceId, type, cursor: given } = body;
  const record = getInterface(device, interfaceId);
  const { cursor, intelligence } = getSettings(record, 'cutout');
  const { width, height } = record.actualThumbTiming;
  // Without a given position the last one is used again, and it is checked anew, since the picture
  // may have become smaller.
  const { x, y } = given.pos ?? cursor.pos;
  if (width === 0) refuse(`input ${interfaceId} has no signal`);
  if (x < 0 || y < 0 || x > width || y > height) refuse('the point lies outside the picture');

  // The point is passed on as fractions: x 960 of 1920 is 0.5.
  Object.assign(cursor, { pos: { x, y }, color: findPictureColour(interfaceId, x / width, y / height) });
  const picker = type === CutoutType.intelligent ? intelligence : cursor;
  picker.enable = given.enable ?? picker.enable;
  report(device, DeviceReportTag.interfaceCutoutCursorTag, [{ interfaceId, cursor }]);
  return { cursor };
}
