/*
 * Saves stream settings to a simulated device and inspects the request bodies that reach it. The
 * first test starts from a record with almost no stream data and follows the defaults into the
 * request, then checks the toast of a refusal. The second saves once, lets another console change
 * the address, and saves again with the record from before both changes, so that the merge of
 * edited and newer fields shows.
 */
import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { INTERFACE } from '../../api/contract/records/interfaceShapes';
import { makeWhole } from '../../api/contract/records/shape';
import { noteMissedReports } from '../../device/reread/missedReports';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { PortRole } from '../../foundation/enums/ports';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { completeSettings, readStreamTiming } from './StreamTab';
import { saveStreamSettings } from './saveStreamSettings';
import { readEndpoint } from './streamAddresses';

const BOX = 'SIM25116A';

test('a stream of which the device knows nothing yet is sent with values that it can use', async () => {
  const { readSent, service, toasts } = await startLiveConsole();
  const input = readDeviceInterfaceList(BOX).find(({ streamInfo }) => streamInfo) ?? expect.unreachable();
  const told = { ...input, colorDepth: {}, presetThumbTiming: {}, streamInfo: { colorSpace: ColorSpace.YCbCr422 } };
  const record = { ...(makeWhole(INTERFACE, told) as DeviceInterface), sn: BOX };

  const endpoint = readEndpoint(record, PortRole.main);
  const unknownDepth = 7;
  const settings = { endpoints: [endpoint], colorSpace: ColorSpace.YCbCr422, colorDepth: unknownDepth };
  // completeSettings has to turn the depth 7 into ColorDepth.bit8 before the save, since
  // saveStreamSettings sends an edited depth as it gets it.
  expect(await saveStreamSettings(record, completeSettings(settings, record), readStreamTiming(record))).toBe(true);
  expect(readSent('PUT interface/stream')).toMatchObject([
    {
      streamInfo: [{ destIp: '239.0.20.1', port: 5004, srcIp: '0.0.0.0' }],
      colorDepth: ColorDepth.bit8,
      packetType: 96,
      thumbTiming: { width: 1920, height: 1080, frame: 60 },
    },
  ]);

  service.faults.add({ kind: 'refusal', code: 8210, message: 'no route', endpoint: 'PUT interface/stream', times: 1 });
  expect(await saveStreamSettings(record, settings, readStreamTiming(record))).toBe(false);
  // The toast joins the general failure text and the description of the refusal, so both parts are
  // matched.
  expect(toasts.at(-1)).toMatch(/Failed to set stream\. .*no route/);
});

test.for([
  ['without a report', false],
  ['since Apply was pressed', true],
] as const)(
  'a new port of a stream leaves the address that another console has given it %s',
  async ([, isReported]) => {
    const { other, readSent, service } = await startLiveConsole();
    const input = readDeviceInterfaceList(BOX).find(({ streamInfo }) => streamInfo) ?? expect.unreachable();
    const record = { ...input, sn: BOX };
    const endpoint = readEndpoint(record, PortRole.main);
    const settings = completeSettings({ endpoints: [endpoint], colorSpace: 1, colorDepth: 8 }, record);
    const timing = readStreamTiming(record);
    // This gives the device a complete stream, whose body the other console sends back below with
    // just the address changed.
    expect(await saveStreamSettings(record, settings, timing)).toBe(true);
    const [body = expect.unreachable()] = readSent('PUT interface/stream') as { streamInfo: object[] }[];

    if (!isReported) service.faults.takeReportDelaysMs = () => [];
    other('PUT interface/stream', {
      sn: BOX,
      body: { ...body, streamInfo: [{ ...body.streamInfo[0], destIp: '239.9.9.9' }] } as never,
    });
    service.faults.takeReportDelaysMs = () => [0];
    if (isReported) {
      const readAddress = () => readDeviceInterfaceList(BOX).find(({ streamInfo }) => streamInfo)?.streamInfo?.destIp;
      await expect.poll(readAddress).toBe('239.9.9.9');
    } else noteMissedReports(BOX, [DeviceStoreKey.interfaceList]);
    const edited = settings.endpoints.map((one) => ({ ...one, port: 6100 }));
    expect(await saveStreamSettings(record, { ...settings, endpoints: edited }, timing)).toBe(true);
    expect(readSent('PUT interface/stream').at(-1)).toMatchObject({
      streamInfo: [{ destIp: '239.9.9.9', port: 6100 }],
    });
  },
);
