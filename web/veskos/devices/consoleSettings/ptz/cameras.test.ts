/*
 * Tests the camera dialog from its pure helpers up to its requests. The tables at the top turn
 * typed or stored stream addresses and form contents into expected results, without a service. The
 * later tests save and delete through a simulated service and compare its own state with
 * `keptCameras`, the list that the page holds. The last two put a change from elsewhere in the
 * middle of a request, where stale data could overwrite newer data.
 */
import { expect, test, vi } from 'vitest';
import { connectPage } from '../../../../../tests/support/connectedPage';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { keptCameras } from '../../../device/reports/serviceData';
import { PtzProtocolType, PtzSignalStatus } from '../../../foundation/enums/peripherals';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { type CameraForm, findCameraFlaws, NEW_CAMERA, toCameraForm, withProtocol } from './cameraForm';
import { CameraManufacturer, RTSP_URL_TEMPLATES } from './cameraMakers';
import { deleteCamera, describeCameraRefusal, saveCamera } from './changeCameras';
import { fillStreamTemplate, normalizeRtspAddress, toStreamTemplate } from './rtspAddress';

const { ONVIF, Visca } = PtzProtocolType;

test.for([
  ['', 'rtsp://'],
  ['rtsp:/cam', 'rtsp://cam'],
  ['192.168.0.9/x', 'rtsp://192.168.0.9/x'],
  ['rtsp://a', 'rtsp://a'],
  ['rt', 'rtsp://'],
  ['rtsps://1.2.3.4/x', 'rtsp://1.2.3.4/x'],
  ['http://rtsp.local/x', 'rtsp://rtsp.local/x'],
  ['room.local/x', 'rtsp://room.local/x'],
  [' RTSP://10.0.0.1:554/Live ', 'rtsp://10.0.0.1:554/Live'],
])('"%s" becomes the stream address "%s"', ([typed = '', address]) => {
  expect(normalizeRtspAddress(typed)).toBe(address);
});

/**
 * The port is a number, because the template code compares it with the number read from the
 * address.
 */
const host = { ip: '10.0.0.5', portStream: 554 };

// Address and port are replaced independently, so a stream on port 8554 keeps that port and still
// follows the camera's address. An address that does not match the whole pattern is left as it is,
// even where its port is 554: a host name is no address of four numbers, and 300 is above the 255
// that a part may have.
test.for([
  ['rtsp://10.0.0.5:554/live0.264', 'rtsp://{ip}:{port}/live0.264'],
  ['rtsp://10.0.0.9:554/a', 'rtsp://10.0.0.9:{port}/a'],
  ['rtsp://10.0.0.5:8554/a', 'rtsp://{ip}:8554/a'],
  ['rtsp://camera.local:554/a', 'rtsp://camera.local:554/a'],
  ['rtsp://10.0.0.300:554/a', 'rtsp://10.0.0.300:554/a'],
])('the stored address %s is edited as %s, and comes back the same', ([stored = '', template = '']) => {
  expect(toStreamTemplate(stored, host)).toBe(template);
  expect(fillStreamTemplate(template, host)).toBe(stored);
});

/**
 * This camera has no stream port and no stream address, so its form gets 0 and an empty text for
 * them.
 */
const OTHER: PtzSignalRecord = {
  signalId: 1,
  name: 'Stage',
  protocolType: Visca,
  ip: '10.0.0.1',
  port: 52381,
  account: '',
  password: '',
  speed: 7,
  status: 1,
};
/**
 * It has no id and therefore counts as new: each camera in the list is another one, whose name and
 * address it may not repeat.
 */
const GOOD: CameraForm = { ...NEW_CAMERA, name: 'Balcony', ip: '10.0.0.2', account: 'a', password: 'b' };

// Each row changes a few fields of the good form and names the complete set of flaws. The row with
// id 1 repeats the name and address of the listed camera without a flaw, because it is that
// camera. A missing stream port counts only under Visca, where 0 is a flaw just when the address
// holds {port}: with 554 written out, nothing needs the value.
test.for([
  [{}, {}],
  [{ name: ' ' }, { name: 'ptz-signal-name-message' }],
  [{ name: 'Stage' }, { name: 'ptz-name-repeate' }],
  [{ name: 'Stage', ip: '10.0.0.1', signalId: 1 }, {}],
  [{ ip: '...' }, { ip: 'ptz-ip-message-empty' }],
  [{ ip: '10.0..2' }, { ip: 'ptz-ip-error' }],
  [{ ip: '10.0.0.1' }, { ip: 'ptz-ip-repeate' }],
  [{ port: undefined, portStream: undefined }, { port: 'ptz-port-error' }],
  [
    { account: '', password: '' },
    { account: 'ptz-username-error', password: 'ptz-password-error' },
  ],
  [{ protocolType: Visca, account: '', password: '' }, {}],
  [{ protocolType: Visca, portStream: 0, addrStream: 'rtsp://{ip}:{port}/' }, { portStream: 'ptz-port-error' }],
  [{ protocolType: Visca, portStream: 0, addrStream: 'rtsp://{ip}:554/' }, {}],
] as const)('a camera with %o has the flaws %o', ([part, flaws]) => {
  expect(findCameraFlaws({ ...GOOD, ...part }, [OTHER])).toEqual(flaws);
});

