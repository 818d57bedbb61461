import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A, B } from '../../../../../tests/support/showBench';
import { removeDevicesFromProject } from '../../../device/project/projectActions';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { PictureType } from '../../../foundation/enums/source';
import { LocaleId } from '../../../foundation/messages/localeId';
import { readDeviceBaseInfo, readDevicePictureList } from '../../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { selectPictures, useGalleryStore } from '../../../layers/gallery/galleryStore';
import { GalleryDialogs } from './galleryDialogs';

type Console = Awaited<ReturnType<typeof startLiveConsole>>;

afterEach(cleanup);

test.each([
  ['ends the selection from which it came', A, undefined],
  ['leaves alone what is selected on another device', B, expect.objectContaining({ sn: B })],
])('a deletion %s', async (_, selectedSn, left) => {
  await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const picture = readDevicePictureList(A).find(({ used }) => !used) ?? expect.unreachable();
  const kind = picture.pictureObj.type;
  selectPictures({ sn: selectedSn, pictureType: PictureType.BKG, selectPictureIds: [picture.pictureId] });
  const onClose = vi.fn();
  const dialog = { kind: 'delete', pictures: [picture] } as const;
  const { findByRole } = render(<GalleryDialogs {...{ sn: A, kind, dialog, onClose }} />, {
    wrapper: PageLanguageProvider,
  });
  const yes = await findByRole('button', { name: 'Yes' });
  await expect.poll(() => yes.hasAttribute('disabled')).toBe(false);
  fireEvent.click(yes);
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(useGalleryStore.getState().selection).toEqual(left);
});

test.each([
  [
    'a backup replaces its pictures',
    ({ service }: Console) => service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore }),
  ],
  ['its device leaves the project', () => removeDevicesFromProject([A, B])],
])('a question about a picture is withdrawn when %s', async (_, change) => {
  const live = await startLiveConsole();
  const [picture = expect.unreachable()] = readDevicePictureList(A);
  const onClose = vi.fn();
  const dialog = { kind: 'rename', picture } as const;
  render(<GalleryDialogs {...{ sn: A, kind: picture.pictureObj.type, dialog, onClose }} />, {
    wrapper: PageLanguageProvider,
  });
  live.service.cause(B, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isApplyRestore);
  expect(onClose).not.toHaveBeenCalled();
  live.service.cause(B, 'condition', { status: DeviceBusinessState.businessFree });
  await change(live);
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
});
