/*
 * Drives the modelled console through its request interface and checks that replies, reports and
 * stored state agree. Each case starts its own model, so no test leans on what another has
 * changed. Requests go in through `send`, changes from outside through `cause`, and time passes
 * only through `advance`, which hands back the reports that came up meanwhile. Expected values
 * therefore rest on seeded data and exact durations, and changing the seed breaks cases here.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import {
  LightType,
  NetworkPortMode,
  TimecodePlayState,
  TimecodeSourceKind,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import { PowerMode } from '../../../web/veskos/foundation/enums/device';
import { KvmRoamingState, PtzProtocolType } from '../../../web/veskos/foundation/enums/peripherals';
import { DhcpMode } from '../../../web/veskos/foundation/enums/ports';
import { PtzReplyCode, ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { FactoryResetStatus, RestoreRetainMode } from '../../../web/veskos/foundation/enums/tasks';
import { ERASE_MS } from '../nodes/factoryReset';

const TIMECODE = 'vexhub/video-station/smartscreen/timecode';
const PICTURES = 'vexhub/video-station/smartscreen/staticpicture';

// The memory request arrives while the generator is already playing. Ten reports for 1000 ms mean
// one tick every 100 ms; a second timer started by that change would give twenty.
test('the generator ticks once, however often it is changed, and pauses at the end of its range', () => {
  const { send, advance } = startModel();
  send(`PUT ${TIMECODE}/start-endTime`, { body: { startTime: '01:00:00:00', endTime: '01:00:03:00' } });
  expect(send(`GET ${TIMECODE}`).data.time).toBe('01:00:00:00');
  send(`PUT ${TIMECODE}/playstate`, { body: { state: TimecodePlayState.PLAY } });
  send(`PUT ${TIMECODE}/memory`, { body: { userBit: '00C0FFEE', isFrameDisplay: 1, isKeepOutput: 0 } });

  const ticks = advance(1000);
  expect(ticks.map(({ tag }) => tag)).toEqual(Array(10).fill(DeviceReportTag.timecodeTag));
  expect(ticks.at(-1)?.body).toEqual({ time: '01:00:01:00', sourceStatus: 0 });
  expect(send(`PUT ${TIMECODE}/capture`).reports[0]?.body).toMatchObject({ captureTime: '01:00:01:01' });

  // The range ends at 01:00:03:00, two seconds after the last reading, so most of these 5000 ms
  // lie past it. The pause is the last report but one, hence `at(-2)`, and the empty list after it
  // shows that the timer has really stopped.
  expect(advance(5000).at(-2)?.body).toMatchObject({ state: TimecodePlayState.PAUSE, time: '01:00:03:00' });
  expect(advance(1000)).toEqual([]);
  // No LTC signal has been caused, so choosing that source yields status 255 instead of the 0 that
  // the generator reported.
  const { reports } = send(`PUT ${TIMECODE}/source`, { body: { selectedSource: TimecodeSourceKind.LTC } });
  expect(reports.at(-1)).toMatchObject({ tag: DeviceReportTag.timecodeTag, body: { sourceStatus: 255 } });
});

test('a timecode from outside runs while it comes in, and then only if it is to be kept', () => {
  const { send, service, advance } = startModel();
  const read = () => send(`GET ${TIMECODE}`).data;
  const keep = (isKeepOutput: 0 | 1) =>
    send(`PUT ${TIMECODE}/memory`, { body: { userBit: '', isFrameDisplay: 1, isKeepOutput } });
  send(`PUT ${TIMECODE}/source`, { body: { selectedSource: TimecodeSourceKind.MTC } });
  // MTC is selected but no signal has come in yet, so time passes without a single report.
  expect(advance(1000)).toEqual([]);

  service.cause('SIM30006A', 'timecodeSignal', { source: TimecodeSourceKind.MTC, isThere: true });
  expect(advance(1000).at(-1)?.body).toEqual({ time: '10:00:01:00', sourceStatus: 0 });
  keep(1);
  // The loss of the signal is reported twice, 500 ms apart. With the output kept, the time must
  // run on from 10:00:01 to 10:00:02 in that second, and the repeated loss must neither halt nor
  // restart it.
  for (let time = 0; time < 2; time++) {
    service.cause('SIM30006A', 'timecodeSignal', { source: TimecodeSourceKind.MTC, isThere: false });
    advance(500);
  }
  expect(read()).toMatchObject({ time: expect.stringMatching(/^10:00:02/), sourceStatus: 0 });
  // Withdrawing the permission while the signal is gone stops the timecode at once: the status
  // turns to 255 before any time has passed, and no tick follows.
  keep(0);
  expect(read()).toMatchObject({ sourceStatus: 255 });
  expect(advance(1000)).toEqual([]);
});

test('the slide show stays numbered from 1 and starts with a picture that exists', () => {
  const { send } = startModel();
  // The seeded pictures are removed first, so that the three uploads are the whole show and the
  // ids 1 to 3 below are theirs.
  const seeded = send(`GET ${PICTURES}`).data.map(({ id }) => id);
  send(`DELETE ${PICTURES}`, { body: { ids: seeded } });
  const files = ['a', 'b', 'c'].map((name) => ({
    field: 'file',
    name,
    size: 3,
    md5: '',
    bytes: Buffer.from(`BM${name}`),
  }));
  send(`POST ${PICTURES}`, { form: { fields: {}, files } });
  // Moving picture 3 to the front gives the order 3, 1, 2. Deleting picture 1 then leaves a gap at
  // place 2, which picture 2 has to close, and the start must be picture 3, which still exists.
  send(`PUT ${PICTURES}/order`, { body: [{ id: 3, order: 1 }] });
  expect(send(`DELETE ${PICTURES}`, { body: { ids: [1] } }).reports[0]?.body).toMatchObject({
    startId: 3,
    pictureList: [
      { id: 3, order: 1 },
      { id: 2, order: 2 },
    ],
  });
});

test('a light is changed alone', () => {
  const { send } = startModel();
  const read = () => send('GET vexhub/video-station/peripheral/light').data;
  const wanted = read().map((light) =>
    light.lightType === LightType.screen && light.index === 1 ? { ...light, brightness: 5 } : light,
  );
  // The body holds just the lights with the wanted brightness, not the whole list. Comparing the
  // full list afterwards shows that lights left out of a request keep their values.
  send('PUT vexhub/video-station/peripheral/light', { body: wanted.filter(({ brightness }) => brightness === 5) });
  expect(read()).toEqual(wanted);
});

test.for([
  [RestoreRetainMode.SAVE_IP, '10.0.0.1'],
  [RestoreRetainMode.CLEAR_ALL, '192.168.0.10'],
] as const)('a factory reset of kind %i gives the console its own settings back, and port one %s', ([mode, ip]) => {
  const { send, advance, service } = startModel();
  const { devices, lights, cameras } = service.state;
  send('PUT vexhub/video-station/system/ethernet', {
    body: { ethernet: { mode: independent, infos: [port('10.0.0.1')] } },
  });
  send('PUT vexhub/video-station/peripheral/light', { body: lights.map((light) => ({ ...light, brightness: 1 })) });
  send('DELETE vexhub/ptz/signal-delete', { body: [{ signalId: 1 }] });
  const readStatus = () => send('GET vexhub/system/factory-reset/status').data.status;

  send('POST vexhub/system/factory-reset', { body: { mode } });
  expect(readStatus()).toBe(FactoryResetStatus.running);
  advance(ERASE_MS);
  // The erasing ends in success while the console is still away; it takes another 1000 ms until it
  // is back. The status can be read here although `isAway` is true, because `send` gets its answer
  // even then.
  expect([service.isAway, readStatus()]).toEqual([true, FactoryResetStatus.success]);
  advance(1000);
  expect(service.isAway).toBe(false);
  expect(service.state).toMatchObject({ devices, lights, cameras });
  expect(service.state.consoleSystem.ethernet.infos[0]?.ip).toBe(ip);
});

test('a console that restarts is away for ten seconds', async () => {
  const { send, advance, service } = startModel();
  expect(send('PUT vexhub/video-station/system/power', { body: { mode: PowerMode.softShowdown } }).code).toBe(0);
  // The service is asked directly, because its answer shows the broken connection as
  // `'disconnect'`. After exactly 10,000 ms the console answers again, so the last moment of the
  // absence no longer counts as away.
  const ask = () => service.answer({ name: 'GET vexhub/ptz/list-detail', query: new URLSearchParams(), headers: {} });
  expect(await ask()).toBe('disconnect');
  advance(10_000);
  expect(await ask()).toMatchObject({ reply: { code: 0 } });
});

test('a console without some lights and without timecode says so', () => {
  const { send, cause } = startModel();
  cause('SIM30006A', 'consoleModel', { hasNoTimecode: true, lights: [LightType.logo] });
  const description = String(send('GET vexhub/feature-description').data);
  expect(description).toContain('<TimeCode Support="0"/>');
  // With the `g` flag `match` returns each whole match, so the comparison proves that the logo
  // light, type 2, is the only one described as unsupported. The light list below must lack the
  // same type.
  expect(description.match(/LightType="\d" Support="0"/g)).toEqual(['LightType="2" Support="0"']);
  const kinds = send('GET vexhub/video-station/peripheral/light').data.map(({ lightType }) => lightType);
  expect(new Set(kinds)).toEqual(new Set([0, 1, 3, 4, 5, 6]));
});

test('an address that somebody else changes is reported', () => {
  const { cause } = startModel();
  expect(cause('SIM30006A', 'consoleAddress', { port: 1, ip: '10.0.7.5' })).toMatchObject([
    {
      tag: DeviceReportTag.consoleNetworkTag,
      body: { ethernet: { infos: [{ ip: '192.168.0.10' }, { ip: '10.0.7.5', gateway: '10.0.7.1' }] } },
    },
  ]);
});

/**
 * Builds the settings of one port. An empty `ip` also empties the netmask and asks for a dynamic
 * address. Without `index` the place in the list decides which port is meant. The table of cases
 * below calls this while the module loads, so it has to stand above that table; the reset test
 * further up uses it only when it runs.
 */
