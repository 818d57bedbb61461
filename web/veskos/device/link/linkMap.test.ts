/*
 * Checks how device records become the ports and cables of a diagram, without rendering anything.
 * Small factories make the records, the functions under test turn them into nodes and cables, and
 * helpers cut the results down to short texts, counts or cable ids that are easy to compare. One
 * test fills the shared device list store and resets it when it ends, so that the later tests
 * start from the initial state.
 */
import { expect, onTestFinished, test } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { SfpModuleKind } from '../../foundation/enums/cards';
import { LinkMode, ModelId } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';
import { buildLinkDeviceNode, buildLinkMapConnections, getLinkPortCount } from './linkMap';

const linkInfo = (linkCardBoardId: number) => ({
  linkId: 'L',
  mode: LinkMode.dualMode,
  groupInfo: { linkName: '', groupDevices: [], linkCardBoardId },
});
const device = (sn: string, modelId: ModelId, other: Partial<DeviceRecord> = {}) => ({
  sn,
  modelId,
  online: 1,
  ...other,
});
/**
 * Shortens a node to one text for each port, the name and the first four letters of the status, so
 * ERROR reads as ERRO.
 */
const draw = (
  one: Parameters<typeof buildLinkDeviceNode>[0],
  statuses: Parameters<typeof buildLinkDeviceNode>[2] = [],
) => buildLinkDeviceNode(one, 0, statuses).interfaces.map(({ name, status }) => `${name} ${status.slice(0, 4)}`);

test('each port shows what its device says of it', () => {
  const fyrn = device('A', ModelId.Fyrn3, { linkIOStatus: [1, 0, 7] });
  expect(draw(fyrn)).toEqual(['1 CONN', '2 DISC', '3 ERRO']);
  expect(draw({ ...fyrn, online: 0 })).toEqual(['1 DISC', '2 DISC', '3 DISC']);
  const selm = device('B', ModelId.Selm1, { linkInfo: linkInfo(0) });
  const unknown = ['1 DISC', '2 DISC', '3 DISC'];
  expect(draw(selm)).toEqual(['IN DISC', 'OUT DISC', ...unknown]);
  expect(draw(selm, [{ sn: 'B', ptpStatus: 2, linkOutStatus: 1 }])).toEqual(['IN CONN', 'OUT CONN', ...unknown]);

  // No statuses are passed below, so IN and OUT can be connected only because B now counts as
  // virtual.
  useDeviceListStore.setState({ virtualDeviceList: [{ sn: 'B' } as DeviceRecord] });
  onTestFinished(() => useDeviceListStore.setState(useDeviceListStore.getInitialState()));
  expect(draw(selm).slice(0, 2)).toEqual(['IN CONN', 'OUT CONN']);
});

test('how many ports there are follows from the card', () => {
  const { pluggableQSFP, solderedCXP, fallback } = SfpModuleKind;
  const count = (modelId: ModelId, kind: number) => getLinkPortCount({ modelId }, kind);
  expect([count(ModelId.Fyrn3, pluggableQSFP), count(ModelId.Selm1, pluggableQSFP)]).toEqual([2, 6]);
  expect([solderedCXP, fallback, 9].map((kind) => count(ModelId.Selm1, kind))).toEqual([3, 2, 3]);
});

test('cables run from output to input, and from port to port', () => {
  // The nodes get no statuses and cables are still expected, since the port states have no say in
  // which cables are drawn.
  const connect = (...devices: Parameters<typeof buildLinkDeviceNode>[0][]) =>
    buildLinkMapConnections(devices.map((one, at) => buildLinkDeviceNode(one, at, []))).map(({ id }) => id);
  const [a, b] = ['A', 'B'].map((sn) => device(sn, ModelId.Selm1, { linkInfo: linkInfo(-1) }));
  expect(connect(a ?? {}, b ?? {})).toEqual([
    'conn_A_out_to_B_in',
    'conn_B_out_to_A_in',
    'conn_A_A_bi_1_to_B_B_bi_1',
    'conn_A_A_bi_2_to_B_B_bi_2',
  ]);
  const fyrn = (sn: string, linkIOStatus: number[]) => device(sn, ModelId.Fyrn3, { linkIOStatus });
  // Five ports face three, so the last two of A get no cable.
  expect(connect(fyrn('A', [1, 1, 1, 1, 1]), fyrn('B', [1, 1, 1]))).toHaveLength(3);
  expect(connect(fyrn('A', [1]), { ...fyrn('B', [1]), online: 0 })).toEqual([]);
  expect(connect(fyrn('A', [1]))).toEqual([]);
});
