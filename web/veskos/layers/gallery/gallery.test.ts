import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { encodePng } from '../../../../simulator/model/pictures/imaging/codecs';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { EditorAttrKind } from '../../foundation/enums/editor';
import { LayerSourceType, PictureType, ResourceCategory } from '../../foundation/enums/source';
import { TransferStatus } from '../../foundation/enums/tasks';
import { UploadErrorType as Flaw, PictureTransferMessage as State } from '../../foundation/enums/timing';
import { makeUniqueName } from '../../foundation/ids/makeUniqueName';
import { useAlertStore } from '../../foundation/stores/alerts';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { PictureRecord } from '../../foundation/types/picture';
import { useEditorStore } from '../layerEditorStore';
import { capturePicture, checkCapturePicture } from './capturePicture';
import { findFileFlaw, findSmallFlaw, findUploadFlaw } from './checkPictures';
import { cropGalleryPicture, importDroppedGalleryPictures } from './chooseImport';
import { askToDelete, deletePictures, findPicturesInUse, type PictureUse } from './deletePictures';
import { getGalleryImport, type UploadRecord } from './galleryImportStore';
import { closeCropDialog, useGalleryStore } from './galleryStore';
import { cancelGalleryTransfer, readPictureProgress, runGalleryTransfer } from './galleryTransfers';
import { importPictures } from './importQueue';
import { getPictureLimits } from './pictureLimits';
import { renameGalleryPicture } from './renamePicture';

const { BKG, LOGO, OSD } = PictureType;
const PNG = encodePng({ width: 1, height: 1, pixels: Uint8Array.of(255, 0, 0, 255) }) as Uint8Array<ArrayBuffer>;

const toUpload = (name: string, width = 640, height = 360, type = 'image/png'): UploadRecord => ({
  file: new File([PNG], name, { type }),
  size: { width, height },
});

const PICTURE = { type: 1, pictureObj: { type: BKG }, general: { name: 'Theirs', width: 64, height: 64 } };
/** The import of a picture by another console. */
const THEIRS = {
  fields: { description: JSON.stringify(PICTURE) },
  files: [{ field: 'pictureFile', name: 'a.png', size: PNG.length, md5: '', bytes: PNG }],
};

async function startGallery() {
  const live = await startLiveConsole();
  const readNames = (sn = A) => readDevicePictureList(sn).map(({ general }) => general.name);
  return { ...live, readNames };
}

test('pictures are sent one after another, on each device by itself, and then shown', async () => {
  const { readNames, answer } = await startGallery();
  const imports = [
    importPictures(A, BKG, [toUpload('One.png'), toUpload('Two.png')]),
    importPictures(B, LOGO, [toUpload('One.png', 256, 256)]),
  ];
  await expect.poll(() => getGalleryImport(A)?.percent).toBeGreaterThan(50);
  await Promise.all(imports);
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportSuccess, percent: 100, needImportImages: [] });
  await expect
    .poll(() => [readNames(), readNames(B)].map((names) => names.slice(4)))
    .toEqual([['One', 'Two'], ['One']]);
  const busyRefusals = await Promise.all(answer.mock.results.map(({ value }) => value));
  expect(busyRefusals.filter((reply) => reply?.code !== 0 && /busy/.test(reply?.message))).toEqual([]);
});

test('of two imports that begin while their files are being read, one is refused', async () => {
  const { readNames } = await startGallery();
  vi.stubGlobal('createImageBitmap', async () => ({ width: 640, height: 360, close() {} }));
  onTestFinished(() => void vi.unstubAllGlobals());
  const drop = (name: string) => importDroppedGalleryPictures(A, BKG, [toUpload(name).file]);
  expect(await Promise.all([drop('One.png'), drop('Two.png')])).toEqual([undefined, expect.any(String)]);
  await expect.poll(() => getGalleryImport(A)?.actionState).toBe(State.ImportSuccess);
  await expect.poll(() => readNames().slice(4)).toEqual(['One']);
});

test('no picture is imported while a live background is edited', async () => {
  const { readNames } = await startGallery();
  vi.stubGlobal('createImageBitmap', async () => ({ width: 640, height: 360, close() {} }));
  onTestFinished(() => void vi.unstubAllGlobals());
  const drop = () => importDroppedGalleryPictures(A, BKG, [toUpload('One.png').file]);
  useEditorStore.setState({ curEditorAttr: EditorAttrKind.LiveBKGAttr });
  expect(await drop()).toMatch(/live BKG|实时BKG/);
  useEditorStore.setState({ curEditorAttr: undefined });
  expect(await drop()).toBeUndefined();
  await expect.poll(() => readNames().slice(4)).toEqual(['One']);
});

