// Before the colours of a screen change, its devices are asked whether every output can carry the signal. Each check
// names the connectors that cannot, and is true when it has named one: the change must then be withheld. Without an
// answer a check is false, and the change may go on.

import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import {
  postVexhubInterfaceThumbtimingCheck,
  postVexhubInterfaceTimingCheck,
} from '../../api/endpoints/interfaceTiming';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { findShare, isOnAny } from '../../device/screenRules/commonState';
import { listBandwidthFlaws, warnOfBandwidth } from '../../device/timing/bandwidthVerdict';
import { type ColourTag, fetchRectifiedColorDepth, resolveColours } from '../../device/timing/colourDepth';
import { findInterface, getConnectorTypeName, nameConnector } from '../../device/timing/connectorLabel';
import { ColorDepth } from '../../foundation/enums/colour';
import type { InterfaceType } from '../../foundation/enums/interface';
import { TimingField, TimingSelect } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { BandwidthEstimate } from '../../foundation/types/timing';
import { getFrameSize } from '../blending/rotateOutputs';

export interface BandwidthCheckRequest {
  /** The new value of the changed field. */
  val: number;
  tagName: 'colorSpace' | 'colorDepth';
  /** The depth to check, whatever the other rules give. */
  depthValue?: number;
  /** The type of the connectors that the change is for, as on a card that sets its colours by connector. */
  connectorType?: InterfaceType;
}

/** What the checks read of a screen. */
export type CheckedScreen = Pick<ScreenRecord, 'guid' | 'sn' | 'mosaic' | 'deviceList'>;

type Output = OnDevice<MosaicOutput>;

/** Lists the outputs, each with the settings that its own device has for the screen. */
const listOutputs = (screen: CheckedScreen) =>
  screen.mosaic.outputs.flatMap((output) => {
    const share = findShare(screen, output.sn);
    return share ? { output, share } : [];
  });
type Estimates = ServiceReply<{ sn: string; estimateThumbTimingResponse: BandwidthEstimate[] }[]>;

/** Checks the colours with the screen's short timing. Only too much bandwidth counts. */
export async function checkScreenColorMaxBandwidth(
  screen: CheckedScreen,
  request: BandwidthCheckRequest,
): Promise<boolean> {
  const { tagName } = request;
  const reply = await postVexhubInterfaceThumbtimingCheck(
    listOutputs(screen).map(({ output, share }) => {
      const sibling = findSibling(output, request);
      const thumbTiming = sibling ? toThumbWish(sibling) : withSelect(share.thumbTiming, share);
      return { ...nameOutput(output), tagName, ...colour(share, request), thumbTiming };
    }),
  );
  return warnOfEstimates(screen, request, reply, (estimate) =>
    listBandwidthFlaws({ ...estimate, state: undefined }).filter((id) => id === 'bandwidth-exceeded-msg-edid-max-over'),
  );
}

/** Checks the colours with the screen's full timing, as it was set by advanced values. */
export async function checkScreenTimingBandwidth(
  screen: CheckedScreen,
  request: BandwidthCheckRequest,
): Promise<boolean> {
  const body = listOutputs(screen).flatMap(({ output, share }) => {
    if (request.connectorType !== undefined && !findInterface(output.sn, output.interfaceId)) return [];
    const sibling = findSibling(output, request);
    const checked = sibling ?? output;
    const { interlaced, refresh, horizontal, vertical, standardType } = share.timing;
    return {
      ...nameOutput(checked),
      tagName: TimingField[request.tagName],
      ...colour(sibling ?? share, request),
      timing: { interlaced, refresh, horizontal, vertical, standardType },
    };
  });
  const reply = await postVexhubInterfaceTimingCheck(body, { sn: screen.sn, screenGuid: screen.guid });
  return warnOfEstimates(screen, request, reply, listBandwidthFlaws);
}

