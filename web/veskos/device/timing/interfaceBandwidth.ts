// Before the colours of a single connector change, its device is asked whether it can carry them. Each check warns the
// operator of what is exceeded, and is true when it has: the change must then be withheld.

import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { postInterfaceThumbtimingCheck, postInterfaceTimingCheck } from '../../api/endpoints/interfaceTiming';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { TimingField, TimingSelect } from '../../foundation/enums/timing';
import type { BandwidthEstimate } from '../../foundation/types/timing';
import { isInputConnector, isOutputConnector } from '../connectors/connectorDirection';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { describeDevice } from '../settings/section';
import { listBandwidthFlaws, warnOfBandwidth } from './bandwidthVerdict';
import { type ColourTag, fetchRectifiedColorDepth } from './colourDepth';
import { getConnectorTypeName, getInterfaceSlotLabel, nameConnector } from './connectorLabel';

interface ColourChange {
  tag: ColourTag;
  value: number;
  /** The least depth that the device allows with the new value. */
  leastDepth?: ColorDepth;
}

function toColours(record: DeviceInterface, { tag, value, leastDepth = ColorDepth.bit8 }: ColourChange) {
  const colorSpace = tag === 'colorSpace' ? value : record.colorSpace.preset;
  // Outputs send 4:2:2 with 10 bits only.
  const isSubsampled = isOutputConnector(record) && tag === 'colorSpace' && value === ColorSpace.YCbCr422;
  const colorDepth = isSubsampled ? ColorDepth.bit10 : tag === 'colorDepth' ? value : record.colorDepth.preset;
  return { colorSpace, colorDepth: Math.max(colorDepth, leastDepth) };
}

const warnOfEstimates = (
  { sn, type }: DeviceInterface,
  reply: ServiceReply<BandwidthEstimate[] | null>,
  listFlaws: typeof listBandwidthFlaws,
  name = nameConnector,
) =>
  ((isSuccess(reply) && reply.data) || [])
    .map((one) => warnOfBandwidth(listFlaws(one), name(sn, one.interfaceId), getConnectorTypeName(type)))
    .includes(true);

/** Checks new colours with the short timing of a connector. */
export async function checkEdidColorBandwidth(record: DeviceInterface, change: ColourChange): Promise<boolean> {
  const { sn, interfaceId, actualThumbTiming, presetThumbTiming, timingSelect } = record;
  const timingSelected =
    timingSelect.select === TimingSelect.custom ? TimingSelect.custom : TimingSelect.presetThumbTiming;
  const thumbTiming = actualThumbTiming.width ? actualThumbTiming : presetThumbTiming;
  const reply = await postInterfaceThumbtimingCheck(
    [
      {
        interfaceId,
        tagName: change.tag,
        ...toColours(record, change),
        thumbTiming: { ...thumbTiming, timingSelect: timingSelected },
      },
    ],
    { sn },
  );
  return warnOfEstimates(record, reply, (estimate) => listBandwidthFlaws({ ...estimate, state: undefined }));
}

const nameAfterSlot: typeof nameConnector = (sn, interfaceId) =>
  getInterfaceSlotLabel(sn, interfaceId) || nameConnector(sn, interfaceId);

/** Checks new colours with the full timing of a connector. */
export async function checkEdidTimingBandwidth(record: DeviceInterface, change: ColourChange): Promise<boolean> {
  const { sn, interfaceId, actualTiming, presetTiming } = record;
  const { interlaced, refresh, horizontal, vertical, standardType } = isInputConnector(record)
    ? actualTiming
    : presetTiming;
  const timing = { interlaced, refresh, horizontal, vertical, standardType };
  const tagName = TimingField[change.tag];
  const reply = await postInterfaceTimingCheck([{ interfaceId, tagName, ...toColours(record, change), timing }], {
    sn,
  });
  return warnOfEstimates(record, reply, listBandwidthFlaws, nameAfterSlot);
}

/**
 * Whether a connector may take new colours. The device first says which depths go with them. A short timing can be
 * checked without a signal, because it has been set. A full timing cannot, so without a signal the change is allowed.
 */
export async function isInterfaceColourCarried(
  record: DeviceInterface,
  { tag, value }: Pick<ColourChange, 'tag' | 'value'>,
): Promise<boolean> {
  const { actualThumbTiming, timingSelect } = record;
  // Only devices that work out a timing for each frame rate can judge a short one.
  const takesShort = Boolean(describeDevice(record, 'Features.DynamicFrameRate')?.number('Support'));
  const isShort = takesShort && timingSelect.select !== TimingSelect.presetTiming;
  const hasSignal = actualThumbTiming.width > 0 && actualThumbTiming.height > 0;
  if (!isShort && isInputConnector(record) && !hasSignal) return true;
  const leastDepth = tag === 'colorDepth' ? undefined : await fetchRectifiedColorDepth(value, tag, record);
  const check = isShort ? checkEdidColorBandwidth : checkEdidTimingBandwidth;
  return !(await check(record, { tag, value, leastDepth }));
}
