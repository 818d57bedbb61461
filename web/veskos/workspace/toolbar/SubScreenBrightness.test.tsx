// @vitest-environment happy-dom
import { cleanup, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { OnOff } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { DeviceCabinet } from '../../screens/led/cabinetSettings';
import { SubScreenBrightness } from './SubScreenBrightness';

afterEach(cleanup);

/**
 * The figures expected below fit these values: a ratio of 1100 on a scale of 1000 is 110 %, and
 * 1200 against 1000 gives the 120 % at which the slider ends. With a limit of 100 the second check
 * would fail.
 */
const cabinet = {
  sn: 'A',
  cabinetID: 1,
  cabinetDisplayParam: {
    brightness: { ratio: 1100, ratioScale: 1000, nit: 1100 },
    peakBrightness: { value: 1000 },
    brightnessOverdrive: { brightnessOverdrive: OnOff.on, brightnessCorrPre: 1200, brightnessCorrAfter: 1000 },
  },
} as DeviceCabinet;

test.each([
  ['reaches as far as that of the wall', DynamicRangeMode.SDR, false],
  ['cannot be changed in HDR either', DynamicRangeMode.HDR10, true],
])('the brightness of a sub-screen %s', (_, actual, isBarred) => {
  // The device has the same sn as the cabinet, and the dynamic range is the one thing that differs
  // between the two cases.
  const deviceList = [{ sn: 'A', screenInfo: { dynamicRange: { actual }, adjustment: { brightness: {} } } }];
  const screen = { guid: 'wall', deviceList } as unknown as ScreenRecord;
  render(<SubScreenBrightness screen={screen} id={1} name="Left" cabinets={[cabinet]} />);
  const slider = page.getByRole('slider');
  expect(slider.getAttribute('aria-valuemax')).toBe('120');
  expect(slider.getAttribute('aria-valuenow')).toBe('110');
  // An attribute that is absent reads as null, so it counts as not disabled here.
  expect(slider.getAttribute('aria-disabled') === 'true').toBe(isBarred);
});