/** Checks the colours with the screen's short timing. */
export async function checkScreenThumbTimingBandwidth(
  screen: CheckedScreen,
  request: BandwidthCheckRequest,
): Promise<boolean> {
  const { tagName, connectorType } = request;
  const body = listOutputs(screen).flatMap(({ output, share }) => {
    const own = findInterface(output.sn, output.interfaceId);
    if (connectorType !== undefined && (!own || isInputConnector(own))) return [];
    const sibling = findSibling(output, request);
    if (sibling) {
      return { ...nameOutput(sibling), tagName, ...colour(sibling, request), thumbTiming: toThumbWish(sibling) };
    }
    const thumbTiming = { ...withSelect(share.thumbTiming, share), ...getFrameSize(output, output.pos) };
    return { ...nameOutput(output), tagName, ...colour(share, request), thumbTiming };
  });
  const reply = await postVexhubInterfaceThumbtimingCheck(body);
  return warnOfEstimates(screen, request, reply, listBandwidthFlaws);
}

/**
 * Whether a new colour space or depth may be sent. The device first says which depths go with it, and then every
 * output is checked in the way in which its timing was set. A new dynamic range is checked with the 10 bits it needs.
 */
export async function isScreenColourCarried(
  screen: CheckedScreen,
  { tag, value, connectorType }: { tag: ColourTag; value: number; connectorType?: InterfaceType },
): Promise<boolean> {
  if (tag === 'dynamicRange') {
    const request = { tagName: 'colorDepth', val: ColorDepth.bit10, connectorType } as const;
    return !(await checkScreenColorMaxBandwidth(screen, request));
  }
  const [first] = listOutputs(screen);
  if (!first) return true;
  const least = await fetchRectifiedColorDepth(value, tag, first.output);
  const { colorDepth } = resolveColours(first.share, tag, value);
  const depthValue = least !== undefined && least > colorDepth ? least : undefined;
  const isAdvanced = isOnAny(screen, ({ timingSelect }) => timingSelect.select === TimingSelect.presetTiming);
  const check = isAdvanced ? checkScreenTimingBandwidth : checkScreenThumbTimingBandwidth;
  return !(await check(screen, { tagName: tag, val: value, depthValue, connectorType }));
}

const nameOutput = ({ sn, interfaceId }: { sn: string; interfaceId: number }) => ({ sn, interfaceId });

const withSelect = <Timing extends object>(
  timing: Timing,
  { timingSelect }: Pick<InterfaceRecord, 'timingSelect'>,
) => ({
  ...timing,
  timingSelect: timingSelect?.select ?? TimingSelect.presetThumbTiming,
});
const toThumbWish = (record: InterfaceRecord) => withSelect(record.presetThumbTiming, record);

function colour(presets: Parameters<typeof resolveColours>[0], { tagName, val, depthValue }: BandwidthCheckRequest) {
  const colours = resolveColours(presets, tagName, val);
  return { ...colours, colorDepth: depthValue ?? colours.colorDepth };
}

/** Finds the connector of the changed type that shares its bandwidth with an output, and that the change is about. */
function findSibling({ sn, interfaceId }: Output, { connectorType }: BandwidthCheckRequest) {
  const own = findInterface(sn, interfaceId);
  const groupId = own?.auxiliaryInfo.group.physicalGroupId;
  if (!groupId || connectorType === undefined) return undefined;
  const found = readDeviceInterfaceList(sn).find(
    (record) =>
      record.auxiliaryInfo.group.physicalGroupId === groupId &&
      record.auxiliaryInfo.connectorInfo.type === connectorType &&
      !isInputConnector(record),
  );
  return found && { ...found, sn };
}

/**
 * Names the connectors for which the device has only estimated. Their device is named too, as labels repeat on a screen
 * of several devices.
 */
function warnOfEstimates(
  { mosaic }: CheckedScreen,
  { connectorType }: BandwidthCheckRequest,
  reply: Estimates,
  listFlaws: (estimate: BandwidthEstimate) => readonly MessageId[],
): boolean {
  if (!isSuccess(reply)) return false;
  const isShared = new Set(mosaic.outputs.map(({ sn }) => sn)).size > 1;
  const warnings = (reply.data ?? []).flatMap(({ sn, estimateThumbTimingResponse: estimates }) =>
    estimates.map((estimate) => {
      const { interfaceId } = estimate;
      const type = connectorType ?? findInterface(sn, interfaceId)?.auxiliaryInfo.connectorInfo.type;
      return warnOfBandwidth(listFlaws(estimate), nameConnector(sn, interfaceId, isShared), getConnectorTypeName(type));
    }),
  );
  return warnings.includes(true);
}
