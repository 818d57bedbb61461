import { rateLimit } from '../../../common/rateLimit';
import { postScreenBrightness } from '../../api/endpoints/screenCommands';
import { brightnessOverdriveDecision, brightnessSliderConfig } from '../../device/cabinets/brightnessOverdrive';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { ScreenBrightness } from '../../foundation/types/screenOutput';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { screenSetting } from './screenSetting';

export const BRIGHTNESS_RATIO_SCALE = 1000;

export interface BrightnessChoice {
  /** In per cent. */
  brightnessRatio: number;
  brightnessNit: number;
}

export const toBrightnessPercent = ({ ratio, ratioScale }: ScreenBrightness) =>
  Math.round((ratio * 10_000) / (ratioScale || 1)) / 100;

/** The cabinets have the last word on how bright a wall is. Only a screen without any tells its own value. */
export function getBrightnessToolbarState(cabinets: readonly CabinetRecord[], screen: ScreenRecord) {
  const first = cabinets[0]?.cabinetDisplayParam;
  const percents = new Set(
    cabinets.map(({ cabinetDisplayParam }) => toBrightnessPercent(cabinetDisplayParam.brightness)),
  );
  const isMix = percents.size > 1;
  const peakNit = first?.peakBrightness.value ?? 0;
  const overdrive = first?.brightnessOverdrive;
  const isOverdriven =
    overdrive?.brightnessOverdrive === OnOff.on && overdrive.brightnessCorrPre > overdrive.brightnessCorrAfter;
  const topNit = isOverdriven ? overdrive.brightnessCorrPre : peakNit;
  const reach = brightnessOverdriveDecision(peakNit ? topNit / peakNit : 1, topNit, cabinets, isOverdriven);
  const isOpenHDR = [DynamicRangeMode.HDR10, DynamicRangeMode.HLG].includes(screen.dynamicRange?.actual);
  return {
    brightnessRatio: toBrightnessPercent(first?.brightness ?? screen.adjustment.brightness),
    /** At 100 per cent. 0 where the cabinets have no common scale. */
    peakNit: reach.changeNit > 0 ? peakNit : 0,
    isMix,
    isOpenHDR,
    ...brightnessSliderConfig(isOpenHDR, isMix, reach.changeNit, Math.round(reach.changeRatio * 1000) / 10),
  };
}

const setBrightness = rateLimit(
  screenSetting('adjustment', (guidList, { brightness }) =>
    postScreenBrightness(
      { brightness: { ...brightness, nitType: 0 }, guidList },
      tagSequence.next(DeviceReportTag.screenBrightnessTag),
    ),
  ),
);

/** For all screens on the canvas. */
export function applyBrightnessQuickSet({ brightnessRatio, brightnessNit }: BrightnessChoice): void {
  const { activatedScreenData: screen, viewScreenList } = useEditorStore.getState();
  if (!screen || viewScreenList.length === 0) return;
  const ratio = Math.round((brightnessRatio * BRIGHTNESS_RATIO_SCALE) / 100);
  setBrightness(screen.sn, viewScreenList, {
    brightness: { ratio, ratioScale: BRIGHTNESS_RATIO_SCALE, nit: brightnessNit },
  });
}