test('of two pictures that are to be cropped, the one that was chosen last gets the dialog', async () => {
  await startGallery();
  const [first = expect.unreachable(), last = expect.unreachable()] = readDevicePictureList(A);
  let endFirst = () => {};
  const reading = new Promise<void>((resolve) => {
    endFirst = resolve;
  });
  vi.stubGlobal('createImageBitmap', async ({ name }: File) => {
    if (name.startsWith(first.general.name)) await reading;
    return { width: 640, height: 360, close() {} };
  });
  onTestFinished(() => {
    closeCropDialog();
    vi.unstubAllGlobals();
  });
  const cropping = cropGalleryPicture(A, first);
  await cropGalleryPicture(A, last);
  endFirst();
  await cropping;
  expect(useGalleryStore.getState().galleryImgFileList?.imgFileList).toMatchObject([{ pictureId: last.pictureId }]);
});

test.each([
  ['a picture that is to be cropped', (old: PictureRecord) => cropGalleryPicture(A, old)],
  ['dropped files', () => importDroppedGalleryPictures(A, BKG, [toUpload('One.png').file])],
])('%s: a backup that replaces the gallery ends what is still being read for it', async (_, begin) => {
  const { service } = await startGallery();
  const become = async (status: DeviceBusinessState) => {
    service.cause(A, 'condition', { status });
    await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(status);
  };
  let endReading = () => {};
  const reading = new Promise<void>((resolve) => {
    endReading = resolve;
  });
  const read = vi.fn(async () => {
    await reading;
    return { width: 640, height: 360, close() {} };
  });
  vi.stubGlobal('createImageBitmap', read);
  onTestFinished(() => {
    closeCropDialog();
    vi.unstubAllGlobals();
  });
  const work = begin(readDevicePictureList(A)[0] ?? expect.unreachable());
  await expect.poll(() => read).toHaveBeenCalled();
  await become(DeviceBusinessState.isApplyRestore);
  await become(DeviceBusinessState.businessFree);
  endReading();
  await work;
  expect([useGalleryStore.getState().galleryImgFileList, getGalleryImport(A)]).toEqual([undefined, undefined]);
});

test('an import waits for a busy device, and a cancel leaves nothing behind', async () => {
  const { service, readNames, readSent } = await startGallery();
  service.cause(A, 'condition', { status: DeviceBusinessState.isBusy });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.isBusy);
  const importing = importPictures(A, BKG, [toUpload('One.png'), toUpload('Two.png')]);
  await importPictures(B, LOGO, [toUpload('One.png', 256, 256)]);
  expect(readSent('PUT picture/import')).toHaveLength(1);
  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(() => getGalleryImport(A)?.percent).toBeGreaterThanOrEqual(15);
  cancelGalleryTransfer(A);
  await importing;
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportCancel, needImportImages: [{}, {}] });
  await expect.poll(() => readSent('DELETE picture')).toEqual([{ pictureIds: [5] }]);

  await importPictures(A, BKG, [toUpload('Three.png')]);
  await expect.poll(() => readNames().slice(4)).toEqual(['Three']);
});

test('a picture that waits for a busy device does not reach the project that replaces its own', async () => {
  const { service, readSent } = await startGallery();
  const become = async (status: DeviceBusinessState) => {
    service.cause(A, 'condition', { status });
    await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(status);
  };
  await become(DeviceBusinessState.isBusy);
  const importing = importPictures(A, BKG, [toUpload('One.png')]);
  await become(DeviceBusinessState.isApplyRestore);
  await become(DeviceBusinessState.businessFree);
  await importing;
  expect([readSent('PUT picture/import'), getGalleryImport(A)]).toEqual([[], undefined]);
});

test('a cancel leaves alone the picture of another console behind which the import waits', async () => {
  const { readNames, readSent, other } = await startGallery();
  other('PUT picture/import', { sn: A, form: THEIRS });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.inTheCaptureOrSaveImage);
  const importing = importPictures(A, BKG, [toUpload('Ours.png')]);
  await expect.poll(() => readPictureProgress(A)?.percent).toBeGreaterThan(30);
  expect(getGalleryImport(A)?.percent).toBe(0);
  cancelGalleryTransfer(A);
  await importing;
  await expect.poll(() => readNames().slice(4)).toEqual(['Theirs']);
  expect(readSent('DELETE picture')).toEqual([]);
});

