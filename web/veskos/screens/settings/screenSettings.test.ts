/*
 * Tests the settings of whole screens, LED walls, their devices and single outputs against live
 * screens. Rows are read and changed by their path, as a form does it, and the result is looked up
 * in the store, in the messages to the operator and in what the devices hold. Refusals are planted
 * for one request at a time, so the same change can be seen to fail and then to succeed. Changes
 * by another console reach the store with a delay and have to be waited for.
 */
import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { askOperator } from '../../api/changes/askOperator';
import { deviceManager } from '../../device/core/DeviceManager';
import { findDeviceSection } from '../../device/settings/deviceSetting';
import { ScreenControlMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { AssessCheckResult } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { outputPreviewAtom } from '../editor/outputPreview';
import { listMemberShares } from '../model/memberShares';
import { cropOutput } from '../mosaic/cropOutput';
import { useScreenStore } from '../stores/screenStore';
import { ledScreenSection, listProcessorLatencies } from './ledScreenSettings';
import { outputLocationSection } from './outputLocation';
import { outputPositionSection } from './outputPosition';
import { topologyModeSection } from './topologyMode';

// Questions are answered with yes unless a test plans another answer.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const BOX = 'SIM25116A';
/**
 * The id of a screen here is the serial number of its device with a number behind it.
 */
const WALL = `${BOX}-1`;

/**
 * Gives a function and not a list, so that each reading and each change starts from the shares as
 * they are by then.
 */
const sharesOf = (guid: string) => () =>
  listMemberShares(useScreenStore.getState(), findScreen(guid) ?? expect.unreachable());

/**
 * Ties a section to a list of things that is fetched again at each use. Reading a row that is not
 * offered gives undefined, while setting one fails the test, because the field is looked up among
 * the rows on show.
 */
function open<Thing, Value>(section: Section<Thing, Value>, list: () => Thing[]) {
  const read = (path: string) => readFields(section, list()).find(({ field }) => field.path === path);
  const set = (path: string, shown: unknown) =>
    section.setting.set(list(), changeField(read(path)?.field ?? expect.unreachable(), shown) ?? expect.unreachable());
  return { read, set };
}

test('all outputs of a screen show their names, and another console hears of it', async () => {
  const { device, other, service, toasts } = await startLiveScreens();
  const { read, set } = open(outputLocationSection, sharesOf(MAIN));
  // The one request is for both devices, so neither is named.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/interface-location', code: 4711, times: 1 });
  // The list of messages must hold exactly one entry, and that one must not contain the name
  // Stage.
  expect([await set('enable', true), toasts]).toEqual([false, [expect.not.stringContaining('Stage')]]);
  // The planted refusal was good for one request, so the same change now passes.
  expect(await set('enable', true)).toBe(true);
  expect([A, B].map((sn) => device(sn).screenList[0]?.interfaceLocation.enable)).toEqual([1, 1]);
  // Each device is told separately here, unlike the change from the form, which reaches both with
  // one request.
  for (const sn of [A, B]) other('PUT screen/interface-location', { sn, body: [{ screenId: 1, enable: 0 }] });
  await expect.poll(() => read('enable')?.value).toBe(false);
});

test('an LED screen is synced to its source once it is send-only with low latency', async () => {
  const { device, service, toasts, other } = await startLiveScreens();
  const { read, set } = open(ledScreenSection, sharesOf(WALL));
  // Each change names the layout of the layers too, and must leave it as the screen has it.
  other('PUT screen/base/general', { sn: BOX, body: { guid: WALL, layout: 2 } });
  // A change sent before the store knows of layout 2 would carry the old layout and undo it on the
  // device.
  await expect.poll(() => sharesOf(WALL)()[0]?.layerLayout).toBe(2);
  const held = () => device(BOX).screenList[0];
  expect(read('screenWorkMode')?.options).toHaveLength(2);
  // The layout has no row yet. It appears only at the end, once low latency and send-only are both
  // set.
  expect(read('layerLayout')).toBeUndefined();
  expect(listProcessorLatencies(sharesOf(WALL)())).toEqual([2]);

  vi.mocked(askOperator).mockResolvedValueOnce(false);
  // With the operator's no the screen stays under video control, as the device shows below.
  expect(await set('screenWorkMode', ScreenControlMode.INDEPENDENT_CTRL)).toBe(false);
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names: ['Side LED'] }));
  expect(held()?.screenWorkMode).toBe(ScreenControlMode.VIDEO_CTRL);

  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/base/general', code: 4711, times: 1 });
  expect(await set('lowDelayEnable', true)).toBe(false);
  // After the refusal the row is back at false, and the operator has had one message.
  expect([read('lowDelayEnable')?.value, toasts.length]).toEqual([false, 1]);
  await set('lowDelayEnable', true);
  // Still the one message from the refusal, so a change that succeeds adds none.
  expect(toasts).toHaveLength(1);
  // Low latency brings the figure from 2 down to 1. It arrives through the store, hence the wait.
  await expect.poll(() => listProcessorLatencies(sharesOf(WALL)())).toEqual([1]);
  // The device lists the layers of its other screens and the preview first.
  deviceManager.changeDeviceSection(BOX, DeviceStoreKey.layerList, (layers) =>
    [{ screenGuid: 'another' }, { sceneType: RegionFlag.PVW }]
      .flatMap((place, at) =>
        layers.slice(0, 1).map((layer) => ({
          ...layer,
          layerId: 900 + at,
          layerIdObj: { ...layer.layerIdObj, ...place },
          source: { ...layer.source, general: { ...layer.source.general, sourceName: 'Elsewhere' } },
        })),
      )
      .concat(layers),
  );
  // The layers 900 and 901 now stand ahead of the real ones, one on another screen and one in the
  // preview, both with a source called Elsewhere. Taking simply the first layer would put that
  // name in the message.
  await set('screenWorkMode', ScreenControlMode.INDEPENDENT_CTRL);
  expect(toasts.at(-1)).toBe('Synced to source Media player');
  // Layout 2 and the name have come through all the changes, although each request carried general
  // data of the screen.
  expect(held()).toMatchObject({ lowDelayEnable: 1, screenWorkMode: 1, layerLayout: 2, name: 'Side LED' });
  // The row is offered now, with a single option.
  expect(read('layerLayout')).toMatchObject({ options: [{ value: 1 }] });
});