const port = (ip: string, index?: number) => ({
  index,
  ip,
  netmask: ip && '255.0.0.0',
  gateway: '',
  dhcp: ip ? DhcpMode.static : DhcpMode.dynamic,
});
const { backup, independent } = NetworkPortMode;
const FACTORY_IPS = ['192.168.0.10', '192.168.1.10'];

test.for([
  [independent, [port('10.0.0.2', 1)], ['192.168.0.10', '10.0.0.2'], undefined],
  [independent, [port('10.0.0.1'), port('')], ['10.0.0.1', '192.168.1.120'], undefined],
  [backup, [port('10.0.0.1'), port('10.0.0.2')], ['10.0.0.1', '10.0.0.1'], undefined],
  [independent, [port('192.168.0.10', 1)], FACTORY_IPS, '192.168.0.10'],
  [backup, [port('127.0.0.11'), port('127.0.0.11')], FACTORY_IPS, '127.0.0.11'],
] as const)('the ports take free addresses only: case %#', ([mode, infos, ips, taken]) => {
  const { send } = startModel();
  const reply = send('PUT vexhub/video-station/system/ethernet', { body: { ethernet: { mode, infos: [...infos] } } });
  // Reading the settings back covers both outcomes: after a refusal the factory addresses must
  // still stand and nothing is reported, and after a success the reply, the report and this
  // reading must hold the same data.
  const { data } = send('GET vexhub/video-station/system/ethernet');
  expect(data.ethernet.infos.map(({ ip }) => ip)).toEqual(ips);
  expect(reply).toMatchObject(
    taken
      ? { code: ReplyCode.addressInUse, message: taken, reports: [] }
      : { data, reports: [{ tag: DeviceReportTag.consoleNetworkTag, body: data }] },
  );
});