test('a cancel leaves alone a picture of another console that has come before', async () => {
  const { service, readNames, readSent, other } = await startGallery();
  service.faults.add({ kind: 'delay', endpoint: 'PUT picture/import', delayMs: 1200, times: 1 });
  const importing = importPictures(A, BKG, [toUpload('Ours.png')]);
  await expect.poll(() => readSent('PUT picture/import')).toHaveLength(1);
  other('PUT picture/import', { sn: A, form: THEIRS });
  await expect.poll(() => readPictureProgress(A)?.percent).toBeGreaterThan(30);
  cancelGalleryTransfer(A);
  await importing;
  await expect.poll(() => readNames().slice(4)).toContain('Theirs');
  expect(readSent('DELETE picture')).toEqual([]);
});

test('a cancel leaves alone an earlier picture whose end was not reported', async () => {
  const { service, readSent } = await startGallery();
  await importPictures(A, BKG, [toUpload('One.png')]);
  const tellLate = () =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.pictureProgress, (old) => {
      return old && { ...old, status: TransferStatus.ongoing, percent: 66 };
    });
  service.faults.add({ kind: 'delay', endpoint: 'PUT picture/import', delayMs: 500, times: 1 });
  const importing = importPictures(A, BKG, [toUpload('Two.png')]);
  await expect.poll(() => readSent('PUT picture/import')).toHaveLength(2);
  tellLate();
  cancelGalleryTransfer(A);
  await importing;
  expect(readSent('DELETE picture')).toEqual([]);
});

test('a cancelled overwrite does not delete the picture', async () => {
  const { readNames, readSent } = await startGallery();
  const importing = importPictures(A, BKG, [{ ...toUpload('New.png'), pictureId: 1 }]);
  await expect.poll(() => getGalleryImport(A)?.percent).toBeGreaterThan(30);
  cancelGalleryTransfer(A);
  await importing;
  await expect.poll(readNames).toEqual(['New', 'Aurora', 'Emblem', 'Lower third']);
  expect(readSent('DELETE picture')).toEqual([]);
});

test('an import that fails says how many pictures are missing, and the next one works', async () => {
  const { service, readNames } = await startGallery();
  const importing = importPictures(A, BKG, [toUpload('One.png'), toUpload('Two.png'), toUpload('Three.png')]);
  await expect.poll(() => getGalleryImport(A)?.uploadedImages).toHaveLength(1);
  await expect.poll(() => service.state.devices[A]?.incomingPictureId).toBeDefined();
  service.cause(A, 'pictureTransferFailure', {});
  await importing;
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportInterrupt });
  expect(getGalleryImport(A)?.needImportImages).toHaveLength(2);

  await importPictures(A, BKG, [toUpload('Two.png')]);
  await expect.poll(() => readNames().slice(4)).toEqual(['One', 'Two']);
});

test('an import that fails after its last byte can still be closed', async () => {
  const { service } = await startGallery();
  const importing = importPictures(A, BKG, [toUpload('One.png')]);
  await expect.poll(() => readPictureProgress(A)?.status).toBe(TransferStatus.ongoing);
  deviceManager.changeDeviceSection(A, DeviceStoreKey.pictureProgress, (old) => old && { ...old, percent: 100 });
  service.cause(A, 'pictureTransferFailure', {});
  await importing;
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportInterrupt, percent: 99 });
});

test('an import that loses its device ends, and works again afterwards', async () => {
  const { service, readNames } = await startGallery();
  const importing = importPictures(A, BKG, [toUpload('One.png'), toUpload('Two.png')]);
  await expect.poll(() => getGalleryImport(A)?.percent).toBeGreaterThan(10);
  service.cause(A, 'condition', { online: 0 });
  await importing;
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportInterrupt });
  expect(getGalleryImport(A)?.needImportImages).toHaveLength(2);

  service.cause(A, 'condition', { online: 1 });
  await expect.poll(() => readDeviceBaseInfo(A)?.online).toBe(1);
  await importPictures(A, BKG, [toUpload('Three.png')]);
  await expect.poll(readNames).toContain('Three');
});

