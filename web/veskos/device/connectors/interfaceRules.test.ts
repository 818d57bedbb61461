import { expect, test } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { ConnectorBackupRole, ConnectorCapacity } from '../../foundation/enums/deviceData';
import { DeviceTreeClickEvent, InterfaceType, LinkState, SignalState } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { buildAbnormalSectionTree } from '../cards/abnormalSections';
import { parseDeviceConfigFiles } from '../utils/xml/parseListing';
import { DeviceXmlConsumeReader } from '../utils/xml/readers';
import { joinConnectorTypeNames, toConnectorCheckItems } from './connectorCheckItems';
import {
  getGroupMainConnector,
  getGroupMainInterface,
  getOptGroupInterfaces,
  getPhysicalGroupConnectors,
  getPhysicalGroupDetail,
  isInCapacityGroup,
} from './interfaceGroups';
import { findSpecialSettings } from './interfaceSettingAction';
import {
  getBackupPeerCapacity,
  getMaxCapacity,
  getSourceCapacity,
  isBackupPeerInterface,
  matchesBackupPair,
  type PairReference,
} from './sourceCapacity';
import {
  getBackupSourceSignalState,
  getSourceSignalState,
  signalStateFromConnection,
  signalStateFromLink,
  summarizeInterfaceSignal,
} from './sourceSignal';

const ROOM = 'SIM30006M';
const { input, crop } = LayerSourceType;

/** Opens the machine room, which has a group of two inputs, 53 and 54, beside inputs that stand alone. */
function openRoom() {
  const { send, device } = startModel();
  const record = send('GET node/list-detail', { sn: ROOM }).data;
  if (!('subcards' in record)) return expect.unreachable();
  const listing = send('GET node/config-file', { sn: ROOM, query: { nodeId: 1, para: 1 } }).data;
  const interfaces = structuredClone(device(ROOM).interfaceList);
  return {
    interfaces,
    device: record,
    description: new DeviceXmlConsumeReader(parseDeviceConfigFiles(listing)),
    groups: send('GET interface/group', { sn: ROOM }).data.list,
    find: (id: number) => interfaces.find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable(),
  };
}

const idsOf = (list: readonly { interfaceId: number }[]) => list.map(({ interfaceId }) => interfaceId);

test('a group of connectors is found from each member, and led by its main one', () => {
  const { interfaces, device, description, groups, find } = openRoom();
  expect(getGroupMainConnector(find(54), description, groups, device).interfaceId).toBe(53);
  expect(getGroupMainConnector(find(1), description, groups, device)).toBe(find(1));
  const other = { ...find(53), sn: 'other' };
  expect(getGroupMainInterface({ sn: ROOM, interfaceId: 54 }, groups, [other, ...interfaces])).toBe(find(53));
  expect(getGroupMainInterface({ sn: ROOM, interfaceId: 54 }, groups, [other, find(54)])).toBe(other);
  expect(idsOf(getPhysicalGroupConnectors([find(54), find(53)], device))).toEqual([53, 54]);
  expect(getPhysicalGroupDetail(find(54), groups, [find(54)])?.connectors).toMatchObject([
    { slot: 5, connector: 3, interfaceId: 54, Type: InterfaceType.HDMI_2_0 },
  ]);
  expect([54, 1].map((id) => isInCapacityGroup(find(id), interfaces, description, device))).toEqual([true, false]);
  expect(idsOf(getOptGroupInterfaces(find(161), device, groups).allOptInterfaceInfo)).toEqual([161, 162]);
  expect(getOptGroupInterfaces(find(161), device, undefined).mainInterfaceId).toBe('');
});

