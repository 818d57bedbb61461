import { expect, test } from 'vitest';
import { startLivePresets } from '../../../../tests/support/livePresets';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { isSharedParam, listPresetParams } from '../../device/presets/paramTree';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { chooseScreens, createPresetForm } from './presetForm';

test('a new preset leaves out what its load to the preview would change on air, and on other devices nothing', async () => {
  const { service } = await startLivePresets();
  const shared = listPresetParams(readDeviceXml(A)).filter(isSharedParam);
  const values = shared.map(({ value }) => value);
  expect(values).toContain('1-1-3-1');
  const form = createPresetForm(undefined);
  expect([form.screens, form.omittedParams]).toEqual([[MAIN], values]);
  // What the operator has ticked stays so on other screens.
  expect(chooseScreens({ ...form, omittedParams: [] }, [LEFT_WING])).toEqual({ screens: [LEFT_WING] });
  // Without a screen there is nothing to leave out yet.
  const empty = { ...form, ...chooseScreens(form, []) };
  expect(empty.omittedParams).toEqual([]);
  expect(chooseScreens(empty, [MAIN]).omittedParams).toEqual(values);

  for (const sn of [A, B]) {
    service.happen(({ state }) => {
      const device = state.devices[sn];
      if (device?.baseInfo.mode) device.baseInfo.mode.workMode = DeviceWorkMode.splicer;
    });
  }
  await expect
    .poll(() => [A, B].map((sn) => readDeviceBaseInfo(sn)?.mode?.workMode))
    .toEqual([1, 1].map(() => DeviceWorkMode.splicer));
  expect(createPresetForm(undefined).omittedParams).toEqual([]);
});
