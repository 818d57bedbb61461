import { expect, test } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { A, B } from '../../../../tests/support/showBench';
import { coversWindow } from '../../device/layerRules/drawnLayers';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { findFixedPlace, findFixedSize } from '../lookups/fixedLayers';
import { clearOsdPicture } from './clearOsdPicture';
import { dropOsd, getDeviceOsdLayer } from './dropOsd';

test('the picture is taken off the programme only under PGM Edit, and stays in the gallery', async () => {
  const { device, untilReported, service } = await startLiveReports();
  const editProgrammes = (pgmEdit: OnOff) => {
    for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit }));
  };
  const layer = () => {
    const found = getDeviceOsdLayer(A);
    if (!found) throw new Error('There is no OSD layer.');
    return found;
  };
  const picture = device(A).pictureList.find(({ pictureObj }) => pictureObj.type === PictureType.OSD);
  const sourceId = picture?.pictureId ?? 0;
  const source = { sn: A, sourceId, sourceType: LayerSourceType.pictureOSD, name: '', width: 1440, height: 240 };
  editProgrammes(OnOff.on);
  await dropOsd(source, { guid: layer().layerIdObj.screenGuid, sceneType: RegionFlag.PGM, point: { x: 0, y: 0 } });
  await untilReported(A);
  expect([layer().osd?.osdInfo.picture?.pictureId, coversWindow(layer())]).toEqual([sourceId, true]);
  expect(device(A).layerList).toContainEqual(
    expect.objectContaining({
      layerId: layer().layerId,
      enable: OnOff.on,
      window: { x: 0, y: 0, width: 1440, height: 240 },
    }),
  );

  expect([findFixedPlace(layer()), findFixedSize(layer())]).toEqual([undefined, 'layer-tool-fixed-kind']);

  editProgrammes(OnOff.off);
  expect(await clearOsdPicture(layer())).toBe(false);
  editProgrammes(OnOff.on);
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT layers/source', times: 1 });
  expect(await clearOsdPicture(layer())).toBe(false);
  expect(coversWindow(layer())).toBe(true);
  expect(await clearOsdPicture(layer())).toBe(true);
  await untilReported(A);
  expect([layer().osd?.osdInfo.picture, coversWindow(layer())]).toEqual([undefined, false]);
  expect(device(A).pictureList).toContainEqual(picture);
});