test('a pair of sources is known from either end, and a crop counts as its input', () => {
  const { interfaces, find } = openRoom();
  find(3).crops = [{ cropId: 900, cropIdObj: { sourceId: 3 }, name: '', crop: {} }] as never;
  const pair: Omit<PairReference, 'type'> = {
    primarySourceId: 2,
    primarySourceType: input,
    backupSourceId: 900,
    backupSourceType: crop,
  };
  const row = { ...pair, id: 5, children: [{ ...pair, primarySourceId: 77 }] };
  const ask = (type: 'main' | 'backup', id?: number) => getBackupPeerCapacity([row], interfaces, { ...pair, type, id });
  expect([ask('main', 5), ask('backup'), ask('main', 6)]).toEqual([
    ConnectorCapacity._4k,
    ConnectorCapacity.SL,
    undefined,
  ]);
  find(2).auxiliaryInfo.connectorInfo.capacity = ConnectorCapacity.invalid;
  expect(ask('backup', 5)).toBeUndefined();
  find(2).auxiliaryInfo.connectorInfo.capacity = ConnectorCapacity.SL;
  const isPeer = (id: number, ofRow?: number) =>
    isBackupPeerInterface(find(id), [row], interfaces, { ...pair, type: 'main', id: ofRow });
  expect([isPeer(3, 5), isPeer(2, 5), isPeer(3)]).toEqual([true, false, false]);
  expect([77, 78].map((primarySourceId) => matchesBackupPair(row, { ...pair, primarySourceId }))).toEqual([
    true,
    false,
  ]);
  expect([getSourceCapacity(2, input, interfaces), getSourceCapacity(1234, input, interfaces)]).toEqual([0, -1]);
  expect([getMaxCapacity(find(2)), getMaxCapacity(undefined)]).toEqual([ConnectorCapacity.SL, undefined]);

  find(3).state = SignalState.superLoad;
  expect(getSourceSignalState(900, crop, interfaces)).toBe(SignalState.superLoad);
  expect(getBackupSourceSignalState('backup', row, interfaces)).toBe(SignalState.superLoad);
  expect(getBackupSourceSignalState('main', { ...row, primarySourceId: 1234 }, interfaces)).toBe(SignalState.noSignal);
});

test('the signal of several connectors, and of one that only tells its link', () => {
  const { find } = openRoom();
  expect(summarizeInterfaceSignal([find(23), find(21)])).toEqual({
    state: SignalState.haveSignal,
    actualTiming: find(21).actualTiming,
  });
  expect(summarizeInterfaceSignal([find(23)]).state).toBe(SignalState.noSignal);
  expect(summarizeInterfaceSignal([find(171)]).state).toBe(SignalState.superLoad);

  const asked = (workMode: ConnectorBackupRole, state: object) =>
    ({ auxiliaryInfo: { connectorInfo: { workMode } }, ...state }) as InterfaceRecord;
  const { copy, main } = ConnectorBackupRole;
  const { superLoadNoLink, normalLink, nonstandardLink } = LinkState;
  expect([
    signalStateFromLink(asked(copy, { linkState: superLoadNoLink })),
    signalStateFromLink(asked(main, { linkState: nonstandardLink })),
    signalStateFromConnection(asked(copy, { connectionState: normalLink })),
    signalStateFromConnection(asked(copy, { connectionState: superLoadNoLink })),
  ]).toEqual([SignalState.superLoadCopy, SignalState.disabled, SignalState.haveSignalCopy, SignalState.noSignal]);
});

test('connectors with settings of their own kind, and how a card lists its connectors', () => {
  const { device, find } = openRoom();
  const sdi = {
    auxiliaryInfo: { connectorInfo: { interfaceType: 8, type: InterfaceType.SDI_12G } },
  } as InterfaceRecord;
  expect([find(1), find(201), sdi].map(findSpecialSettings)).toEqual([
    undefined,
    DeviceTreeClickEvent.clickMvrSetting,
    DeviceTreeClickEvent.clickSDIMatrixSetting,
  ]);
  expect(joinConnectorTypeNames([find(1), find(3), find(51), {}])).toBe('HDMI 2.0，DP 1.2');

  const connectors = device.subcards.find(({ slotId }) => slotId === 2)?.connectors ?? [];
  const group = {
    slotId: 2,
    modelId: 30983,
    connectors: [{ type: InterfaceType.HDMI_2_0, index: 7, removeInterlace: { enable: 1 as const } }],
  };
  const hidden = (mayAdd: boolean) =>
    toConnectorCheckItems(connectors.toReversed(), mayAdd, group).map(({ hideInterlace }) => hideInterlace);
  expect([hidden(true), hidden(false)]).toEqual([
    [false, false, true, true],
    [false, true, true, true],
  ]);
});

test('the faults of a self-check stand below their kinds, and those of a part without a name at the top', () => {
  const section = [
    { type: 42, state: 1 },
    { type: 45, state: 0 },
    { type: 42, state: 1 },
  ];
  expect(
    buildAbnormalSectionTree([
      { slotId: 3, modelId: 9, name: 'Card', section },
      { slotId: 4, modelId: 9, section },
    ]),
  ).toMatchObject([
    { id: '3-9-0', name: 'Card', children: [{ type: 42, state: 1, children: [{ id: 'ITEM_1' }, { id: 'ITEM_2' }] }] },
    { type: 42, children: [{ id: 'ITEM_3' }, { id: 'ITEM_4' }] },
  ]);
});
