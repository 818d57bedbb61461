import { expect, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { EdidOwner } from '../../foundation/enums/interface';
import { openReply } from '../changes/openReply';
import { isSuccess, type ServiceReply } from '../client/serviceReply';
import { getInterfaceEdidFile, getInterfaceListDetail, putInterfaceEdidFile } from './interfaceFiles';
import {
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

test('an EDID travels down and up as a file, and a refusal is no file', async () => {
  await connect();
  const sn = 'SIM30006A';
  const download = (interfaceId: number) =>
    getInterfaceEdidFile({ interfaceId, respondsType: EdidOwner.input }, { sn });
  const file = new File([dataOf(await download(5))], 'server.bin');
  expect(await putInterfaceEdidFile({ interfaceIds: [{ interfaceId: 3 }], file }, { sn })).toMatchObject({ code: 0 });
  expect(dataOf(await getInterfaceListDetail({ interfaceId: 3 }, { sn }))).toMatchObject([
    { presetThumbTiming: { width: 3840 } },
  ]);
  expect(await download(99)).toMatchObject({ code: 8210 });
});

const SILENT = { sn: 'SIM30006B', timeoutMs: 50 };
const preset = { preset: 0 };

test.for([
  ['lock', () => getNodeLock(SILENT)],
  ['colour space', () => putInterfaceColorSpace([{ interfaceId: 1, colorSpace: preset }], SILENT)],
  ['colour depth', () => putInterfaceColorDepth([{ interfaceId: 1, colorDepth: preset }], SILENT)],
  ['colour gamut', () => putInterfaceColorGamut([{ interfaceId: 1, colorGamut: preset }], SILENT)],
  ['HDR reset', () => putInterfaceResetHdr([{ interfaceId: 1 }], SILENT)],
  [
    "screen's colour depth",
    () => putScreenColorDepth([{ screenId: 1, colorDepth: preset }], { ...SILENT, screenGuid: 'SIM30006B-1' }),
  ],
] as const)('the operator is told when a device does not answer a request for its %s', async ([, request]) => {
  const { service, toasts } = await connect();
  service.faults.add({ kind: 'drop', sn: SILENT.sn });
  expect(openReply(await request()).code).toBe(500);
  expect(toasts).toEqual([expect.stringContaining('timed out')]);
});
