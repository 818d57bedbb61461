import { useMemo, useState } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { type UniformDeviceType, useMultiDeviceSync } from '../../device/core/uniformControl';
import { type ModelUniformStatus, useDeviceUniformStatusStore } from '../../device/core/uniformStatusStore';
import type { ModelId } from '../../foundation/enums/device';
import { DeviceLinkType, LinkNodeRole, PtpStatus } from '../../foundation/enums/synchronisation';
import type { DeviceRecord } from '../../foundation/types/device';
import type { DeviceLinkStatus, UniformControl } from '../../foundation/types/deviceSettings';
import { toIpNumber } from '../../foundation/utils/toIpNumber';
import { useUniformDeviceTypes } from './useUniformDeviceTypes';

type Device = Pick<DeviceRecord, 'sn' | 'ip' | 'deviceName' | 'modelId'>;
type Candidate = Device & Pick<DeviceLinkStatus, 'ptpStatus' | 'previousDeviceIps'>;

/** A device in the table of relationships. Each row feeds the next one, or one above it. */
export interface UniformLinkRow extends Candidate {
  linkType: DeviceLinkType;
  /** The address of the device that this one feeds. */
  nextLinkIp?: string;
  /** The role of the device in the chain of the primary device. Others have none. */
  nodeInfo?: LinkNodeRole;
}

const { noLink, nextLink, circleLink } = DeviceLinkType;

/** Lists the chain of the primary device, then the other chains, then the devices that are not cascaded. */
export function buildUniformLinkTable(candidates: readonly Candidate[], primarySn: string): UniformLinkRow[] {
  const chains = listChains(candidates);
  const holdsPrimary = (chain: UniformLinkRow[]) => chain.some(({ sn }) => sn === primarySn);
  const isLone = (chain: UniformLinkRow[]) => chain.length === 1 && chain[0]?.linkType === noLink;
  const others = chains.filter((chain) => !holdsPrimary(chain));
  const firstIp = ([first]: UniformLinkRow[]) => toIpNumber(first?.ip);
  return [
    ...chains.filter(holdsPrimary).map((chain) => arrangeAround(chain, primarySn)),
    ...others.filter((chain) => !isLone(chain)).sort((a, b) => firstIp(a) - firstIp(b)),
    ...others.filter(isLone),
  ].flat();
}

/** Follows each device up to the first one that feeds it. Devices that were passed on the way start no chain. */
function listChains(candidates: readonly Candidate[]): UniformLinkRow[][] {
  const chains: UniformLinkRow[][] = [];
  const passed = new Set<string>();
  for (const device of candidates) {
    if (passed.has(device.ip)) continue;
    let chain: UniformLinkRow[] = [{ ...device, linkType: noLink }];
    let earlier: UniformLinkRow[] | undefined;
    // The number of steps is limited, since inconsistent answers of the devices could lead round and round.
    for (let step = 0; step <= candidates.length && !earlier; step++) {
      const [head] = chain;
      const previous = head && candidates.find(({ ip }) => ip === head.previousDeviceIps[0]);
      if (!previous) break;
      passed.add(previous.ip);
      const last = chain.at(-1);
      if (last?.sn === previous.sn) {
        chain = turnRing([...chain.slice(0, -1), { ...last, linkType: circleLink, nextLinkIp: head.ip }]);
        break;
      }
      earlier = chains.find((one) => one.at(-1)?.sn === previous.sn);
      if (!earlier) chain = [{ ...previous, linkType: nextLink, nextLinkIp: head.ip }, ...chain];
    }
    const end = earlier?.pop();
    if (earlier && end) earlier.push({ ...end, linkType: nextLink, nextLinkIp: chain[0]?.ip }, ...chain);
    else chains.push(chain);
  }
  return chains;
}

/** Begins a ring at its lowest address. */
function turnRing(ring: UniformLinkRow[]): UniformLinkRow[] {
  const numbers = ring.map(({ ip }) => toIpNumber(ip));
  const first = numbers.indexOf(Math.min(...numbers));
  const turned = [...ring.slice(first), ...ring.slice(0, first)];
  return turned.map((row, at) => ({ ...row, linkType: at === turned.length - 1 ? circleLink : nextLink }));
}

/** Puts the primary device first. In a ring it also drives those that stand before it. */
function arrangeAround(chain: UniformLinkRow[], primarySn: string): UniformLinkRow[] {
  const place = chain.findIndex(({ sn }) => sn === primarySn);
  const { majorNode, slaveNode, noNode } = LinkNodeRole;
  const driven = chain.slice(place).map((row, at) => ({
    ...row,
    linkType: row.linkType === circleLink && place > 0 ? nextLink : row.linkType,
    nodeInfo: at === 0 ? majorNode : slaveNode,
  }));
  const isRing = driven.at(-1)?.linkType !== noLink;
  const before = chain.slice(0, place).map((row, at) => ({
    ...row,
    linkType: at === place - 1 ? circleLink : row.linkType,
    nodeInfo: isRing ? slaveNode : noNode,
  }));
  return [...driven, ...before];
}

/** Whether a device can lead. Only models whose primary device can be chosen have a table. */
const canLead = (types: readonly UniformDeviceType[], modelId: ModelId) =>
  types.some((type) => type.modelId === modelId && type.isSupportUniform && type.isSupportSelectMaster);

/** Lists the devices of the page, each with its place in the cascade. */
export const getUniformDeviceList = (
  devices: readonly Device[],
  statuses: readonly ModelUniformStatus[],
  types: readonly UniformDeviceType[],
): Candidate[] =>
  devices
    .filter(({ modelId }) => canLead(types, modelId))
    .map(({ sn, ip, deviceName, modelId }) => {
      const { ptpStatus = PtpStatus.closed, previousDeviceIps = [] } = statuses.find((one) => one.sn === sn) ?? {};
      return { sn, ip, deviceName, modelId, ptpStatus, previousDeviceIps };
    });

function buildTable(
  devices: readonly Device[],
  statuses: readonly ModelUniformStatus[],
  types: readonly UniformDeviceType[],
  advanceCtrl: readonly UniformControl[],
): UniformLinkRow[] | undefined {
  const isShown = advanceCtrl.some(
    ({ modelId, enable }) => enable && canLead(types, modelId) && devices.some((device) => device.modelId === modelId),
  );
  const candidates = getUniformDeviceList(devices, statuses, types);
  const [first] = candidates;
  if (!isShown || !first) return undefined;
  const primarySn = advanceCtrl.find(({ modelId }) => modelId === first.modelId)?.masterDevice ?? '';
  return buildUniformLinkTable(candidates, primarySn);
}

export function useUniformLinkTable(): { tableData: readonly UniformLinkRow[]; linkShow: boolean } {
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const statuses = useDeviceUniformStatusStore(({ deviceUniformStatusData }) => deviceUniformStatusData);
  const types = useUniformDeviceTypes();
  const advanceCtrl = useMultiDeviceSync(({ curWorkInfo }) => curWorkInfo.advanceCtrl);
  const table = useMemo(
    () => buildTable(devices, statuses, types, advanceCtrl),
    [devices, statuses, types, advanceCtrl],
  );
  const [last, setLast] = useState<readonly UniformLinkRow[]>([]);
  if (table && table !== last) setLast(table);
  return { tableData: table ?? last, linkShow: table !== undefined };
}
