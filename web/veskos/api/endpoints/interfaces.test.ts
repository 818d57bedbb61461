import { expect, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { EdidOwner } from '../../foundation/enums/interface';
import { CutoutType } from '../../foundation/enums/layer';
import { TimingField } from '../../foundation/enums/timing';
import { openReply } from '../changes/openReply';
import { isSuccess, type ServiceReply } from '../client/serviceReply';
import {
  getInterfaceEdidFile,
  getInterfaceListDetail,
  postInterfaceOutputDisplay,
  putInterfaceEdidFile,
} from './interfaceFiles';
import { deleteInterfaceLiveBkg, putInterfaceCutout, putInterfaceCutoutColor } from './interfaceSources';
import {
  postInterfaceTimingCheck,
  postVexhubInterfaceTimingCheck,
  putInterfaceColorDepth,
  putInterfaceColorGamut,
  putInterfaceColorSpace,
  putInterfaceResetHdr,
} from './interfaceTiming';
import { getNodeLock } from './nodeSettings';
import { putScreenColorDepth } from './screenOutput';

async function connect() {
  const page = await connectPage();
  const arrived = vi.spyOn(page.service, 'answer');
  return { ...page, lastHeaders: () => arrived.mock.lastCall?.[0].headers };
}

function dataOf<Data>(reply: ServiceReply<Data>): Data {
  if (!isSuccess(reply)) throw new Error(reply.message);
  return reply.data;
}

test('the interface list is read by device, or by id from the current device', async () => {
  const { target, lastHeaders } = await connect();
  expect(dataOf(await getInterfaceListDetail(target('SIM25116A')))[0]).toMatchObject({ sn: 'SIM25116A' });
  expect(dataOf(await getInterfaceListDetail(5))).toMatchObject([{ sn: 'SIM30006A', interfaceId: 5 }]);
  expect(lastHeaders()).not.toHaveProperty('isloading');
});

test('an EDID travels down and up as a file, and a refusal is no file', async () => {
  await connect();
  const download = (interfaceId: number) => getInterfaceEdidFile({ interfaceId, respondsType: EdidOwner.input });
  const file = new File([dataOf(await download(5))], 'server.bin');
  expect(await putInterfaceEdidFile({ interfaceIds: [{ interfaceId: 3 }], file })).toMatchObject({ code: 0 });
  expect(dataOf(await getInterfaceListDetail(3))).toMatchObject([{ presetThumbTiming: { width: 3840 } }]);
  expect(await download(99)).toMatchObject({ code: 8210 });
});

test('sequence numbers and guids have their defaults', async () => {
  const { target, lastHeaders } = await connect();
  const { ip, port } = target('SIM30006B');
  const timing = dataOf(await getInterfaceListDetail(1))[0]?.presetTiming;
  const checks = timing ? [{ interfaceId: 1, tagName: TimingField.colorDepth, timing }] : [];
  const pick = { type: CutoutType.color, interfaceId: 1, cursor: {} };

  for (const [request, headers] of [
    [() => putInterfaceCutout([{ interfaceId: 1, cutout: {} }]), { seq: expect.stringMatching(/^[1-9]/) }],
    [() => putInterfaceCutoutColor(pick, 0), { seq: '1' }],
    [() => putInterfaceCutoutColor(pick, 8), { seq: '8' }],
    [() => postInterfaceOutputDisplay([], { ...target('SIM30006B'), seq: 4 }), { ip, seq: '4', timeout: '10000' }],
    [() => postInterfaceTimingCheck(checks), { guid: '', timeout: '15000' }],
    [() => postVexhubInterfaceTimingCheck(checks, 'SIM30006A-1', { ip, port }), { ip, guid: 'SIM30006A-1' }],
  ] as const) {
    expect(await request()).toMatchObject({ code: 0 });
    expect(lastHeaders()).toMatchObject(headers);
  }
});

test('a deletion for a device without an address does not hit the current one', async () => {
  const { service, lastHeaders } = await connect();
  const id = service.state.devices.SIM30006A?.liveBkgSourceList[0]?.id ?? 0;
  expect(await deleteInterfaceLiveBkg([{ id }], { ip: '', port: 8088 })).toMatchObject({ code: 500 });
  expect(lastHeaders()).toBeUndefined();
});

const SILENT = { sn: 'SIM30006B', timeoutMs: 50 };
const preset = { preset: 0 };

test.for([
  ['lock', () => getNodeLock(SILENT)],
  ['colour space', () => putInterfaceColorSpace([{ interfaceId: 1, colorSpace: preset }], SILENT)],
  ['colour depth', () => putInterfaceColorDepth([{ interfaceId: 1, colorDepth: preset }], SILENT)],
  ['colour gamut', () => putInterfaceColorGamut([{ interfaceId: 1, colorGamut: preset }], SILENT)],
  ['HDR reset', () => putInterfaceResetHdr([{ interfaceId: 1 }], undefined, SILENT)],
  ["screen's colour depth", () => putScreenColorDepth([{ screenId: 1, colorDepth: preset }], 'SIM30006B-1', SILENT)],
] as const)('the operator is told when a device does not answer a request for its %s', async ([, request]) => {
  const { service, toasts } = await connect();
  service.faults.add({ kind: 'drop', sn: SILENT.sn });
  expect(openReply(await request()).code).toBe(500);
  expect(toasts).toEqual([expect.stringContaining('timed out')]);
});
