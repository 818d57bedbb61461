import type { Rectangle, Size } from '../../../web/common/geometry/shapes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessFailType } from '../../../web/veskos/foundation/enums/screen';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { requireCarried } from '../interfaces/bandwidth';
import { findInterface, getInterface } from '../interfaces/lookups';
import { reportInterfaces } from '../interfaces/reportInterfaces';
import { setPresetTiming } from '../interfaces/signal';
import { type TimingWish, toThumbTiming, toTiming } from '../interfaces/timings';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import type { Share } from './lookups';
import { settleMosaics } from './mosaics';
import { requireRotatable, standsOnSide } from './rotation';
import { reportScreens } from './screenRecords';

/** Sets the timing of screens, and gives the failures. With one of these nothing has changed. */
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
  const outputs = shares.flatMap(({ device, screens }) =>
    screens.flatMap(({ mosaic }) =>
      mosaic.outputs.flatMap(({ interfaceId }) => findInterface(device, interfaceId) ?? []),
    ),
  );
  for (const record of outputs) requireCarried(record, { timing });
  for (const share of shares) retimeShare(step, share, () => timing, TimingSelect.presetThumbTiming);
  return [];
}

/** Gives the outputs of a device the full timings of a request. Outputs that it does not name keep theirs. */
export function setOutputTimings(step: Step, device: DeviceState, timings: ReadonlyMap<number, Timing>): void {
  const screens = device.screenList.filter(({ mosaic }) => mosaic.outputs.some((one) => timings.has(one.interfaceId)));
  if (screens.some(({ freeze }) => freeze)) refuse('the picture is frozen');
  for (const [interfaceId, timing] of timings) requireCarried(getInterface(device, interfaceId), { timing });
  if (screens.length === 0) return;
  retimeShare(step, { device, screens }, ({ interfaceId }) => timings.get(interfaceId), TimingSelect.presetTiming);
}

type FindTiming = (output: MosaicOutput) => Timing | undefined;

function retimeShare(step: Step, { device, screens }: Share, timingOf: FindTiming, select: TimingSelect): void {
  const mosaicsBefore = JSON.stringify(screens.map(({ mosaic }) => mosaic));
  for (const screen of screens) {
    for (const output of screen.mosaic.outputs) {
      const timing = timingOf(output);
      if (timing) retime(device, output, timing, select);
    }
    const timing = screen.mosaic.outputs.map(timingOf).find(Boolean);
    if (timing)
      Object.assign(screen, snapshot({ timing, thumbTiming: toThumbTiming(timing), timingSelect: { select } }));
  }
  reportScreens(
    ...([step, device, DeviceReportTag.screenThumbTimingTag, screens] as const),
    ({ thumbTiming, timing, timingSelect }) => ({ thumbTiming, timing, timingSelect }),
  );
  reportInterfaces(step, device);
  if (JSON.stringify(screens.map(({ mosaic }) => mosaic)) !== mosaicsBefore) settleMosaics(step, { device, screens });
}

/** Gives an output another timing. Its place grows with it, so that neighbours still meet, also across devices. */
function retime(device: DeviceState, output: MosaicOutput, timing: Timing, select: TimingSelect): void {
  const record = findInterface(device, output.interfaceId);
  if (!record) return;
  const { horizontal, vertical } = timing;
  const picture = { width: horizontal.addTime, height: vertical.addTime };
  if (output.rotate?.enable) requireRotatable(output.interfaceId, picture);
  const [before, after] = [record.presetThumbTiming, picture].map(({ width, height }) =>
    standsOnSide(output) ? { width: height, height: width } : { width, height },
  ) as [Size, Size];
  setPresetTiming(record, timing);
  record.timingSelect.select = select;

  const across = (length: number) => Math.round((length * after.width) / before.width);
  const down = (length: number) => Math.round((length * after.height) / before.height);
  const scale = ({ x, y, width, height }: Rectangle) => ({
    x: across(x),
    y: down(y),
    width: across(width),
    height: down(height),
  });
  output.pos = scale(output.pos);
  output.crop = scale(output.crop);
}
