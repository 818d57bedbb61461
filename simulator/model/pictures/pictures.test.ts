/*
 * Drives the simulated gallery through its API and compares replies, reports and stored pictures.
 * `startGallery` wraps a running show with short calls for uploading, deleting, reading and
 * exporting. Time stands still until a test calls `advance`, so a transfer can be looked at,
 * cancelled or broken midway. Faults and odd states come in through `cause`. The first test goes
 * over real HTTP instead, to see the addresses and headers that a browser meets. Fonts and the
 * city search are tested at the end.
 */
import { describe, expect, it } from 'vitest';
import { claimRun, simulate } from '../../../tests/support/isolatedRun';
import { A, B, bodyOf, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { GalleryState, LayerSourceType, PictureType } from '../../../web/veskos/foundation/enums/source';
import { TransferStatus } from '../../../web/veskos/foundation/enums/tasks';
import { isBackground } from '../layers/findLayers';
import { decodePng, encodePng } from './imaging/codecs';
import { CAPTURE, IMPORT } from './transfers';

const { BKG, LOGO, OSD } = PictureType;
const sn = A;

/** Two pixels: red above half-clear blue. */
const PNG = encodePng({ width: 1, height: 2, pixels: Uint8Array.of(255, 0, 0, 255, 0, 0, 255, 128) });

/**
 * Builds the form of one uploaded file, with its size taken from the bytes, so that a cut file is
 * also declared at its cut size.
 */
const formOf = (field: string, name: string, bytes: Uint8Array, fields = {}) => ({
  fields,
  files: [{ field, name, size: bytes.length, md5: '', bytes }],
});

/**
 * What a test changes about an upload. The size is only what the description claims: the two-pixel
 * PNG can pass for a picture of 3840 x 2160, which tests limits without large files.
 */
interface Upload {
  type?: PictureType;
  name?: string;
  width?: number;
  height?: number;
  pictureId?: number;
  bytes?: Uint8Array;
}

function startGallery() {
  const show = startShow();
  const { send, device } = show;
  // Looked up anew at each call, so a test sees the layer as it is after the latest request.
  const background = () => device(sn).layerList.find(isBackground);
  const read = () => send('GET picture/list-detail', { sn }).data;
  return {
    ...show,
    background,
    read,
    names: () => read().list.map(({ general }) => general.name),
    remove: (...pictureIds: number[]) => send('DELETE picture', { sn, body: { pictureIds } }),
    // Goes through the BMP export, so the bytes start with the headers and hold the rows from the
    // bottom up.
    exported: (pictureId: number) =>
      Buffer.from(send('GET picture/export', { sn, query: { pictureId, pictureType: 0, type: 1 } }).data.bytes),
    upload({ type = BKG, name = 'New', width = 64, height = 64, pictureId, bytes = PNG }: Upload = {}) {
      const description = JSON.stringify({
        type: 1,
        pictureObj: { type },
        general: { name, width, height },
        pictureId,
      });
      // The form says `a.png` whatever the bytes are. The text and the GIF below are therefore
      // refused for their content and not for their name.
      return send('PUT picture/import', { sn, form: formOf('pictureFile', 'a.png', bytes, { description }) });
    },
    // Sets the source before it switches the layer, so the layer already has its picture when it
    // is enabled.
    showBackground(sourceId: number, enable: 0 | 1) {
      const layerId = background()?.layerId ?? -1;
      const source = { general: { sourceId, sourceType: LayerSourceType.BKG } };
      send('PUT layers/source', { sn, body: [{ layerId, source }] });
      send('PUT layers/switch', { sn, body: [{ layerId, enable }] });
    },
  };
}

it('serves thumbnails and exports on the address of the device', async () => {
  const run = await claimRun();
  const origin = `http://localhost:${run.ports.page}`;
  const { service } = await simulate(run);
  const { ip, port } = service.state.devices[sn]?.baseInfo ?? {};
  const get = (path: string) => fetch(`http://${ip}:${port}${path}`, { headers: { origin } });
  const { list } = (await (await get('/vesko/v1/picture/list-detail')).json()).data;
  expect(list).toHaveLength(4);

  // The seeded 1920 x 1080 picture is painted with a longest side of 480: the scale is 480 / 1920
  // = 0.25, which gives 480 x 270.
  const thumbnail = await get(`${list[0].path[1].url}?tempid=1_5`);
  expect(thumbnail.headers.get('access-control-allow-origin')).toBe(origin);
  expect(decodePng(new Uint8Array(await thumbnail.arrayBuffer()))).toMatchObject({ width: 480, height: 270 });

  // The export has the full size again, as the small painting is stretched. Width and height stand
  // at bytes 18 and 22, and byte 10 tells where the pixels begin. What remains is four bytes for
  // each pixel.
  const bmp = Buffer.from(await (await get('/vesko/v1/picture/export?pictureId=1&pictureType=0&type=1')).arrayBuffer());
  expect([bmp.readInt32LE(18), bmp.readInt32LE(22), bmp.length - bmp.readUInt32LE(10)]).toEqual([
    1920,
    1080,
    1920 * 1080 * 4,
  ]);
});

describe('an import', () => {
  it('tells its progress, then the picture, and is exported pixel for pixel', () => {
    const { upload, advance, read, exported } = startGallery();
    // The upload itself reports the start and 0 percent. The rest comes only as the time of the
    // import passes.
    const reports = [...upload({ type: OSD, width: 1, height: 2 }).reports, ...advance(IMPORT.durationMs)];
    // The final progress comes before the picture, and the device is free again only after both. A
    // client that waits for the free state thus already has the new picture.
    expect(storyOf(reports)).toEqual([
      'BLOCK_STATUS_TAG 7',
      ...[1, 1, 1, 2].map((status) => `pictureProgressTag ${status}`),
      'pictureImportTag',
      'BLOCK_STATUS_TAG 1',
    ]);
    // The four seeded pictures have the ids 1 to 4, so the first import becomes 5.
    expect(reports.filter(({ tag }) => tag === IMPORT.progressTag).map(({ body }) => body)).toMatchObject(
      [0, 33, 66, 100].map((percent) => ({ pictureId: 5, type: 1, percent })),
    );
    expect(bodyOf(reports, DeviceReportTag.pictureImportTag)).toEqual(read().list[4]);

    const bmp = exported(5);
    expect([bmp.toString('latin1', 0, 2), bmp.readUInt32LE(2)]).toEqual(['BM', bmp.length]);
    // The bottom row comes first and blue leads each pixel: half-clear blue 0, 0, 255, 128 turns
    // into 255, 0, 0, 128, and the red above it into 0, 0, 255, 255.
    expect([...bmp.subarray(bmp.readUInt32LE(10))]).toEqual([255, 0, 0, 128, 0, 0, 255, 255]);
  });

  it('replaces a picture in its place, also on the layers that show it', () => {
    const { upload, advance, names, read, background, showBackground } = startGallery();
    showBackground(1, 1);
    const before = read();
    upload({ pictureId: 1 });
    // The old picture stays in the list until the transfer ends, so a broken replacement loses
    // nothing.
    expect(read()).toEqual(before);
    advance(IMPORT.durationMs);
    expect(names()).toEqual(['New', 'Aurora', 'Emblem', 'Lower third']);
    // The replacement has a new file, and with it a new path.
    expect(read().list[0]?.path).not.toEqual(before.list[0]?.path);
    // The drop of 8 matches the 1920 x 1080 picture that goes, about 7.9 MB at four bytes a pixel.
    // The 64 x 64 one that comes needs only 16 KB.
    expect([before, read()].map(({ pictureCapacity }) => pictureCapacity.usedCapacity)).toEqual([17, 9]);
    expect(background()?.source.general.sourceName).toBe('New');
  });

  // Each row breaks one rule and leaves the rest of the upload valid. The name has 11 characters
  // of three bytes in UTF-8, so 33 bytes. The cut PNG keeps its signature and fails only when it
  // is decoded. Picture 3 is the seeded logo, while an upload is a background unless told
  // otherwise.
  it.each<[string, Upload, RegExp]>([
    ['a text', { bytes: Buffer.from('text') }, /no picture/],
    ['a GIF', { bytes: Buffer.from('GIF89a') }, /PNG, JPEG and BMP/],
    ['half a file', { bytes: PNG.subarray(0, 45) }, /damaged/],
    ['a name of 33 bytes', { name: '图'.repeat(11) }, /32 bytes/],
    ['a large logo', { type: LOGO, width: 513, height: 128 }, /128 to 512/],
    ['a large background', { width: 3840, height: 2161 }, /64 to 2160/],
    ['an OSD picture of too many pixels', { type: OSD, width: 4097, height: 1080 }, /too many pixels/],
    ['an unknown picture to replace', { pictureId: 9 }, /no picture 9/],
    ['a background in place of a logo', { pictureId: 3 }, /another kind/],
  ])('refuses %s', (_, asked, message) => {
    // The empty list of reports matters too: a refused import must not look started to other
    // clients.
    expect(startGallery().upload(asked)).toMatchObject({ message: expect.stringMatching(message), reports: [] });
  });

  // The seeded pictures count as well: 15 logos make 16 with the emblem, and 60 backgrounds bring
  // the gallery from 4 pictures to 64.
  it.each<[Upload, number, string]>([
    [{ width: 3840, height: 2160 }, 15, 'not enough picture capacity'],
    [{ type: LOGO, width: 128, height: 128 }, 15, 'too many logos'],
    [{}, 60, 'too many pictures'],
  ])('of %o finds room %i times, and then only in place of another', (asked, count, message) => {
    const { upload, advance } = startGallery();
    for (let index = 0; index < count; index++) {
      expect(upload(asked).code).toBe(0);
      // Each import has to end before the next, or the device would refuse it as busy.
      advance(IMPORT.durationMs);
    }
    expect(upload(asked).message).toBe(message);
    // Picture 5 is the first one uploaded here, of the same kind and size, so replacing it needs
    // no more room.
    expect(upload({ ...asked, pictureId: 5 }).code).toBe(0);
  });

  it.each([DeviceBusinessState.isCaptureImage, DeviceBusinessState.underUpgrade])(
    'names the busy state %i',
    (status) => {
      const { upload, cause } = startGallery();
      cause(sn, 'condition', { status });
      // The code in the reply is the same for both states. Only the number in brackets tells them
      // apart.
      expect(upload()).toMatchObject({ code: ReplyCode.busy, message: `device busy-33 [${status}]` });
    },
  );

  it.each([TransferStatus.cancelled, TransferStatus.failure])('that ends with status %i leaves nothing', (status) => {
    const { upload, remove, cause, advance, names } = startGallery();
    upload();
    // Picture 5 is still on its way, so deleting it cancels the import.
    const reports = status === TransferStatus.failure ? cause(sn, 'pictureTransferFailure', {}) : remove(5).reports;
    // After the early end, the steps still planned must stay silent: no more progress and no
    // picture, only the free state once the time is over.
    expect(storyOf([...reports, ...advance(IMPORT.durationMs)])).toEqual([
      `pictureProgressTag ${status}`,
      'BLOCK_STATUS_TAG 1',
    ]);
    expect(names()).toHaveLength(4);
  });
});

it('says how little space is left, and takes nothing that needs more', () => {
  const { cause, read, upload } = startGallery();
  cause(sn, 'littlePictureSpace', { freeMB: 6 });
  expect(read().pictureCapacity.freeCapacity).toBe(6);
  // This needs 1920 * 1080 * 4 bytes, about 7.9 MB, and 6 are left. The default upload of 64 x 64
  // fits.
  expect(upload({ width: 1920, height: 1080 }).message).toBe('not enough picture capacity');
  expect(upload().code).toBe(0);
});

it('captures a screen at its size, and no input without a signal', () => {
  const { send, advance, read, device, exported } = startGallery();
  // An input without a signal is known by a width of 0 in its timing.
  const dark = device(sn).interfaceList.find(({ actualThumbTiming }) => !actualThumbTiming.width)?.interfaceId ?? -1;
  expect(send('POST picture/capture', { sn, body: { interfaceId: dark, type: BKG } }).message).toMatch(/no signal/);

  const { reports } = send('POST picture/capture', { sn, body: { screenId: 1, type: BKG, name: 'Still' } });
  expect(storyOf([...reports, ...advance(CAPTURE.durationMs)])).toEqual([
    'BLOCK_STATUS_TAG 14',
    ...[1, 1, 2].map((status) => `snapshotProgressTag ${status}`),
    'pictureImportTag',
    'BLOCK_STATUS_TAG 1',
  ]);
  const { width, height } = device(sn).screenList[0]?.mosaic.window ?? {};
  expect(read().list[4]?.general).toEqual({ name: 'Still', width, height });
  // The headers take 122 bytes, so from byte 1000 on there are only pixels. More than 20 different
  // values among them show that the still is not one flat colour.
  expect(new Set(exported(5).subarray(1000)).size).toBeGreaterThan(20);
});

it('renames a picture, also on its layers, but not to the name of another', () => {
  const { send, background, showBackground } = startGallery();
  showBackground(1, 1);
  const rename = (name: string) => send('PUT picture/general', { sn, body: { pictureId: 1, name } });
  expect(rename('Aurora').message).toBe('name Aurora already exist');
  expect(bodyOf(rename('Dawn').reports, DeviceReportTag.pictureChangeNameTag)).toEqual({ pictureId: 1, name: 'Dawn' });
  expect(background()?.source.general.sourceName).toBe('Dawn');
});

it('empties the layers of a deleted picture, keeps one back when told to, and never gives an id again', () => {
  const { remove, names, upload, cause, background, showBackground } = startGallery();
  showBackground(1, 1);
  cause(sn, 'pictureKept', { pictureId: 1 });
  const { data, reports } = remove(1, 4);
  // The reply lists the pictures that stayed, and the report those that went. The layer keeps its
  // source because picture 1 was held back.
  expect([data, bodyOf(reports, DeviceReportTag.pictureDeleteTag)]).toEqual([[1], [{ pictureId: 4 }]]);
  expect(background()?.source.general.sourceName).toBe('Dusk');

  // Only one picture is kept at a time, so naming picture 2 frees picture 1 for the next deletion.
  cause(sn, 'pictureKept', { pictureId: 2 });
  expect(remove(1).data).toEqual([]);
  expect(names()).toEqual(['Aurora', 'Emblem']);
  expect(background()?.source.general.sourceName).toBe('');
  // The ids 1 and 4 are free by now, but counting goes on from the last id given out.
  expect(bodyOf(upload().reports, IMPORT.progressTag)).toMatchObject({ pictureId: 5 });
});

it('refuses changes and test patterns while a gallery loads, also that of the other device of a screen', () => {
  const { send, cause, upload, remove, showBackground } = startGallery();
  const pattern = () =>
    send('PUT screen/test-pattern', {
      sn,
      headers: { guid: MAIN },
      body: [{ screenId: 1, testPattern: { enable: 1 } }],
    });
  // The request goes to the first device, yet the loading gallery of the second one is enough to
  // refuse it.
  cause(B, 'galleryLoading', { isLoading: 1 });
  expect(pattern().code).toBe(ReplyCode.galleryLoading);
  cause(B, 'galleryLoading', { isLoading: 0 });
  expect(pattern().code).toBe(0);

  showBackground(2, 1);
  cause(sn, 'galleryLoading', { isLoading: 1 });
  expect([upload().code, remove(1).code]).toEqual([8305, 8305]);
  // Picture 2 is on a layer, and its part is the one that reads as finished while the others have
  // not started.
  expect(send('GET picture/parts-detail', { sn }).data).toMatchObject({
    status: GalleryState.loading,
    partsDetail: ['unStart', 'finish', 'unStart', 'unStart'].map((process) => ({ process })),
  });
});

it('keeps uploaded fonts, and deletes none that a text is set in', () => {
  const { send, files } = startGallery();
  const font = Buffer.from('OTTO and its tables');
  const upload = (name: string, bytes = font) => send('POST font/upload', { sn, form: formOf('file', name, bytes) });
  const list = () => send('GET layers/osd/font-list', { sn }).data.list;
  expect(storyOf(upload('Stage.otf').reports)).toEqual(['layerOsdTag']);
  // The ending does not count: both files would give a font named `Stage`.
  expect(upload('Stage.ttf').message).toMatch(/already exist/);
  expect(upload('Notes.ttf', Buffer.from('text')).message).toBe('no font');
  expect(list()).toMatchObject([{ id: 1 }, { id: 2, name: 'Stage' }]);
  // The listed path starts with a slash, which the key in `files` lacks.
  expect(files.read(list()[1]?.path.slice(1) ?? '')).toEqual(font);

  const source = { general: { sourceId: 0, sourceType: LayerSourceType.textOSD } };
  const layerIdObj = { type: LayerTypeBit.osd, sceneType: RegionFlag.PVW, attachScreenId: 1 };
  const window = { x: 0, y: 0, width: 640, height: 360 };
  const body = { layerIdObj, general: { name: 'Title' }, source, window };
  const layerId = send('PUT layers/create', { sn, body }).data[0]?.layerId ?? -1;
  // Moves the text to a font and then tries to delete font 2. Called with 2 it must fail. Called
  // with 1 afterwards, it takes the text off font 2, and the deletion succeeds.
  const removeWhileSetIn = (fontId: number) => {
    send('PUT layers/osd/component', { sn, body: [{ layerId, componentId: 1, changedValue: { fontId } }] });
    return send('POST font/delete', { sn, body: { ids: [2] } });
  };
  expect(removeWhileSetIn(2).message).toBe('font 2 is in use');
  expect(storyOf(removeWhileSetIn(1).reports)).toEqual(['layerOsdTag']);
  expect(list()).toMatchObject([{ id: 1, name: 'DejaVu Sans' }]);
  expect(send('POST font/delete', { sn, body: { ids: [1] } }).message).toBe('the built-in font stays');
});

// The search ignores case and the blank in front, and a part of the name is enough. The language
// decides how the names are written.
it.each([
  [' LON', 1, ['London', 'London']],
  ['tokyo', 0, ['东京']],
  ['', 1, []],
] as const)('finds the cities for "%s"', (address, language, names) => {
  const { location } = startShow().send('GET vexhub/weather/city', { query: { address, language } }).data;
  expect(location.map(({ name }) => name)).toEqual(names);
});
