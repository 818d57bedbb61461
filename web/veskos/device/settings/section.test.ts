/*
 * Checks that a section's fields take limits, defaults and obstacles from what the devices say,
 * for a layer's border and a screen's picture. The two tables are read through readFields against
 * simulated devices. The steps of the test build on each other: the device first answers, then
 * goes offline, and last loses its description.
 */
import { expect, test } from 'vitest';
import { A, MAIN, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { readFields } from '../../../kit/form/readFields';
import { putLayersBorder } from '../../api/endpoints/layers';
import { putScreenImageQuality } from '../../api/endpoints/screenOutput';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { layerSetting } from '../../layers/attributes/layerSetting';
import { screenSetting } from '../../screens/model/screenSetting';
import { deviceManager } from '../core/DeviceManager';
import { describeLayer, describeScreen, section } from './section';

const border = section({
  titleId: 'layer-attr-border',
  setting: layerSetting('border', { send: putLayersBorder }),
  feature: (layer) => describeLayer(layer, 'Borders.Border'),
  switchPath: 'enable',
  fields: [
    {
      kind: 'slider',
      path: 'size.hWidth',
      labelId: 'edit-layer-attr-layer-width',
      feature: 'Size.HWidth',
      // Half the window's width, rounded down: a width of 513 gives 256.
      range: (_, { window }) => ({ max: Math.floor(window.width / 2) }),
    },
    { kind: 'slider', path: 'size.vWidth', labelId: 'edit-layer-attr-layer-height', feature: 'Size.Depth' },
  ],
});

const quality = section({
  titleId: 'effect-adjust-color-title',
  setting: screenSetting('imageQuality', {
    serves: 'screen',
    // Takes just the first entry, because the endpoint is called with the guid of one screen.
    send: ([{ guid, imageQuality }], device) => putScreenImageQuality(imageQuality, { ...device, screenGuid: guid }),
  }),
  feature: (share) => describeScreen(share, 'Features.ImageQuality'),
  fields: [{ kind: 'slider', path: 'hue', labelId: 'effect-adjust-tone', feature: 'Hue' }],
});

test('a section reads its ranges, defaults and obstacles from the devices', async () => {
  const { service } = await startLiveLayers();
  // Finds the layer anew on each call, so that the poll below sees changes. The border is switched
  // on in a copy only.
  const readBorder = () =>
    readFields(border, [{ ...shown('Keynote'), border: { ...shown('Keynote').border, enable: 1 } }]);
  // The length of the list is compared too, so this also says that one field is given here.
  expect(readBorder()).toMatchObject([{ min: 0, max: 256, default: 4, obstacle: undefined }]);

  const share = readDeviceScreenList(A).find(({ guid }) => guid === MAIN) ?? expect.unreachable();
  const [hue] = readFields(quality, [{ ...share, sn: A }]);
  expect(hue).toMatchObject({ value: share.imageQuality.hue, obstacle: undefined });
  expect(hue?.max).toBeLessThan(1000);

  service.cause(A, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readBorder()[0]?.obstacle).toBe('del-current-device-msg');
  // Readers of the description must get by without it, which is why undefined is forced past the
  // type.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, undefined as never);
  expect(readFields(border, [shown('Keynote')])).toHaveLength(2);
});
