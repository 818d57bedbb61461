import type { Body } from '../../../web/veskos/api/contract/index';
import { CutoutType } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { KeyColour } from '../../../web/veskos/foundation/types/inputPicture';
import { refuse } from '../Refusal';
import type { Asked } from './changeInterfaces';
import { getInterface, getSettings } from './lookups';

const BAR_COUNT = 8;
const FULL = 255;

/** The pick moves the cursor only. The key itself changes when the console sends the colour back. */
export function pickColour({ device, body, report }: Asked<Body<'PUT interface/cutout/color'>>) {
  const { interfaceId, type, cursor: given } = body;
  const record = getInterface(device, interfaceId);
  const { cursor, intelligence } = getSettings(record, 'cutout');
  const { width, height } = record.actualThumbTiming;
  const { x, y } = given.pos ?? cursor.pos;
  if (width === 0) refuse(`input ${interfaceId} has no signal`);
  if (x < 0 || y < 0 || x > width || y > height) refuse('the point lies outside the picture');

  Object.assign(cursor, { pos: { x, y }, color: getBarColour(x / width) });
  const picker = type === CutoutType.intelligent ? intelligence : cursor;
  picker.enable = given.enable ?? picker.enable;
  report(device, DeviceReportTag.interfaceCutoutCursorTag, [{ interfaceId, cursor }]);
  return { cursor };
}

/** To the keyer every source shows colour bars: white, yellow, cyan, green, magenta, red, blue, black. */
function getBarColour(share: number): KeyColour {
  const bar = Math.min(BAR_COUNT - 1, Math.floor(share * BAR_COUNT));
  return { R: bar & 0b010 ? 0 : FULL, G: bar & 0b100 ? 0 : FULL, B: bar & 0b001 ? 0 : FULL };
}
