/*
 * Checks how pictures are addressed, fetched, scaled and renewed, with stubs for the network and
 * the image decoder. `findDevicePicture` does not wait: it gives what is there and starts a load
 * if one is needed. The tests therefore ask again with `expect.poll` until the result is in. Live
 * reports are started first, since an address can only be built from a device's record and picture
 * list.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { A, B } from '../../../../tests/support/showBench';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { deviceManager } from '../core/DeviceManager';
import { findDevicePicture, limitPictureSide, pictureRevisionAtom } from './devicePictures';
import { findPictureUrl, notePictureImport } from './pictureAddress';

vi.mock('../../foundation/logging/logger');

const PICTURE = 1;
const size = { width: 8000, height: 4000 };

beforeEach(() => {
  // With a requested size the stub reports that size, otherwise 8000 by 4000, so the result shows
  // which scaling was asked for.
  vi.stubGlobal('createImageBitmap', async (_: unknown, options?: { resizeWidth: number; resizeHeight: number }) => ({
    ...size,
    ...(options && { width: options.resizeWidth, height: options.resizeHeight }),
    // Scaling closes the whole picture at its end. Without this method that would throw, and the
    // load would count as failed.
    close() {},
  }));
});
afterEach(() => vi.unstubAllGlobals());

test('a picture is scaled down to what a texture holds, renewed when it is overwritten, and tried again', async () => {
  await startLiveReports();
  const fetched: string[] = [];
  // The stub reads this at each request, so the test can change the answer midway.
  let status = 200;
  vi.stubGlobal('fetch', async (url: string) => {
    fetched.push(url);
    return new Response('picture', { status });
  });
  // The scale is 2048 / 8000 = 0.256, which turns the height of 4000 into 1024.
  limitPictureSide(2048);
  const find = () => findDevicePicture(A, PICTURE);

  expect(find()).toEqual({ bitmap: undefined, isMissing: false });
  await expect.poll(() => find().bitmap).toMatchObject({ width: 2048, height: 1024 });
  // Polling asks many times, but a running load and an arrived picture both hold back another
  // request.
  expect(fetched).toEqual([findPictureUrl(A, PICTURE)]);

  status = 404;
  // The import time changes the address, so the next call sees a different one and loads again.
  notePictureImport(A, PICTURE);
  // This call starts the failing load and still gives the old picture. Holding it here also keeps
  // it from being freed, as the entry refers to it only weakly.
  const shown = find().bitmap;
  await expect.poll(find).toEqual({ bitmap: shown, isMissing: true });
  expect(fetched).toEqual([expect.any(String), expect.stringContaining(`tempid=${PICTURE}_`)]);

  status = 200;
  // The failure is already counted by now, so a higher number means that the retry is due.
  const revision = pictureRevisionAtom.get();
  await expect.poll(() => pictureRevisionAtom.get()).toBeGreaterThan(revision);
  await expect.poll(find).toMatchObject({ isMissing: false });
  expect(find().bitmap).not.toBe(shown);
});

test('a device cannot have the page give a command where it is to fetch a picture', async () => {
  await startLiveReports();
  const fetched = vi.fn(async (_: string) => new Response('picture'));
  vi.stubGlobal('fetch', fetched);
  const url = '/vesko/v1/vexhub/correction/screen/coefficient?param={"path":"/home/show.vprj"}';
  // Only the second path is replaced, since that is the one the address is built from.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.pictureList, (list = []) =>
    list.map((picture) => ({ ...picture, path: [picture.path[0], { ...picture.path[1], url }] })),
  );
  await expect.poll(() => findDevicePicture(A, PICTURE).isMissing).toBe(true);
  expect(fetched).not.toHaveBeenCalled();
});

test('a device that is silent does not hold up the pictures of another', async () => {
  await startLiveReports();
  const ofSilent = readDevicePictureList(A).map(({ pictureId }) => pictureId);
  const silent = ofSilent.map((pictureId) => findPictureUrl(A, pictureId));
  vi.stubGlobal('fetch', (url: string) =>
    silent.includes(url) ? new Promise(() => {}) : Promise.resolve(new Response('picture')),
  );
  // These downloads never end and keep their slots. Slots belong to one device, and the shared
  // decoding slots are taken only after a file has arrived.
  for (const pictureId of ofSilent) findDevicePicture(A, pictureId);
  await expect.poll(() => findDevicePicture(B, PICTURE).bitmap).toBeDefined();
});

test('the pictures of a backup get new addresses, since their paths may be those of the old ones', async () => {
  const { service } = await startLiveReports();
  const before = findPictureUrl(A, PICTURE);
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  // The address may be absent for a while or still be the old one, so the poll waits until it is
  // neither.
  await expect.poll(() => [undefined, before].includes(findPictureUrl(A, PICTURE))).toBe(false);
});
