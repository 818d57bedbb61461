/*
 * Tests both ways in which pictures leave the gallery: the browser keeps a file, or the desktop
 * shell writes it. The first test captures each file at the point where the page would make an
 * address for it. The other two share `beginExport`, whose shell never answers, so that an export
 * can only end by a cancel or by the loss of its device. Results are read from the gallery state
 * of the device, where a failure leaves its text.
 */
import { unzipSync } from 'fflate';
import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { forgetDeviceToken } from '../../device/core/accessToken';
import { PictureType } from '../../foundation/enums/source';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { downloadPicturesInPage, exportGalleryPictures } from './exportPictures';
import { getGalleryImport } from './galleryImportStore';
import { cancelGalleryTransfer, runGalleryTransfer } from './galleryTransfers';

test('without the shell the browser keeps one picture or an archive, and nothing when a picture is missing', async () => {
  const { service } = await startLiveConsole();
  const saved: File[] = [];
  // `saveInBrowser` needs no more of the link than an object that takes properties and has a
  // `click`.
  vi.stubGlobal('document', { createElement: () => ({ click() {} }) });
  // `push` returns the new length, so the addresses are `blob:1`, `blob:2` and so on, and the
  // files stay readable in `saved`.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${saved.push(file as File)}`);
  const download = async (count: number) => {
    const pictures = readDevicePictureList(A).slice(0, count);
    await runGalleryTransfer(A, { importType: PictureType.BKG, actionState: State.Exporting }, (signal) =>
      downloadPicturesInPage(A, pictures, signal),
    );
    return getGalleryImport(A);
  };

  expect(await download(1)).toMatchObject({ actionState: State.ExportSuccess });
  expect(saved[0]?.name).toBe('Dusk.bmp');
  await download(2);
  expect(saved[1]?.name).toMatch(/^images_\d+\.zip$/);
  const archive = unzipSync(new Uint8Array((await saved[1]?.arrayBuffer()) ?? new ArrayBuffer()));
  // Sorted because the entries follow the order in which the replies arrive.
  expect(Object.keys(archive).sort()).toEqual(['Aurora.bmp', 'Dusk.bmp']);

  service.faults.add({ kind: 'refusal', endpoint: 'GET picture/export', code: 1, message: 'no' });
  // The pictures are requested together, so either name may be the missing one.
  expect(await download(2)).toMatchObject({ galleryError: expect.stringMatching(/Dusk|Aurora/) });
  // Still the two files from before: a picture that did arrive is not saved without the other.
  expect(saved).toHaveLength(2);
});

const exportPath = '/disk/look.bmp';

/** Begins an export by a shell whose device does not answer. */
async function beginExport() {
  const { service } = await startLiveConsole();
  const desktopBridge = {
    saveFile: async () => ({ code: 0, data: { filePath: exportPath } }),
    savePictureFile: vi.fn(() => new Promise(() => {})),
    handleGalleryExportCancel: vi.fn(),
  };
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));
  // Without a remembered token the export has to obtain one, and the pattern below accepts only a
  // token that is not empty.
  forgetDeviceToken(A);
  await exportGalleryPictures(A, readDevicePictureList(A).slice(0, 1), () => {});
  const exportData = expect.objectContaining({ token: expect.stringMatching(/./) });
  // `exportGalleryPictures` returns once the export has begun. The shell is called later, after
  // the token has come, hence the poll.
  await expect.poll(() => desktopBridge.savePictureFile.mock.lastCall).toEqual([{ exportPath, exportData }]);
  return { service, desktopBridge };
}

test('the shell gets a valid token for an export, and a cancel names only that export', async () => {
  const { desktopBridge } = await beginExport();
  cancelGalleryTransfer(A);
  // The abort listener runs within the cancel, so no wait is needed. The comparison also proves
  // that the shell is told just once.
  expect(desktopBridge.handleGalleryExportCancel.mock.calls).toEqual([[exportPath]]);
});

test('an export ends when its device is unplugged', async () => {
  const { service, desktopBridge } = await beginExport();
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => getGalleryImport(A)).toMatchObject({ galleryError: expect.stringMatching(/./) });
  // No cancel was asked for here. The call comes from the branch for a missing answer.
  expect(desktopBridge.handleGalleryExportCancel.mock.calls).toEqual([[exportPath]]);
});
