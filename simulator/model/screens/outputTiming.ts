import type { Rectangle } from '../../../web/common/geometry/shapes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessFailType } from '../../../web/veskos/foundation/enums/screen';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { findInterface } from '../interfaces/lookups';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { setPresetTiming } from '../interfaces/signal';
import { type TimingWish, toThumbTiming, toTiming } from '../interfaces/timings';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import type { Share } from './lookups';
import { settleMosaics } from './mosaics';
import { reportScreens } from './screenRecords';

/** Gives the failures. With one of them nothing has changed: a frozen picture cannot take another size. */
export function setScreenTiming(
  step: Step,
  shares: Share[],
  wish: TimingWish,
): { failType: AssessFailType; interfaceId: number }[] {
  const frozen = shares.flatMap(({ screens }) => screens).filter(({ freeze }) => freeze);
  if (frozen.length > 0) {
    return frozen.map(({ mosaic }) => ({ failType: AssessFailType.screenFreeze, interfaceId: mosaic.interfaceId }));
  }

  const timing = toTiming(wish);
  for (const { device, screens } of shares) {
    const mosaicsBefore = JSON.stringify(screens.map(({ mosaic }) => mosaic));
    for (const screen of screens) {
      screen.thumbTiming = toThumbTiming(timing);
      for (const output of screen.mosaic.outputs) retime(device, output, timing);
    }
    reportScreens(step, device, DeviceReportTag.screenThumbTimingTag, screens, ({ thumbTiming }) => ({ thumbTiming }));
    reportInterfaces(step, device);
    if (JSON.stringify(screens.map(({ mosaic }) => mosaic)) !== mosaicsBefore) settleMosaics(step, { device, screens });
  }
  return [];
}

/** The place of the output grows with its size, so that neighbours still meet, also those of another device. */
function retime(device: DeviceState, output: MosaicOutput, timing: Timing): void {
  const record = findInterface(device, output.interfaceId);
  if (!record) return;
  const before = record.presetThumbTiming;
  setPresetTiming(record, timing);
  record.timingSelect.select = TimingSelect.presetThumbTiming;

  const across = (length: number) => Math.round((length * timing.horizontal.addTime) / before.width);
  const down = (length: number) => Math.round((length * timing.vertical.addTime) / before.height);
  const scale = ({ x, y, width, height }: Rectangle) => ({
    x: across(x),
    y: down(y),
    width: across(width),
    height: down(height),
  });
  output.pos = scale(output.pos);
  output.crop = scale(output.crop);
}
