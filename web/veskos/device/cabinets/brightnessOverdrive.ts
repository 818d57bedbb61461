// The rules of brightness overdrive. The correction of a cabinet takes away some of its brightness, and overdrive gives
// it back.
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CabinetDisplayParam } from '../../foundation/types/cabinet';

export interface OverdriveCabinet {
  cabinetID?: number;
  cabinetBaseInfo?: { functionTable?: { brightnessOverdrive?: boolean } };
  cabinetDisplayParam?: Partial<Pick<CabinetDisplayParam, 'peakBrightness' | 'brightnessOverdrive'>>;
}

const peakOf = (cabinet: OverdriveCabinet | undefined) =>
  Number(cabinet?.cabinetDisplayParam?.peakBrightness?.value) || 0;

const overdriveOf = (cabinet: OverdriveCabinet) => cabinet.cabinetDisplayParam?.brightnessOverdrive;

const canOverdrive = ({ cabinetBaseInfo }: OverdriveCabinet) =>
  Boolean(cabinetBaseInfo?.functionTable?.brightnessOverdrive);

function hasReserve(cabinet: OverdriveCabinet): boolean {
  const { brightnessCorrPre = 0, brightnessCorrAfter = 0 } = overdriveOf(cabinet) ?? {};
  return brightnessCorrAfter < brightnessCorrPre;
}

/**
 * Gives the peak brightness of the cabinets. Unlike every other "mix", `isMixPeakBrightness` is true when they all have
 * the same.
 */
export function getPeakBrightnessInfo(cabinets: readonly OverdriveCabinet[]) {
  const peakBrightness = peakOf(cabinets[0]);
  return { peakBrightness, isMixPeakBrightness: cabinets.every((cabinet) => peakOf(cabinet) === peakBrightness) };
}

/** Gives whether any of the cabinets can do overdrive, and of each its id if it can. */
export const getOverdriveSupport = (cabinets: readonly OverdriveCabinet[]) => ({
  isSupport: cabinets.some(canOverdrive),
  isSupportCabinetList: cabinets.map((cabinet) => canOverdrive(cabinet) && cabinet.cabinetID),
});

/**
 * Gives whether overdrive has something to give back to every cabinet, and the ids of those where it has. `isMix` means
 * that it is on for some of the cabinets only.
 */
export function getOverdriveUsage(cabinets: readonly OverdriveCabinet[]) {
  const usable = cabinets.filter(hasReserve);
  const isUsed = cabinets.length > 0 && usable.length === cabinets.length;
  const switches = new Set(cabinets.map((cabinet) => overdriveOf(cabinet)?.brightnessOverdrive));
  return {
    isUsed,
    isUsedCabinetList: usable.map(({ cabinetID }) => cabinetID),
    isMix: isUsed && switches.size > 1,
  };
}

/**
 * Gives the state of the overdrive switch. `mix` means that it is on for some of the cabinets only, and `disabled` that
 * it cannot be used on these cabinets together.
 */
export function getOverdriveSwitchState(cabinets: readonly OverdriveCabinet[]) {
  const { isUsed, isMix } = getOverdriveUsage(cabinets);
  const isBarred = getOverdriveSupport(cabinets).isSupport && !isUsed;
  return { mix: isMix, disabled: isBarred || !getPeakBrightnessInfo(cabinets).isMixPeakBrightness };
}

/** Gives why overdrive cannot be used on these cabinets together. The most particular reason comes last, and counts. */
function findOverdriveObstacle(cabinets: readonly OverdriveCabinet[]): MessageId | undefined {
  const { isUsed, isUsedCabinetList } = getOverdriveUsage(cabinets);
  const { peakBrightness, isMixPeakBrightness: peaksAgree } = getPeakBrightnessInfo(cabinets);
  if (getOverdriveSupport(cabinets).isSupport && !isUsed && isUsedCabinetList.length > 0) {
    return 'led-screen-brightness-drive-disabled-tip4';
  }
  if (peakBrightness === 0) return 'led-screen-brightness-drive-disabled-tip2';
  if (!peaksAgree) return 'led-screen-brightness-drive-disabled-tip3';
  return isUsed ? undefined : 'led-screen-brightness-drive-disabled-tip1';
}

/** Gives how the overdrive switch is shown, and whether it is there at all. */
export const getBrightnessDriveState = (cabinets: readonly OverdriveCabinet[]) => ({
  brightnessDriveDisabledTip: findOverdriveObstacle(cabinets),
  brightnessDriveBtnVisible: getOverdriveUsage(cabinets).isUsed || getOverdriveSupport(cabinets).isSupport,
  ...getOverdriveSwitchState(cabinets),
});

/**
 * Decides how the overdrive switch is shown and how far the brightness sliders reach. Cabinets with different peak
 * brightness have no common scale in nits.
 */
export function brightnessOverdriveDecision(
  ratio: number,
  nit: number,
  cabinets: readonly OverdriveCabinet[],
  isRequested: boolean,
) {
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
