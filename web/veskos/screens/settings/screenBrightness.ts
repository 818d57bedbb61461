import { postScreenBrightness } from '../../api/endpoints/screenCommands';
import { brightnessOverdriveDecision, brightnessSliderConfig } from '../../device/cabinets/brightnessOverdrive';
import { BRIGHTNESS_RATIO_SCALE } from '../../device/cabinets/brightnessScale';
import { isOnAny, listPresentShares } from '../../device/screenRules/commonState';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenBrightness } from '../../foundation/types/screenOutput';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { listShares } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';

export interface BrightnessChoice {
  /** The brightness in per cent. */
  brightnessRatio: number;
  brightnessNit: number;
}

const HDR_MODES = [DynamicRangeMode.HDR10, DynamicRangeMode.HLG];

export const toBrightnessPercent = ({ ratio, ratioScale }: ScreenBrightness) =>
  Math.round((ratio * 10_000) / (ratioScale || 1)) / 100;

/** Gives the brightness of a cabinet in per cent. Some cabinets give no scale, and have the usual one. */
export const getCabinetPercent = ({ cabinetDisplayParam: { brightness } }: CabinetRecord) =>
  toBrightnessPercent({ ...brightness, ratioScale: brightness.ratioScale || BRIGHTNESS_RATIO_SCALE });

/** The cabinets have the last word on how bright a wall is. Only a screen without any tells what its devices have. */
export function getBrightnessToolbarState(cabinets: readonly CabinetRecord[], screen: ScreenRecord) {
  const first = cabinets[0]?.cabinetDisplayParam;
  const own = listPresentShares(screen).map(({ adjustment }) => adjustment.brightness);
  const percents = cabinets.length > 0 ? cabinets.map(getCabinetPercent) : own.map(toBrightnessPercent);
  const isMix = new Set(percents).size > 1;
  const peakNit = first?.peakBrightness.value ?? 0;
  const overdrive = first?.brightnessOverdrive;
  const isOverdriven =
    overdrive?.brightnessOverdrive === OnOff.on && overdrive.brightnessCorrPre > overdrive.brightnessCorrAfter;
  const topNit = isOverdriven ? overdrive.brightnessCorrPre : peakNit;
  const reach = brightnessOverdriveDecision(peakNit ? topNit / peakNit : 1, topNit, cabinets, isOverdriven);
  const isOpenHDR = isOnAny(screen, ({ dynamicRange }) => HDR_MODES.includes(dynamicRange?.actual));
  return {
    brightnessRatio: percents[0] ?? 0,
    /** The nits as they were set. They cannot be worked out from the per cent, which are too coarse. */
    brightnessNit: (first?.brightness ?? own[0])?.nit ?? 0,
    /** The nits at 100 per cent, or 0 where the cabinets have no common scale. */
    peakNit: reach.changeNit > 0 ? peakNit : 0,
    isMix,
    isOpenHDR,
    /** With overdrive the slider reaches beyond full brightness, which then has a mark. */
    brightnessMarks: reach.brightnessOverdriveEnable && isOverdriven && !reach.brightnessDriveMix ? 100 : 0,
    brightnessOverdriveEnable: reach.brightnessOverdriveEnable,
    ...brightnessSliderConfig(isOpenHDR, isMix, reach.changeNit, Math.round(reach.changeRatio * 1000) / 10),
  };
}

/** The brightness of screens as a setting. One request dims all screens that are on the canvas. */
export const screenBrightnessSetting = screenSetting('adjustment', {
  serves: 'all',
  tag: DeviceReportTag.screenBrightnessTag,
  send(entries, { seq }) {
    const [{ adjustment }] = entries;
    const guidList = entries.map(({ guid }) => guid);
    return postScreenBrightness({ brightness: { ...adjustment.brightness, nitType: 0 }, guidList }, { seq });
  },
});

export const listDimmedScreens = (): ScreenShare[] =>
  useEditorStore.getState().viewScreenList.flatMap((guid) => {
    const screen = findEditorScreen(guid);
    return screen ? listShares(screen) : [];
  });

export const changeBrightness =
  ({ brightnessRatio, brightnessNit }: BrightnessChoice) =>
  (): DeviceScreenInfo['adjustment'] => ({
    brightness: {
      ratio: Math.round((brightnessRatio * BRIGHTNESS_RATIO_SCALE) / 100),
      ratioScale: BRIGHTNESS_RATIO_SCALE,
      nit: brightnessNit,
    },
  });

/** Dims the screens on those of their devices that are there. The page names the others. */
export const dimScreens = (shares: readonly ScreenShare[], choice: BrightnessChoice) =>
  void screenBrightnessSetting.set(shares, changeBrightness(choice));

/** Dims all screens on the canvas from the bar above it, which works only while a screen is active there. */
export function applyActiveScreenBrightness(choice: BrightnessChoice): void {
  const shares = listDimmedScreens();
  if (findEditorScreen(useEditorStore.getState().activatedScreen?.guid) && shares.length > 0)
    dimScreens(shares, choice);
}