test('a device that has become busy meanwhile is named in an alert', async () => {
  const { service } = await startGallery();
  service.faults.add({ kind: 'refusal', endpoint: 'PUT picture/import', code: 8257, message: 'device busy-33 [14]' });
  await importPictures(A, BKG, [toUpload('One.png')]);
  expect(useAlertStore.getState().alertList[0]?.data.message).toMatch(/busy and image importing/);
});

test('pictures are checked against the limits of their device', async () => {
  const { service } = await startGallery();
  const [one, other] = [toUpload('One.png'), toUpload('Other.png')];
  expect(findFileFlaw([one, toUpload('Text.png', 0, 0, 'text/plain')])).toBe(Flaw.damagedErrors);
  expect(findFileFlaw([toUpload('Moving.gif', 1, 1, 'image/gif')])).toBe(Flaw.typeError);
  for (const name of ['.png', '  .png']) expect(findFileFlaw([toUpload(name)])).toBe(Flaw.nameEmpty);

  expect(findUploadFlaw(A, BKG, [one, other])).toBeUndefined();
  expect(findUploadFlaw(A, BKG, [toUpload('Wide.png', 3841, 100)])).toBe(Flaw.overSize);
  expect(findUploadFlaw(A, BKG, [one, toUpload('Low.png', 100, 63)])).toBe(Flaw.lessSizes);
  // A crop would leave the picture as low as it is.
  expect(findSmallFlaw([toUpload('Flat.png', 5000, 63)], getPictureLimits(A, BKG))).toBe(Flaw.lessSize);
  expect(findUploadFlaw(A, OSD, [toUpload('Long.png', 3841, 1080)])).toBe(Flaw.overProductSize);
  expect(findUploadFlaw(A, LOGO, Array(16).fill(toUpload('Logo.png', 256, 256)))).toBe(Flaw.maxNumberError);
  expect(getPictureLimits(A, BKG)).toMatchObject({ maxWidth: 3840, minHeight: 64, alignmentWidth: 16 });

  service.cause(A, 'littlePictureSpace', { freeMB: 1 });
  await importPictures(A, BKG, [toUpload('Small.png', 64, 64)]);
  await expect.poll(() => findUploadFlaw(A, BKG, [toUpload('Large.png', 1920, 1080)])).toBe(Flaw.capacityNotEnough);
  expect(checkCapturePicture({ sn: A, screenId: 2 })).toMatch(/\(1 MB available\)|\(0 MB available\)/);
});

test('a capture is shown until the picture is there, and one that fails says so, but not one that is cancelled', async () => {
  const { service, readNames, toasts } = await startGallery();
  expect(await capturePicture({ sn: A, screenId: 2 }, 'Still')).toBeUndefined();
  expect(getGalleryImport(A)?.actionState).toBe(State.SavePicture);
  await expect.poll(() => getGalleryImport(A)?.actionState).toBe(State.SaveSuccess);
  await expect.poll(readNames).toContain('Still');

  await capturePicture({ sn: A, screenId: 2 }, 'Lost');
  service.cause(A, 'pictureTransferFailure', {});
  await expect.poll(() => getGalleryImport(A)).toMatchObject({ actionState: State.ImportFail, galleryError: /failed/ });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.businessFree);

  toasts.length = 0;
  await capturePicture({ sn: A, screenId: 2 }, 'Unwanted');
  cancelGalleryTransfer(A);
  await expect.poll(() => service.state.devices[A]?.baseInfo.status).toBe(DeviceBusinessState.businessFree);
  expect(toasts).toEqual([]);
});

test('a picture that never reached its device is not taken for that of another console', async () => {
  const { service, readSent, other } = await startGallery();
  service.faults.add({ kind: 'disconnect', endpoint: 'PUT picture/import', times: 1 });
  const importing = importPictures(A, BKG, [toUpload('Ours.png', 64, 64)]);
  await expect.poll(() => readSent('PUT picture/import')).toHaveLength(1);
  other('PUT picture/import', { sn: A, form: THEIRS });
  await importing;
  expect(getGalleryImport(A)).toMatchObject({ actionState: State.ImportInterrupt, needImportImages: [{}] });
});

