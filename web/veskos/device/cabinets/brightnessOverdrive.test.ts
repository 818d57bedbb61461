import { expect, it } from 'vitest';
import { OnOff } from '../../foundation/enums/screen';
import { brightnessOverdriveDecision, getBrightnessDriveState, getOverdriveUsage } from './brightnessOverdrive';

const { on, off } = OnOff;

const cabinet = (brightnessOverdrive: OnOff, peak = 800, brightnessCorrAfter = 800) => ({
  cabinetBaseInfo: { functionTable: { brightnessOverdrive: true } },
  cabinetDisplayParam: {
    peakBrightness: { value: peak },
    brightnessOverdrive: { brightnessOverdrive, brightnessCorrPre: 1000, brightnessCorrAfter },
  },
});

it.each([
  ['all cabinets have it on', [cabinet(on), cabinet(on)], true, [on, false, 1000, 1.25]],
  ['all have it off', [cabinet(off), cabinet(off)], false, [off, false, 1000, 1.25]],
  ['some have it on', [cabinet(off), cabinet(on)], false, [on, true, 1000, 1]],
  ['one has no reserve', [cabinet(on), cabinet(off, 800, 1000)], true, [off, false, 1000, 1.25]],
  ['their peaks differ', [cabinet(on), cabinet(on, 700)], true, [off, false, 0, 1]],
])('decides on overdrive when %s', (_, cabinets, isRequested, decision) => {
  const [brightnessOverdriveEnable, brightnessDriveMix, changeNit, changeRatio] = decision;
  expect(brightnessOverdriveDecision(1.25, 1000, cabinets, isRequested)).toEqual({
    brightnessOverdriveEnable,
    brightnessDriveMix,
    changeNit,
    changeRatio,
  });
});

const simple = { cabinetDisplayParam: { peakBrightness: { value: 0 } } };

it.each([
  ['all have a reserve', [cabinet(off), cabinet(off)], { disabled: false, brightnessDriveBtnVisible: true }, undefined],
  ['none has a reserve', [cabinet(off, 800, 1000)], { disabled: true, brightnessDriveBtnVisible: true }, 1],
  ['the peaks differ', [cabinet(off), cabinet(off, 700)], { disabled: true }, 3],
  ['one has no reserve', [cabinet(off), cabinet(off, 800, 1000)], { disabled: true }, 4],
  ['none is corrected or can do it', [simple], { disabled: false, brightnessDriveBtnVisible: false }, 2],
])('says why overdrive cannot be used when %s', (_, cabinets, state, tip) => {
  expect(getBrightnessDriveState(cabinets)).toMatchObject({
    ...state,
    brightnessDriveDisabledTip: tip && `led-screen-brightness-drive-disabled-tip${tip}`,
  });
});

it('names the cabinets to which overdrive has something to give back', () => {
  const cabinets = [
    { ...cabinet(on), cabinetID: 1 },
    { ...cabinet(off, 800, 1000), cabinetID: 2 },
  ];
  expect(getOverdriveUsage(cabinets)).toEqual({ isUsed: false, isUsedCabinetList: [1], isMix: false });
});