/**
 * A camera that is accepted as it stands, as the next test shows, so each case below fails through
 * its one flaw alone.
 */
const CAMERA = { name: 'Balcony', ip: '10.0.0.5', protocolType: PtzProtocolType.ONVIF, account: 'a', password: 'b' };

test.for([
  [{ ip: '192.168.0.31' }, PtzReplyCode.IP],
  [{ name: 'Stage wide' }, PtzReplyCode.NAME],
  [{ password: '' }, PtzReplyCode.createError],
  [{ port: 52381 }, PtzReplyCode.failOnvif],
] as const)('a camera with %o is refused, new or edited', ([flaw, code]) => {
  const { send } = startModel();
  // The flaw is spread last, so that it overrides the valid value, such as port 80 with 52381. The
  // same body then goes to a new camera and to the existing camera 2, since both ways must apply
  // the same checks.
  const body = { ...CAMERA, port: 80, speed: 7, ...flaw };
  expect(send('POST vexhub/ptz/signal-add', { body }).code).toBe(code);
  expect(send('PUT vexhub/ptz/signal-modify', { body: { ...body, signalId: 2 } }).code).toBe(code);
});

test('the reports about a camera add up to the list', () => {
  const { send } = startModel();
  const added = send('POST vexhub/ptz/signal-add', { body: { ...CAMERA, speed: 7 } });
  expect(added.reports).toMatchObject([{ tag: DeviceReportTag.signalAddTag, body: [{ signalId: 3, status: 1 }] }]);
  // The edit leaves out speed and port. Speed 7 must survive from the adding, and port 80 was
  // filled in there because none was given.
  const edited = send('PUT vexhub/ptz/signal-modify', { body: { ...CAMERA, signalId: 3, name: 'Gallery' } });
  const deleted = send('DELETE vexhub/ptz/signal-delete', { body: [{ signalId: 1 }, { signalId: 2 }] });
  expect(deleted.reports).toMatchObject([{ tag: DeviceReportTag.signalDeleteTag, body: [1, 2] }]);

  const { list } = send('GET vexhub/ptz/list-detail').data;
  expect(list).toMatchObject([{ name: 'Gallery', speed: 7, port: 80 }]);
  // The report of an edit carries the whole camera as the list shows it, not just the fields that
  // were sent.
  expect(edited.reports).toMatchObject([{ tag: DeviceReportTag.signalUpdateTag, body: list[0] }]);
});

