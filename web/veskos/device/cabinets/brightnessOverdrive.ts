// Overdrive gives back the brightness that the correction of a cabinet has taken.
import { OnOff } from '../../foundation/enums/screen';
import type { CabinetDisplayParam } from '../../foundation/types/cabinet';

export interface OverdriveCabinet {
  cabinetBaseInfo?: { functionTable?: { brightnessOverdrive?: boolean } };
  cabinetDisplayParam?: Partial<Pick<CabinetDisplayParam, 'peakBrightness' | 'brightnessOverdrive'>>;
}

export interface OverdriveDecision {
  brightnessOverdriveEnable: OnOff;
  brightnessDriveMix: boolean;
  changeNit: number;
  changeRatio: number;
}

const peakOf = (cabinet: OverdriveCabinet | undefined) =>
  Number(cabinet?.cabinetDisplayParam?.peakBrightness?.value) || 0;

const overdriveOf = (cabinet: OverdriveCabinet) => cabinet.cabinetDisplayParam?.brightnessOverdrive;

function hasReserve(cabinet: OverdriveCabinet): boolean {
  const { brightnessCorrPre = 0, brightnessCorrAfter = 0 } = overdriveOf(cabinet) ?? {};
  return brightnessCorrAfter < brightnessCorrPre;
}

/** Unlike every other "mix", `isMixPeakBrightness` is true when the cabinets agree. */
export function getPeakBrightnessInfo(cabinets: readonly OverdriveCabinet[]) {
  const peakBrightness = peakOf(cabinets[0]);
  return { peakBrightness, isMixPeakBrightness: cabinets.every((cabinet) => peakOf(cabinet) === peakBrightness) };
}

/** `mix`: the switch is on for some cabinets only. `disabled`: it cannot be used on these cabinets together. */
export function getOverdriveSwitchState(cabinets: readonly OverdriveCabinet[]) {
  const isSupported = cabinets.some(({ cabinetBaseInfo }) => cabinetBaseInfo?.functionTable?.brightnessOverdrive);
  const isUsable = cabinets.length > 0 && cabinets.every(hasReserve);
  const switches = new Set(cabinets.map((cabinet) => overdriveOf(cabinet)?.brightnessOverdrive));
  return {
    mix: isUsable && switches.size > 1,
    disabled: (isSupported && !isUsable) || !getPeakBrightnessInfo(cabinets).isMixPeakBrightness,
  };
}

/** How the switch shows, and how far the sliders reach. Cabinets with different peaks have no common scale of nits. */
export function brightnessOverdriveDecision(
  ratio: number,
  nit: number,
  cabinets: readonly OverdriveCabinet[],
  isRequested: boolean,
): OverdriveDecision {
  const { mix, disabled } = getOverdriveSwitchState(cabinets);
  const peaksAgree = getPeakBrightnessInfo(cabinets).isMixPeakBrightness;
  return {
    brightnessOverdriveEnable: mix || (isRequested && !disabled) ? OnOff.on : OnOff.off,
    brightnessDriveMix: mix,
    changeNit: peaksAgree ? nit : 0,
    changeRatio: peaksAgree && !mix ? ratio : 1,
  };
}

export const brightnessSliderConfig = (disabled: boolean, mix: boolean, nitMax: number, ratioMax: number) => ({
  brightnessNitConfig: { min: 0, max: disabled ? 0 : nitMax, step: 1, mix, disabled },
  brightnessRatioConfig: { min: 0, max: ratioMax, step: 0.1, mix, disabled, adsorptionValue: 5 },
});
