// The check of a new timing for a whole physical group, because the connectors of a group share their bandwidth. The
// devices answer how much bandwidth the timing takes, and which values they would allow.
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import {
  postVexhubInterfaceThumbtimingCheck,
  postVexhubInterfaceTimingCheck,
} from '../../api/endpoints/interfaceTiming';
import { ColorDepth } from '../../foundation/enums/colour';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { OverBandwidthStatus, TimingCheckState, TimingField, type TimingSelect } from '../../foundation/enums/timing';
import { readDeviceBaseInfo, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { BandwidthEstimate, ThumbTiming, Timing } from '../../foundation/types/timing';
import { isAdvancedTimingClosable } from '../capabilities/interfaceFeatures';
import { composeDeviceKey } from '../core/deviceItems';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { MIN_INTERFACE_BANDWIDTH } from './bandwidthVerdict';
import { checkStandardResolution, getInterfaceResolutionXml } from './resolutions';

/** The types of connectors without a timing to choose, such as those that carry no picture of their own. */
const TIMING_EXCLUDED_CONNECTOR_TYPES: readonly InterfaceType[] = [
  InterfaceType.USB,
  InterfaceType.ETH,
  InterfaceType.USB3,
  InterfaceType.USB2,
  InterfaceType.Fiber_10G,
  InterfaceType.InterSource,
];

export type ThumbField = 'width' | 'height' | 'frame' | 'hBlank';

/** The timing to be checked, a short or a full one, and the field of it that has changed. */
export type TimingWish =
  { tag: ThumbField; thumbTiming: ThumbTiming; select: TimingSelect } | { tag: TimingField; timing: Timing };

export interface TimingCheckResult {
  record: DeviceInterface;
  overBandWidthStatus: OverBandwidthStatus;
  /** Whether the connector knows the timing. */
  isStandard: boolean;
  /** Whether the connector's list of resolutions has decided, and not its bandwidth. */
  isInnerCheck: boolean;
  /** The value of the changed field. It and its range are missing when the device gives no range. */
  value?: number;
  tagInfo?: Pick<BandwidthEstimate, 'tagValueMin' | 'tagValueMax'>;
  /** The possible frame rates, in hertz times the scale. A maximum of 0 means that there is none. */
  frame: BandwidthEstimate['frame'];
}

const NO_FRAMES: BandwidthEstimate['frame'] = { scale: 100, max: 0, value: [] };

/** Lists the connectors that must change with this one: all of its physical group with a picture of their own. */
export function getSameGroupInterfaces(record: DeviceInterface): DeviceInterface[] {
  const { physicalGroupId } = record.auxiliaryInfo.group;
  const isMember = ({ interfaceId, auxiliaryInfo: { group } }: InterfaceRecord) =>
    physicalGroupId ? group.physicalGroupId === physicalGroupId : interfaceId === record.interfaceId;
  return (
    readDeviceInterfaceList(record.sn)
      .filter(isMember)
      .filter(({ auxiliaryInfo: { connectorInfo } }) => connectorInfo.workMode !== ConnectorBackupRole.copy)
      // A network port carries pictures only where it has a stream.
      .filter(({ type, streamInfo }) => streamInfo !== undefined || !TIMING_EXCLUDED_CONNECTOR_TYPES.includes(type))
      .map((member) => ({ ...member, sn: record.sn }))
  );
}

/**
 * Lists the ids of the connectors that form a logical group with the chosen ones, which are among them. A connector that
 * stands alone gives none.
 */
export function expandInterfaceGroupMembers(
  selected: readonly DeviceInterface[],
  all: readonly DeviceInterface[],
): number[] {
  return selected.flatMap(({ sn, auxiliaryInfo: { group, connectorInfo } }) =>
    all
      .filter((one) => group.id > 0 && one.sn === sn && one.auxiliaryInfo.group.id === group.id)
      .filter(({ auxiliaryInfo: { connectorInfo: own } }) => own.interfaceType === connectorInfo.interfaceType)
      .filter(({ auxiliaryInfo: { connectorInfo: own } }) => own.workMode === ConnectorBackupRole.main)
      .map(({ interfaceId }) => interfaceId),
  );
}

const nameOf = ({ sn, interfaceId }: { sn: string; interfaceId: number }) => composeDeviceKey({ sn, key: interfaceId });

/** Whether the connector is judged by its list of resolutions, which leaves out some of its device's resolutions. */
const isInnerBandwidthCheck = (record: DeviceInterface): boolean =>
  getInterfaceResolutionXml(readDeviceXml(record.sn), readDeviceBaseInfo(record.sn)?.mode?.workMode, record)?.child(
    'Disables',
  ) !== undefined;

export const isAdvancedTimingClosed = ({ sn, type, auxiliaryInfo }: DeviceInterface) =>
  isAdvancedTimingClosable({
    consume: readDeviceXml(sn),
    subcardModelId: auxiliaryInfo.connectorInfo.subCardModelId,
    type,
  });

/**
 * Checks a timing for connectors and for all that change with them. Gives nothing when the devices do not answer: the
 * change may then go on, and a device that cannot carry it refuses it.
 */
export async function checkInterfaceGroupTiming(
  interfaces: readonly DeviceInterface[],
  wish: TimingWish,
): Promise<TimingCheckResult[]> {
  const members = [...new Map(interfaces.flatMap(getSameGroupInterfaces).map((one) => [nameOf(one), one])).values()];
  const closed = 'timing' in wish ? members.filter(isAdvancedTimingClosed) : [];
  const asked = members.filter((member) => !closed.includes(member));
  const estimates = asked.length > 0 ? await estimate(asked, wish, interfaces) : [];
  if (!estimates) return [];
  return [
    ...estimates.flatMap((one) => {
      const record = asked.find((member) => nameOf(member) === nameOf(one));
      return record ? judge(record, one, wish) : [];
    }),
    ...closed.map((record) => ({
      record,
      overBandWidthStatus: OverBandwidthStatus.isOverMax,
      isStandard: false,
      isInnerCheck: true,
      frame: NO_FRAMES,
    })),
  ];
}

type Estimate = BandwidthEstimate & { sn: string };

async function estimate(
  records: readonly DeviceInterface[],
  wish: TimingWish,
  chosen: readonly DeviceInterface[],
): Promise<Estimate[] | undefined> {
  const toCheck = (record: DeviceInterface) => {
    const { sn, interfaceId, type } = record;
    // A connector that was not chosen gets the colours of the chosen one of its type.
    const isChosen = chosen.some((one) => nameOf(one) === nameOf(record));
    const model = isChosen ? record : (chosen.find((one) => one.sn === sn && one.type === type) ?? record);
    // The actual colours would be those of the signal, and an input without one has no depth.
    return {
      sn,
      interfaceId,
      colorSpace: model.colorSpace.preset,
      colorDepth: model.colorDepth.preset || ColorDepth.bit8,
    };
  };
  const reply: ServiceReply<{ sn: string; estimateThumbTimingResponse: BandwidthEstimate[] }[]> =
    'timing' in wish
      ? await postVexhubInterfaceTimingCheck(
          records.map((record) => ({ ...toCheck(record), tagName: wish.tag, timing: wish.timing })),
        )
      : await postVexhubInterfaceThumbtimingCheck(
          records.map((record) => ({
            ...toCheck(record),
            tagName: wish.tag,
            thumbTiming: { ...wish.thumbTiming, timingSelect: wish.select },
          })),
        );
  if (!isSuccess(reply)) return undefined;
  return (reply.data ?? []).flatMap(({ sn, estimateThumbTimingResponse }) =>
    estimateThumbTimingResponse.map((one) => ({ ...one, sn })),
  );
}

function judge(record: DeviceInterface, found: Estimate, wish: TimingWish): TimingCheckResult {
  const thumb = toThumbTiming(wish);
  const isInnerCheck = isInnerBandwidthCheck(record);
  // Some devices leave out a state of 0, which means a standard timing.
  const isStandard = (found.state ?? TimingCheckState.standard) === TimingCheckState.standard;
  // A standard timing has its own rates, so the maximum does not count for it.
  const carried = { ...found.frame, max: thumb.standardType ? 0 : found.frame.max };
  if (isInnerCheck || !isStandard) {
    // The rates of a size tell which of them the connector takes in place of a rate that it does not know.
    const isRateWanted = isStandard || 'thumbTiming' in wish || wish.tag === TimingField.refresh;
    const frame = isInnerCheck
      ? { ...NO_FRAMES, value: isRateWanted ? readStandardRates(record, thumb) : [] }
      : 'thumbTiming' in wish
        ? carried
        : NO_FRAMES;
    return {
      record,
      isStandard,
      isInnerCheck,
      frame,
      overBandWidthStatus: isStandard ? OverBandwidthStatus.notOver : OverBandwidthStatus.isOverMax,
    };
  }

  const { currentBandwidth, maxBandwidth, tagValueMin, tagValueMax, frame } = found;
  const value = readChecked(wish);
  const isTooFast = frame.max > 0 && Math.floor(thumb.frame * frame.scale) > frame.max;
  const isOverMax = currentBandwidth > maxBandwidth || isTooFast || (value !== undefined && value > tagValueMax);
  const isOverMin = currentBandwidth < MIN_INTERFACE_BANDWIDTH || (value !== undefined && value < tagValueMin);
  const { notOver, isOverMax: over, isOverMin: under } = OverBandwidthStatus;
  return {
    record,
    isStandard,
    isInnerCheck,
    overBandWidthStatus: isOverMax ? over : isOverMin ? under : notOver,
    ...(value !== undefined && { value, tagInfo: { tagValueMin, tagValueMax } }),
    frame: carried,
  };
}

function readStandardRates(record: DeviceInterface, thumb: ThumbTiming): number[] {
  const workMode = readDeviceBaseInfo(record.sn)?.mode?.workMode;
  const question = { description: readDeviceXml(record.sn), workMode, interface: record };
  return [...checkStandardResolution(thumb, question).frameList];
}

export function toThumbTiming(wish: { timing: Timing } | { thumbTiming: ThumbTiming }): ThumbTiming {
  if ('thumbTiming' in wish) return wish.thumbTiming;
  const { horizontal, vertical, refresh, interlaced, standardType } = wish.timing;
  return { width: horizontal.addTime, height: vertical.addTime, frame: refresh, interlaced, standardType };
}

/** Gives the value of the changed field if devices answer with a range for it. A scan or a polarity has no range. */
function readChecked(wish: TimingWish): number | undefined {
  if ('thumbTiming' in wish) return wish.thumbTiming[wish.tag];
  if (wish.tag === TimingField.refresh) return wish.timing.refresh;
  const [axis, length] = (TimingField[wish.tag] ?? '').split('_');
  if ((axis !== 'horizontal' && axis !== 'vertical') || !length || length === 'syncPolarity') return undefined;
  return wish.timing[axis][length as 'addTime'];
}
