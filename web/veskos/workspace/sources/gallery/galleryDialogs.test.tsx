/*
 * Checks how the gallery's dialogs behave when the device, another client or the page changes
 * around them. Each test starts a live console with a service behind it, draws the dialogs or
 * their host, and acts through the buttons in the page. Results arrive later, so the tests poll
 * for them and then look at the service, the stores or the onClose spy. Changes from outside come
 * through the console's other client or are caused in the service.
 */
import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A, B } from '../../../../../tests/support/showBench';
import { removeDevicesFromProject } from '../../../device/project/projectActions';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerSourceTabLabel, LayerSourceType, PictureType } from '../../../foundation/enums/source';
import { LocaleId } from '../../../foundation/messages/localeId';
import { readDeviceBaseInfo, readDevicePictureList } from '../../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { findPicturesInUse } from '../../../layers/gallery/deletePictures';
import { selectPictures, useGalleryStore } from '../../../layers/gallery/galleryStore';
import { SourceDialogHost } from '../SourceDialogHost';
import { DeviceGallery } from './DeviceGallery';
import { GalleryDialogs } from './galleryDialogs';

// The tests look things up in the whole document, where a dialog left by the test before would be
// found as well.
afterEach(cleanup);

test('a background that only another screen shows can be deleted once the question has said so', async () => {
  const { service, other, device } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const picture = readDevicePictureList(A).find(({ pictureId }) => pictureId === 1) ?? expect.unreachable();
  // Finds a background layer of screen 2 in PGM. Should the bench lose it, the test fails here
  // rather than later with an unclear message.
  const { layerId } =
    device(A).layerList.find(
      ({ layerIdObj: { type, attachScreenId, sceneType } }) =>
        type === LayerTypeBit.bkg && attachScreenId === 2 && sceneType === RegionFlag.PGM,
    ) ?? expect.unreachable();
  const source = { general: { sourceId: 1, sourceType: LayerSourceType.BKG } };
  // The other client puts picture 1 on that layer and then switches the layer on, so this console
  // has to learn of the use from outside.
  other('PUT layers/source', { sn: A, body: [{ layerId, source }] });
  other('PUT layers/switch', { sn: A, body: [{ layerId, enable: 1 }] });
  // Waits until the use has reached this console. A question drawn earlier could be about a
  // picture that seems to be free.
  await expect.poll(() => findPicturesInUse(A, [1])).toMatchObject({ isUsed: true });

  const onClose = vi.fn();
  const dialog = { kind: 'delete', pictures: [picture] } as const;
  render(<GalleryDialogs sn={A} kind={PictureType.BKG} dialog={dialog} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  const yes = await screen.findByRole('button', { name: 'Yes' });
  // The button also shows as loading while an action runs, so being enabled is not enough.
  const isReady = () => !yes.matches('[disabled], .ant-btn-loading');
  const readQuestion = () => document.querySelector('.delete-question')?.textContent;
  await expect.poll(isReady).toBe(true);
  // The first question does not yet mention Left wing, so the text found after the click must come
  // from the second one.
  expect(readQuestion()).not.toContain('Left wing');
  fireEvent.click(yes);
  await expect.poll(readQuestion).toContain('Left wing');
  // The first yes has only changed the question: the picture is still in the service.
  expect(service.state.devices[A]?.pictureList).toContainEqual(expect.objectContaining({ pictureId: 1 }));
  // The button has to be ready again, or the second click would be lost on a loading one.
  await expect.poll(isReady).toBe(true);
  fireEvent.click(yes);
  await expect.poll(() => onClose).toHaveBeenCalled();
  expect(service.state.devices[A]?.pictureList).not.toContainEqual(expect.objectContaining({ pictureId: 1 }));
});

test('a dialog stays when the gallery goes from which it was opened, as another screen is chosen', async () => {
  await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  // Host and gallery are keyed siblings, so drawing the list again without the gallery removes
  // that one and keeps the host mounted.
  const host = <SourceDialogHost key="host" />;
  const gallery = <DeviceGallery key="gallery" sn={A} search="" tab={LayerSourceTabLabel.Bkg} />;
  const { rerender } = render([host, gallery], { wrapper: PageLanguageProvider });
  fireEvent.click(document.querySelector('button:has(.lucide-camera)') ?? expect.unreachable());
  const findDialog = () => document.querySelector('.action-dialog');
  await expect.poll(findDialog).not.toBeNull();
  // Holds the element itself. The comparison at the end would fail for a dialog that was closed
  // and drawn again, even with equal content.
  const dialog = findDialog();
  rerender([host]);
  expect(findDialog()).toBe(dialog);
});

// Each row gives the end of the test's name, the device that the selection is on, and what should
// be left of the selection after a deletion on A.
test.each([
  ['ends the selection from which it came', A, undefined],
  ['leaves alone what is selected on another device', B, expect.objectContaining({ sn: B })],
])('a deletion %s', async (_, selectedSn, left) => {
  await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  // An unused picture is taken, so that one yes is enough.
  const picture = readDevicePictureList(A).find(({ used }) => !used) ?? expect.unreachable();
  const kind = picture.pictureObj.type;
  // The same picture id is selected in both cases, so the device alone makes the difference: a
  // deletion that compared ids without it would also clear the selection on B.
  selectPictures({ sn: selectedSn, pictureType: PictureType.BKG, selectPictureIds: [picture.pictureId] });
  const onClose = vi.fn();
  const dialog = { kind: 'delete', pictures: [picture] } as const;
  const { findByRole } = render(<GalleryDialogs sn={A} kind={kind} dialog={dialog} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  const yes = await findByRole('button', { name: 'Yes' });
  await expect.poll(() => yes.hasAttribute('disabled')).toBe(false);
  fireEvent.click(yes);
  await expect.poll(() => onClose).toHaveBeenCalled();
  // Read after onClose, when the deletion is through. In the first case the selection is gone
  // altogether, not merely empty.
  expect(useGalleryStore.getState().selection).toEqual(left);
});

test('a question that comes again after a device has kept some pictures is about those alone', async () => {
  const { service } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  // Two unused backgrounds: one that will go and one that the device will keep.
  const pictures = readDevicePictureList(A)
    .filter(({ used, pictureObj: { type } }) => !used && type === PictureType.BKG)
    .slice(0, 2);
  const [gone, kept] = pictures;
  // Fails if the bench has fewer than two, and tells the compiler that both are there.
  if (!gone || !kept) expect.unreachable();
  // Has to be set up before the yes, since it decides how the service answers the deletion.
  service.cause(A, 'pictureKept', { pictureId: kept.pictureId });
  const dialog = { kind: 'delete', pictures } as const;
  render(<GalleryDialogs {...{ sn: A, kind: PictureType.BKG, dialog, onClose() {} }} />, {
    wrapper: PageLanguageProvider,
  });
  const yes = await screen.findByRole('button', { name: 'Yes' });
  await expect.poll(() => yes.hasAttribute('disabled')).toBe(false);
  const readNames = () => document.querySelector('.action-dialog strong')?.textContent;
  // The names stand in the order of the list, joined by a comma; afterwards the same element must
  // hold the kept one alone.
  expect(readNames()).toBe(`${gone.general.name}, ${kept.general.name}`);
  fireEvent.click(yes);
  await expect.poll(readNames).toBe(kept.general.name);
});

test('a picture that somebody else renames keeps that name when its rename dialog is confirmed with nothing typed', async () => {
  const { other } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  // Reads the store anew at each call, unlike the picture below, which stays as it was when the
  // dialog opened.
  const readPicture = () => readDevicePictureList(A)[0] ?? expect.unreachable();
  const picture = readPicture();
  const onClose = vi.fn();
  const dialog = { kind: 'rename', picture } as const;
  render(<GalleryDialogs sn={A} kind={picture.pictureObj.type} dialog={dialog} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  // The dialog still holds the picture under its old name. If confirming sent that name back, the
  // other client's change would be undone.
  other('PUT picture/general', { sn: A, body: { pictureId: picture.pictureId, name: 'Sponsors' } });
  // The new name must have arrived before the click, or the test would not show the case it is
  // about.
  await expect.poll(() => readPicture().general.name).toBe('Sponsors');
  fireEvent.click(document.querySelector('.action-dialog .ant-btn-primary') ?? expect.unreachable());
  await expect.poll(() => onClose).toHaveBeenCalled();
  expect(readPicture().general.name).toBe('Sponsors');
});

type Console = Awaited<ReturnType<typeof startLiveConsole>>;

// Each row names a dialog, the event in words, and the function that brings it about. The second
// function needs nothing from the console and ignores the argument.
test.each([
  [
    'rename',
    'a backup replaces its pictures',
    ({ service }: Console) => service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore }),
  ],
  ['capture', 'its device leaves the project', () => removeDevicesFromProject([A, B])],
] as const)('a question of the gallery, to %s, is withdrawn when %s', async (kind, _, change) => {
  const live = await startLiveConsole();
  // The default is evaluated only if the list is empty, and then fails the test.
  const [picture = expect.unreachable()] = readDevicePictureList(A);
  const onClose = vi.fn();
  const dialog = { kind, picture };
  render(<GalleryDialogs sn={A} kind={picture.pictureObj.type} dialog={dialog} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  // First the same state is caused on B, which must not close a dialog about A.
  live.service.cause(B, 'condition', { status: DeviceBusinessState.isApplyRestore });
  // Without waiting for B's state to arrive, the check that onClose was not called would pass
  // before anything could have happened.
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isApplyRestore);
  expect(onClose).not.toHaveBeenCalled();
  // B is set free again, so that the closing that follows is due to the change under test.
  live.service.cause(B, 'condition', { status: DeviceBusinessState.businessFree });
  await change(live);
  await expect.poll(() => onClose).toHaveBeenCalled();
});