test('the topology mode is fixed while the senders work at another capacity', async () => {
  const { device, service, toasts } = await startLiveScreens();
  // This section works on the base data of a device and not on shares of a screen. It is looked up
  // at each use, so the row follows what the device reports.
  const { read, set } = open(topologyModeSection, () => [
    findDeviceSection(BOX, DeviceStoreKey.baseInfo) ?? expect.unreachable(),
  ]);
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST node/topology/route-mode', times: 1 });
  // A refused change gives false, leaves the row as it was and tells the operator once.
  expect([await set('topologyRouteMode', true), read('topologyRouteMode')?.value, toasts.length]).toEqual([
    false,
    false,
    1,
  ]);
  expect(await set('topologyRouteMode', true)).toBe(true);
  expect([read('topologyRouteMode')?.value, device(BOX).baseInfo.senderCapacityInfo?.topologyRouteMode]).toEqual([
    true,
    1,
  ]);
  // Puts the other capacity straight into the store, without a request. The capacity data are
  // replaced as a whole, so the route mode has to be given again to stay at 1.
  deviceManager.changeDeviceSection(
    BOX,
    DeviceStoreKey.baseInfo,
    (old) => old && { ...old, senderCapacityInfo: { topologyRouteMode: 1, capacity: 2 } },
  );
  expect(read('topologyRouteMode')?.obstacle).toBe('led-screen-capacity-fixed');
  // The capacity also bars the low latency of the wall on that device, with the same reason.
  expect(open(ledScreenSection, sharesOf(WALL)).read('lowDelayEnable')?.obstacle).toBe('led-screen-capacity-fixed');
});

