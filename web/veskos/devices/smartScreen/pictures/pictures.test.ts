/*
 * Checks three things about the smart screen's pictures: why an upload is turned down, how the
 * order is changed, and how the slide show's settings are sent. The upload cases stub the browser
 * and the desktop bridge, while the others run against a live console whose service state can be
 * read directly. So they compare what the page holds with what the service has stored, which may
 * differ while a request is under way.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { putVideoStationSmartscreenStaticpicture } from '../../../api/endpoints/videoStation';
import { keptPictures } from '../../../device/reports/serviceData';
import { SlideEffect } from '../../../foundation/enums/consoleSettings';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import { findUploadObstacle } from './checkUpload';
import { durationSetting, effectSetting, listInOrder, movePicture, readSlideshow } from './slideshow';

/**
 * Sizes above one byte are put over the file's own, so that no megabytes need to be allocated.
 */
const file = (name: string, bytes = 1) => {
  const one = new File(['x'], name);
  return bytes > 1 ? Object.defineProperty(one, 'size', { value: bytes }) : one;
};
const MB = 1024 ** 2;

// The rows follow the order of the checks: count, size, readability, room. With 100 held, 100 -
// 100 leaves 0 places for one file; with 99 held, one still fits. The 10 MB file passes the limit
// of 20 MB but not the 512 - 509 = 3 MB that are free.
test.for([
  [[file('a.png')], 100, '静态图片最多支持100张，本次可上传0张，请重新选择'],
  [[file('a.png'), file('b.png', 21 * MB), file('c.png', 30 * MB)], 0, 'b.png、c.png 超过单张的大小限制 (20 MB)'],
  [[file('a.png'), file('broken.png')], 0, 'broken.png不合法'],
  [[file('a.png', 10 * MB)], 0, '当前空间剩余3MB'],
  [[file('a.png')], 99, undefined],
] as const)(
  'files that cannot all be taken are told before anything is sent: case %#',
  async ([files, held, reason]) => {
    vi.stubGlobal('createImageBitmap', async ({ name }: File) => {
      if (name === 'broken.png') throw new Error('no picture');
      return { width: 2, height: 2, close() {} };
    });
    const getSmartScreenStaticPictureStorageUsage = async () => ({
      code: 0,
      data: { usedCapacityBytes: 509 * MB, totalCapacityBytes: 512 * MB },
    });
    vi.stubGlobal('window', { desktopBridge: { getSmartScreenStaticPictureStorageUsage } });
    const obstacle = findUploadObstacle(files, held);
    await (reason ? expect(obstacle).resolves.toContain(reason) : expect(obstacle).resolves.toBeUndefined());
    vi.unstubAllGlobals();
  },
);

test('a picture takes the place of another one, and goes back when the service refuses', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'sparse' });
  await keptPictures.read();
  const ids = () => listInOrder(picturePollingState.get()).map(({ id }) => id);
  // Taken as the service's list lies, without sorting, whereas the page's list is sorted by its
  // order field.
  const stored = () => service.state.picturePolling.pictureList.map(({ id }) => id);
  await movePicture(1, 3);
  expect([ids(), stored()]).toEqual([
    [2, 3, 1],
    [2, 3, 1],
  ]);
  const endpoint = 'PUT vexhub/video-station/smartscreen/staticpicture/order';
  service.faults.add({ kind: 'refusal', code: 1, endpoint });
  const moved = movePicture(1, 2);
  // Looked at before the request is awaited: the page shows the new order at once, and the refusal
  // then puts 2, 3, 1 back.
  expect(ids()).toEqual([1, 2, 3]);
  await moved;
  expect([ids(), stored()]).toEqual([
    [2, 3, 1],
    [2, 3, 1],
  ]);
});

test('the report of a duration does not take back the next one that was set meanwhile', async () => {
  const { service, other } = await startLiveConsole();
  const read = () => picturePollingState.get().pollingSetting.switchSpeed;
  // Notes a value only when it differs from the last one, so a 6 or 7 that came back after the 8
  // would show up as an extra entry.
  const shown: unknown[] = [];
  onTestFinished(picturePollingState.subscribe(() => shown.at(-1) !== read() && shown.push(read())));
  const set = (seconds: number) => durationSetting.set([picturePollingState.get()], () => seconds);
  await Promise.all([set(6), set(7), set(8)]);
  await expect.poll(() => service.state.picturePolling.pollingSetting.switchSpeed).toBe(8);
  const endpoint = 'PUT vexhub/video-station/smartscreen/staticpicture';
  other(endpoint, { body: { pollingSetting: { switchSpeed: 9 } } });
  await expect.poll(read).toBe(9);
  expect(shown).toEqual([6, 7, 8, 9]);
});

test.each([0, 6])('a change of the effect leaves a duration alone that is not known here, but as %i', async (known) => {
  const { service } = await startLiveConsole();
  await putVideoStationSmartscreenStaticpicture({ pollingSetting: { switchSpeed: 12 } }, { seq: 0 });
  await expect.poll(() => picturePollingState.get().pollingSetting.switchSpeed).toBe(12);
  // Sets the page's state alone. The service keeps 12, so a 0 or 6 sent along with the effect
  // would be seen there.
  picturePollingState.set({ startId: 0, pollingSetting: { switchSpeed: known }, pictureList: [] });
  expect(readSlideshow(picturePollingState.get()).switchSpeed).toBeGreaterThan(0);
  expect(await effectSetting.set([picturePollingState.get()], () => SlideEffect.fade)).toBe(true);
  expect(service.state.picturePolling.pollingSetting).toEqual({ switchEffect: SlideEffect.fade, switchSpeed: 12 });
});