test('a key has one programme, and a server gives up only its own keys', () => {
  const { send, service } = startModel();
  const cue = (key: number, serverId: number) => ({ key, serverId, programId: 1, programName: '' });
  // Key 97 is bound twice in one request, and the later entry, that of server 2, replaces the
  // earlier one.
  send('PUT vexhub/media/key-bind', { body: [cue(96, 1), cue(97, 1), cue(97, 2)] });
  // Key -1 stands for all keys of the server. It removes key 96 but must spare key 97, which now
  // belongs to server 2.
  send('PUT vexhub/media/key-unbind', { body: [{ serverId: 1, key: -1 }] });
  expect(service.state.cueKeys).toEqual([{ key: 97, serverId: 2, programId: 1 }]);

  // Removing server 2 has to take its binding of key 97 along, or the key would point to a server
  // that is gone.
  expect(send('DELETE vexhub/media/media-delete', { body: [2] }).reports[0]?.body).toMatchObject([{ serverId: 1 }]);
  expect(service.state.cueKeys).toEqual([]);
});

test('a late edit of a KVM preset does not make it the active one again', () => {
  const { send } = startModel();
  const read = () => send('GET vexhub/media/kvm-preset').data;
  // The list is read once, before the loop, so `first` keeps the old values. Its edit arrives
  // after the second preset was activated and still carries the old `active`, which must not win.
  for (const first of read()) {
    const { id } = send('POST vexhub/media/kvm-preset', { body: { ...first, name: 'Second', active: 0 } }).data;
    send('PUT vexhub/media/kvm-preset-active', { body: { id, active: 1 } });
    send('PUT vexhub/media/kvm-preset', { body: { ...first, name: 'Renamed' } });
  }
  expect(read()).toMatchObject([
    { name: 'Renamed', active: 0 },
    { name: 'Second', active: 1, mediaScreens: [{ presetID: 2 }] },
  ]);
  // The request has no body: it switches between the two states by itself, and the first call
  // opens.
  expect(send('PUT vexhub/media/media-onOff').reports[0]?.body).toEqual({ mediaState: KvmRoamingState.OPEN });
});