test('while a device gives out pictures, nothing else is begun that would hide how that ends', async () => {
  await startGallery();
  const exporting = runGalleryTransfer(A, { importType: BKG, actionState: State.Exporting }, () =>
    setTimeout(100, State.ExportSuccess),
  );
  expect(checkCapturePicture({ sn: A, screenId: 2 })).toBe('Exporting…');
  await exporting;
  expect(checkCapturePicture({ sn: A, screenId: 2 })).toBeUndefined();
  // The page has not read the gallery yet.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.galleryState, undefined);
  expect(checkCapturePicture({ sn: A, screenId: 2 })).toMatch(/^Initializing gallery/);
});

test('a picture in use is deleted only after the question that says so, and a kept one is told', async () => {
  const { service, other, readNames } = await startGallery();
  const showBackground = (screenId: number, sceneType: RegionFlag) => {
    const layer = service.state.devices[A]?.layerList.find(
      ({ layerIdObj: { type, attachScreenId, sceneType: region } }) =>
        type === LayerTypeBit.bkg && attachScreenId === screenId && region === sceneType,
    );
    const layerId = layer?.layerId ?? -1;
    const source = { general: { sourceId: 1, sourceType: LayerSourceType.BKG } };
    other('PUT layers/source', { sn: A, body: [{ layerId, source }] });
    other('PUT layers/switch', { sn: A, body: [{ layerId, enable: 1 }] });
  };
  const ask = async () => askToDelete(A, BKG, 1, (await findPicturesInUse(A, [1])) as PictureUse);
  const isNotAsked = await ask();
  expect(isNotAsked).toMatchObject({ saysUse: false });

  // The activated screen does not show the picture, so nobody was told of its use.
  showBackground(2, RegionFlag.PGM);
  await expect.poll(async () => (await findPicturesInUse(A, [1])) as PictureUse).toMatchObject({ isUsed: true });
  expect(await deletePictures(A, [1], await ask())).toMatch(/Nothing was deleted/);

  showBackground(1, RegionFlag.PVW);
  await expect.poll(ask).toMatchObject({ saysUse: true, text: expect.stringContaining('Main,Left wing') });
  service.cause(A, 'pictureKept', { pictureId: 1 });
  expect(await deletePictures(A, [1], await ask())).toBe('1 image(s) could not be deleted from the device.');
  service.cause(A, 'pictureKept', { pictureId: 99 });
  expect(await deletePictures(A, [1], await ask())).toBeUndefined();
  await expect.poll(readNames).toEqual(['Aurora', 'Emblem', 'Lower third']);
});

test('a picture in a live background that is shown counts as in use', async () => {
  const { service, other } = await startGallery();
  const device = service.state.devices[A] ?? expect.unreachable();
  const [item] = device.liveBkgSourceList;
  const layer = device.layerList.find(
    ({ layerIdObj }) => layerIdObj.type === LayerTypeBit.bkg && layerIdObj.screenGuid === item?.screenGuid,
  );
  if (!item || !layer) throw new Error('The seed has no live background.');
  const isUsed = async () => ((await findPicturesInUse(A, [1])) as PictureUse).isUsed;
  const part = { id: 1, type: LayerSourceType.BKG, outputId: 102 };
  const sourceList = [{ ...part, primary: { sourceId: part.id, sourceType: part.type } }];
  other('POST interface/live-bkg/update', { sn: A, body: [{ ...item, sourceList }] });
  expect(await isUsed()).toBe(false);
  const source = { general: { sourceId: item.id, sourceType: LayerSourceType.liveBKG } };
  other('PUT layers/source', { sn: A, body: [{ layerId: layer.layerId, source }] });
  other('PUT layers/switch', { sn: A, body: [{ layerId: layer.layerId, enable: 1 }] });
  await expect.poll(isUsed).toBe(true);
});

test('no two pictures get the same name, but a picture and a layer may', async () => {
  const { readNames, answer } = await startGallery();
  expect(await renameGalleryPicture(A, 1, 'Aurora')).toMatch(/already exists/);
  const layer = { type: ResourceCategory.layerType, id: 7, name: 'Dawn' };
  answer.mockResolvedValueOnce({ reply: { code: 0, message: '', data: [{ useList: [layer] }] } });
  expect(await renameGalleryPicture(A, 1, 'Dawn')).toBeUndefined();
  await expect.poll(readNames).toContain('Dawn');
  expect(makeUniqueName([{ name: 'Still-1' }, { name: 'still-3' }], 'Still')).toBe('Still-2');
});
