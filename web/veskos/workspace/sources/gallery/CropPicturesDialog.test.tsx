import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { deviceManager } from '../../../device/core/DeviceManager';
import { PictureType } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { importCroppedPictures } from '../../../layers/gallery/chooseImport';
import { buildCropRecords } from '../../../layers/gallery/cropRecords';
import { getGalleryImport } from '../../../layers/gallery/galleryImportStore';
import { openCropDialog } from '../../../layers/gallery/galleryStore';
import { getPictureLimits } from '../../../layers/gallery/pictureLimits';
import { CropDialogHost } from './CropPicturesDialog';

afterEach(cleanup);

test('pictures are not sent once the gallery has been filled meanwhile, and the dialog says so until there is room', async () => {
  await startLiveConsole();
  const upload = {
    file: new File(['picture'], 'Wall.png', { type: 'image/png' }),
    size: { width: 5000, height: 2000 },
  };
  const batch = {
    sn: A,
    pictureType: PictureType.BKG,
    imgFileList: buildCropRecords([upload], getPictureLimits(A, PictureType.BKG)),
  };
  openCropDialog(batch);
  render(<CropDialogHost />);
  const readObstacle = () => document.querySelector('[role=alert]')?.textContent;
  expect(readObstacle()).toBeUndefined();

  const leave = (freeCapacity: number) =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.pictureCapacity, (old) => old && { ...old, freeCapacity });
  leave(3);
  await expect.poll(readObstacle).toContain('3');
  expect(importCroppedPictures(batch)).toBe(readObstacle());
  expect(getGalleryImport(A)).toBeUndefined();
  leave(300);
  await expect.poll(readObstacle).toBeUndefined();
});

test('each height can be had for a picture that is scaled, also for one that is much higher than wide', async () => {
  await startLiveConsole();
  const upload = {
    file: new File(['picture'], 'Tower.png', { type: 'image/png' }),
    size: { width: 1000, height: 9000 },
  };
  openCropDialog({
    sn: A,
    pictureType: PictureType.BKG,
    imgFileList: buildCropRecords([upload], getPictureLimits(A, PictureType.BKG)),
  });
  const page = render(<CropDialogHost />);
  fireEvent.click(page.getAllByRole('tab')[1] as Element);
  const setHeight = (height: number) => {
    const [, field = expect.unreachable()] = page.getAllByRole('spinbutton');
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value: String(height) } });
    fireEvent.blur(field);
  };
  for (const height of [2000, 2001]) {
    setHeight(height);
    expect(document.querySelector('.crop-pictures li')?.textContent).toContain(`→ 222 × ${height}`);
  }
});
