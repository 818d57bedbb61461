/*
 * Tests how a cut layer gets a shape that its gallery does not hold yet. The drawing surface, the
 * import and the final change of the source are replaced, while the live layers and the gallery
 * state come from the test console. The replaced import announces success first and adds the
 * picture later, which leaves a gap in which the wish, the project or the gallery can change. Each
 * test then looks at the returned reason, at the call that sets the source, or at both.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveLayers } from '../../../../tests/support/liveLayers';
import { A } from '../../../../tests/support/showBench';
import { endTerm } from '../../api/stores/terms';
import { deviceManager } from '../../device/core/DeviceManager';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PictureRecord } from '../../foundation/types/picture';
import { setCutLayerSource } from '../attributes/cutFill';
import { changeLayerModel } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';
import { setCutLayerShape } from './cutShapes';
import { setGalleryImport, type UploadRecord } from './galleryImportStore';
import { importPictures } from './importQueue';

// With `spy` the modules keep their real code and record their calls. `startShapes` then replaces
// the two functions that would reach a device.
vi.mock('../attributes/cutFill', { spy: true });
vi.mock('./importQueue', { spy: true });

const NEW_ID = 99;

/** Adds a picture to the gallery that the page shows, as the report of a device does. */
const show = ({ file, size }: UploadRecord) =>
  deviceManager.changeDeviceSection(A, DeviceStoreKey.pictureList, (old) => [
    ...old,
    {
      ...(old[0] as PictureRecord),
      pictureId: NEW_ID,
      pictureObj: { type: PictureType.BKG },
      general: { name: file.name.replace('.png', ''), ...size },
    },
  ]);

/** Starts the console with an import that reports its picture after its end. Gives a layer to cut with. */
async function startShapes() {
  await startLiveLayers();
  // These are the only methods that `drawShape` calls on its context. It also assigns `fillStyle`,
  // which a plain object accepts.
  const context = { fillRect() {}, scale() {}, fill() {} };
  vi.stubGlobal('Path2D', class {});
  vi.stubGlobal(
    'OffscreenCanvas',
    class {
      getContext = () => context;
      convertToBlob = async () => new Blob();
    },
  );
  // Registered while a test runs, so the stubs go when that test ends, even if it fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  // Calls recorded by an earlier test are dropped, because a later one expects no call at all.
  vi.mocked(setCutLayerSource).mockClear().mockResolvedValue(true);
  vi.mocked(importPictures).mockImplementation(async (sn, importType, [record]) => {
    // Success is stored before the picture is in the list, so the code under test has to wait for
    // the picture and cannot rely on the state alone.
    const ended = { actionState: State.ImportSuccess, percent: 100, needImportImages: [], uploadedImages: [] };
    setGalleryImport(sn, { ...ended, importType });
    // The picture must match in type, name, width and height to be found, so `show` takes the name
    // and size from the drawn record.
    if (record) setTimeout(() => show(record), 50);
  });

  return useEditorStore.getState().layerList.find(({ sn }) => sn === A) ?? expect.unreachable();
}

test('a new shape is used although its picture is reported after the end of the import', async () => {
  const cut = await startShapes();
  // Undefined only says that there is no reason to show. It is also the result when the shape is
  // dropped, so the call is checked as well.
  expect(await setCutLayerShape(cut, 'heart')).toBeUndefined();
  expect(setCutLayerSource).toHaveBeenCalledWith(cut, { sourceType: LayerSourceType.BKG, sourceId: NEW_ID });
});

test('a shape that is still being imported does not replace the source that was chosen since', async () => {
  const cut = await startShapes();
  // Not awaited on purpose: the call has noted the layer's old source and is still drawing when
  // the next lines change that source.
  const choosing = setCutLayerShape(cut, 'heart');
  const general = { ...cut.source.general, sourceId: cut.source.general.sourceId + 1 };
  changeLayerModel([{ sn: A, layerId: cut.layerId, source: { general, primary: general } }]);
  expect(await choosing).toBeUndefined();
  expect(setCutLayerSource).not.toHaveBeenCalled();
});

test('nobody is told of a shape whose project has ended before it was imported', async () => {
  const cut = await startShapes();
  // Has to follow `startShapes`, whose import it replaces. No picture is added, so a search that
  // finds none would give the failure text. The check for an ended term comes before that search.
  vi.mocked(importPictures).mockImplementation(async (sn) => endTerm(sn));
  expect(await setCutLayerShape(cut, 'heart')).toBeUndefined();
});
