/*
 * Builds a screen on the first output of a device and fills it with twenty layers that show its
 * first input. The checks come first, then the screen, its mosaic and the layers, since each needs
 * the one before. The verdict itself comes from judgeCards and does not depend on the layers.
 */
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { isInput, isOutput } from '../interfaces/lookups';
import { addLayer } from '../layers/addLayer';
import { refuse } from '../Refusal';
import { changeMosaics } from '../screens/mosaics';
import { createScreen } from '../screens/normalScreens';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { judgeCards } from './factoryTests';

/** The layers of the test with the most cables: eight on air and twelve in the preview. */
const LAYER_COUNTS = [
  [RegionFlag.PGM, 8],
  [RegionFlag.PVW, 12],
] as const;

/** Lays out the test of the LINK ports. The device shows on its first output what comes in there: here, an input. */
export function layOutLinkIo(step: Step, device: DeviceState) {
  // A device that lists no LINK ports is refused before anything is created.
  const { linkIOStatus = [], sn } = device.baseInfo;
  if (linkIOStatus.length === 0) refuse('the device has no LINK ports');
  const { interfaceId, presetThumbTiming } = device.interfaceList.find(isOutput) ?? refuse('the device has no output');
  const { interfaceId: sourceId } = device.interfaceList.find(isInput) ?? refuse('the device has no input');

  createScreen(step, { snList: [sn], name: `Link IO ${sn}` });
  // The new screen is taken from the end of the list, so nothing may add another one in between.
  const screen = device.screenList.at(-1) ?? refuse('no screen');
  const frame = { x: 0, y: 0, width: presetThumbTiming.width, height: presetThumbTiming.height };
  // The one output shows the whole frame, with neither offset nor crop.
  const mosaic = { ...screen.mosaic, outputs: [{ interfaceId, pos: frame, crop: frame }] };
  const screenIdObj = { ...screen.screenIdObj, type: ScreenType.normal };
  changeMosaics(step, [{ guid: screen.guid, screenIdObj, mosaicList: [{ sn, mosaic }] }]);
  const layers = LAYER_COUNTS.flatMap(([region, count]) =>
    Array.from({ length: count }, (_, at) => {
      // Twelve layers fit in a grid of four columns and three rows. On 1920 × 1080 each is 480 ×
      // 360, and layer 5 sits at x 480, y 360. Each region counts from 0 again, so the eight on
      // air fill the first two rows.
      const [width, height] = [Math.floor(frame.width / 4), Math.floor(frame.height / 3)];
      const window = { x: (at % 4) * width, y: Math.floor(at / 4) * height, width, height };
      return addLayer(device, screen, region, { window, source: { sourceId, sourceType: LayerSourceType.input } });
    }),
  );
  // One report carries the layers of both regions.
  step.report(device, DeviceReportTag.createLayerTag, layers);
  return judgeCards(device);
}