// The empty stream address has no {port} to fill, so the stream port of 0 is no flaw.
test('a stored camera without a port for its stream can be saved as it is', () => {
  expect(findCameraFlaws(toCameraForm(OTHER), [OTHER])).toEqual({});
});

// The new camera goes from 80 to 52381 and back to 80. The stored one has an id, so its 1259
// survives the change.
test('only a new camera takes the usual port of its protocol', () => {
  expect(withProtocol(withProtocol(GOOD, Visca), ONVIF).port).toBe(80);
  expect(withProtocol(GOOD, Visca).port).toBe(52381);
  expect(withProtocol({ ...toCameraForm(OTHER), port: 1259 }, ONVIF).port).toBe(1259);
});

// The steps build on each other: the camera added first is the third name counted near the end,
// and the one that stays after the deletion.
test('cameras are added, changed and deleted at the service, and a refusal changes nothing', async () => {
  const { service, toasts } = await connectPage();
  service.faults.add({ kind: 'sparse' });
  await keptCameras.read();
  expect(keptCameras.get()).toEqual(service.state.cameras);
  const [wide = expect.unreachable()] = keptCameras.get();
  const names = () => keptCameras.get().map(({ name }) => name);

  const manufacturer = CameraManufacturer.HAIKANG;
  const stream = { manufacturer, portStream: 554, addrStream: RTSP_URL_TEMPLATES[manufacturer] ?? '' };
  expect(await saveCamera({ ...GOOD, ...stream, protocolType: Visca, port: 52381 })).toBeUndefined();
  expect(service.state.cameras.at(-1)).toMatchObject({
    addrStream: 'rtsp://10.0.0.2:554/Streaming/Channels/101',
    speed: 7,
  });
  // The new camera comes with the report of the service.
  expect(names()).toEqual(['Stage wide', 'Lectern']);

  expect(await saveCamera({ ...toCameraForm(wide), name: 'Stage left' }, wide)).toBeUndefined();
  expect(keptCameras.get()[0]).toEqual({ ...wide, name: 'Stage left' });
  expect(toasts).toEqual(['Added successfully', 'Edited successfully']);

  // The address belongs to another camera, so the service refuses it. The kept list must still
  // hold the old one, since it is changed only after a success.
  const failure = await saveCamera({ ...toCameraForm(wide), ip: '192.168.0.32' }, wide);
  expect(failure && describeCameraRefusal(failure)).toBe('The IP address already exists.');
  expect(keptCameras.get()[0]?.ip).toBe(wide.ip);

  expect(await deleteCamera(99)).toMatchObject({ code: expect.any(Number) });
  expect(names()).toHaveLength(3);
  expect(await deleteCamera(wide.signalId)).toBeUndefined();
  expect(names()).toEqual(['Lectern', 'Balcony']);
});

// The form was opened before `theirs` was stored. Only the name was edited in it, so the first
// request must carry the other console's address, password and speed along with the new name.
test('a camera keeps what another console has changed while its dialog was open, and before it is sent again', async () => {
  const { service, other, loseAnswer } = await startLiveConsole();
  await keptCameras.read();
  const [opened = expect.unreachable()] = keptCameras.get();
  const theirs = { ...opened, ip: '10.0.0.77', password: 'new', speed: 3 };
  const endpoint = 'PUT vexhub/ptz/signal-modify';
  other(endpoint, { body: theirs });
  const newest = { ...theirs, name: 'Stage left', ip: '10.0.0.78' };
  loseAnswer(endpoint, () => {
    expect(service.state.cameras[0]).toEqual({ ...theirs, name: 'Stage left' });
    other(endpoint, { body: newest });
  });
  expect(await saveCamera({ ...toCameraForm(opened), name: 'Stage left' }, opened)).toBeUndefined();
  expect(service.state.cameras[0]).toEqual(newest);
});

// The list is made while the camera is online but arrives after the report that it is offline.
// Taking the status from the list would undo the newer report.
test('a camera that is lost while the list is on its way is shown as lost', async () => {
  const { service } = await startLiveConsole();
  await keptCameras.read();
  const readStatus = () => keptCameras.get()[0]?.status;
  expect(readStatus()).toBe(PtzSignalStatus.online);
  const answer = service.answer.bind(service);
  // Only the next request is held back. Its reply is computed first, and is handed over once the
  // page has taken in the report, which fixes the order of the two.
  vi.spyOn(service, 'answer').mockImplementationOnce(async (request) => {
    const reply = await answer(request);
    service.cause('SIM30006A', 'cameraStatus', { signalId: 1, status: PtzSignalStatus.offline });
    await expect.poll(readStatus).toBe(PtzSignalStatus.offline);
    return reply;
  });
  expect(await keptCameras.read()).toBeUndefined();
  expect(readStatus()).toBe(PtzSignalStatus.offline);
});