test('the place of an output is drawn while it moves, and sent once at the end', async () => {
  const { device, readSent } = await startLiveScreens();
  // The position belongs to the selected screen, so one has to be selected before a gesture
  // begins.
  useScreenStore.setState({ selectedId: MAIN });
  const output = findScreen(MAIN)?.mosaic.outputs.find(({ sn }) => sn === A) ?? expect.unreachable();
  const gesture = outputPositionSection.setting.begin([output]);
  // The last step goes beyond the range on purpose: -600,000 is held at -500,000.
  for (const x of [10, 20, -600_000]) gesture.move((place) => ({ ...place, x }));
  const drawn = outputPreviewAtom.get()?.change([output]);
  // The preview is a function that moves the outputs it is given. It already shows the new place
  // while no request has gone out.
  expect([drawn?.[0]?.pos.x, readSent('PUT vexhub/screen/mosaic')]).toEqual([-500_000, []]);
  gesture.move((place) => ({ ...place, x: -1920 }));
  expect(await gesture.end()).toBe(true);
  // Ending sends the last place and removes the preview, so the output is drawn from its real
  // place again.
  expect([outputPreviewAtom.get(), device(A).screenList[0]?.mosaic.outputs[0]?.pos.x]).toEqual([undefined, -1920]);

  // The form still hands in the output that was selected, but the next change starts from its new place.
  await outputPositionSection.setting.set([output], (place) => ({ ...place, y: 40 }));
  // The output handed in still has its old x. Had the change started from there, setting y to 40
  // would have thrown away the -1920.
  expect(device(A).screenList[0]?.mosaic.outputs[0]?.pos).toMatchObject({ x: -1920, y: 40 });

  // A gesture that ends after another screen was chosen still moves its own output.
  const last = outputPositionSection.setting.begin([output]);
  last.move((place) => ({ ...place, y: 60 }));
  // The selection changes between the last move and the end, when the place is about to be sent.
  useScreenStore.setState({ selectedId: `${A}-2` });
  expect([await last.end(), device(A).screenList[0]?.mosaic.outputs[0]?.pos.y]).toEqual([true, 60]);

  // An obstacle in the middle of a gesture also takes back what was drawn.
  useScreenStore.setState({ selectedId: MAIN });
  const barred = outputPositionSection.setting.begin([output]);
  expect(barred.move((place) => ({ ...place, y: 80 }))).toBe(true);
  useScreenStore.setState({ screenLock: true });
  // This move changes nothing in the place, so it is the lock alone that makes it fail and clears
  // the preview.
  expect([barred.move((place) => place), outputPreviewAtom.get()]).toEqual([false, undefined]);
  // The 80 that was drawn before the lock is never sent, and the device stays at 60.
  expect([await barred.end(), device(A).screenList[0]?.mosaic.outputs[0]?.pos.y]).toEqual([false, 60]);
  expect(await outputPositionSection.setting.set([output], (place) => place)).toBe(false);
});

test('an output is cropped with its feathers, but only after the devices have found that it fits', async () => {
  const { device, answer, other, readSent, toasts } = await startLiveScreens();
  // Read before the feathers are set, so this output does not have them. They must still come out
  // right after the crop.
  const output = findScreen(MAIN)?.mosaic.outputs.find(({ sn }) => sn === B) ?? expect.unreachable();
  const crop = { x: 100, y: 0, width: 300, height: 1080 };
  // Both feathers are 500 wide, which is more than the 300 of the crop's width but less than its
  // height of 1080.
  const feather = [2, 0].map((type) => ({ type, enable: 1 as const, gamma: 220, width: 500 }));
  const outputs = [{ interfaceId: 101, feather }];
  other('PUT vexhub/screen/mosaic/feather', { body: [{ guid: MAIN, mosaicList: [{ sn: B, mosaic: { outputs } }] }] });
  await expect.poll(() => findScreen(MAIN)?.mosaic.outputs.some((one) => one.feather.length === 2)).toBe(true);

  // Takes only the very next request, so it is planned after the wait above. It also proves that
  // the crop asks for an assessment before anything else.
  answer.mockImplementationOnce((request) => {
    expect(request.name).toBe('POST vexhub/system/auxiliary/assess/screen-crop-mosaic');
    return { code: 0, msg: '', data: [{ state: AssessCheckResult.resourceOverLimit, interfaces: [] }] } as never;
  });
  expect(await cropOutput({ guid: MAIN, output, crop })).toBe(false);
  // The assessment was answered without an error code, yet its verdict of too few resources is
  // enough to stop the crop. The operator is told, and no mosaic is sent.
  expect([toasts.length, readSent('PUT vexhub/screen/mosaic')]).toEqual([1, []]);

  // The same crop meets the usual answer this time and goes through.
  expect(await cropOutput({ guid: MAIN, output, crop })).toBe(true);
  const held = device(B).screenList[0]?.mosaic.outputs[0];
  // One feather is cut from 500 to 300, the width that is left, and the other keeps its 500.
  expect([held?.crop, held?.feather.map(({ width }) => width)]).toEqual([crop, [300, 500]]);
});
