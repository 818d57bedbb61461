/*
 * Creates, changes and deletes the crops that are stored on an input. Each handler finds the
 * input, checks the request, alters the stored list or crop and then reports it. Changes and
 * deletions also pass the step on, so that whatever uses the crop as a source is brought up to
 * date.
 */
import { RATIO_SCALE } from '../../../web/veskos/api/contract/fields';
import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { CropRatios, CropSourceRecord } from '../../../web/veskos/foundation/types/source';
import { refreshLayerSources } from '../layers/layerReports';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Asked } from './changeInterfaces';
import { forgetLostSources } from './forgetLostSources';
import { findCrop, getInput } from './lookups';

/** How many crops an input can have, as the feature descriptions say. */
const MOST_CROPS = 16;

export function createCrop({ device, body, report }: Asked<Body<'POST interface/crop-source'>>): void {
  const input = getInput(device, body.cropIdObj.sourceId);
  // An input with 15 crops may get one more; at 16 the request is refused.
  if (input.crops.length >= MOST_CROPS) refuse('the input has too many crops');
  const created: CropSourceRecord = {
    cropId: ++device.lastSourceId,
    cropIdObj: { sourceId: input.interfaceId },
    name: requireFreeName(body.name, listRivalNames(device, input)),
    crop: requireInside(body.crop),
  };
  input.crops.push(created);
  report(device, DeviceReportTag.interfaceCropTag, [created]);
}

export function changeCrop(step: Asked<Body<'PUT interface/crop-source'>>): void {
  const { device, body } = step;
  const { stored, input } = getCrop(device, body.cropId);
  // The rival names include the crop's own, so the check is skipped when the name stays the same.
  if (body.name !== stored.name) stored.name = requireFreeName(body.name, listRivalNames(device, input));
  if (body.crop) stored.crop = requireInside(body.crop);
  step.report(device, DeviceReportTag.interfaceCropTag, [stored]);
  // Must follow the edits above, so that layers are refreshed from the new crop.
  refreshLayerSources(step, device);
}

export function deleteCrop(step: Asked<Body<'DELETE interface/crop-source'>>): void {
  const { device, body } = step;
  const { stored, input } = getCrop(device, body.cropId);
  // Compares objects and not ids, so findCrop has to return the very object held in this list.
  input.crops = input.crops.filter((crop) => crop !== stored);
  step.report(device, DeviceReportTag.interfaceCropDeleteTag, [{ cropId: body.cropId }]);
  // Runs once the crop has left the list, as the cleanup has to find it gone.
  forgetLostSources(step, device);
}

function getCrop(device: DeviceState, cropId: number) {
  const stored = findCrop(device, cropId) ?? refuse(`no crop ${cropId}`);
  return { stored, input: getInput(device, stored.cropIdObj.sourceId) };
}

/** The names that a new crop must not have. Crops of linked inputs may have the same names as the device's own. */
const listRivalNames = ({ interfaceList }: DeviceState, input: InterfaceRecord) =>
  interfaceList
    .filter(({ linkInfo }) => linkInfo.isLink === input.linkInfo.isLink)
    .flatMap(({ crops }) => crops.map(({ name }) => name));

function requireInside({ xRatio, yRatio, widthRatio, heightRatio }: CropRatios): CropRatios {
  // Whether a part lies in the picture. A start and a length that were both rounded may add up to one part too many.
  const fits = (start: number, length: number) => length > 0 && start + length <= RATIO_SCALE + 1;
  if (!fits(xRatio, widthRatio) || !fits(yRatio, heightRatio)) refuse('the crop lies outside its input');
  // Copies just the four ratios, so other fields of the request do not end up in the stored crop.
  return { xRatio, yRatio, widthRatio, heightRatio };
}
