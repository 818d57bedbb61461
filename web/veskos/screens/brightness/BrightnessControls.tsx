import { useEffect, useState } from 'react';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SliderWithInput } from '../../../kit/controls/sliders';
import { findCommonObstacle } from '../../../kit/form/findCommonObstacle';
import { useDrawing } from '../../../kit/form/useDrawing';
import { useHand } from '../../../kit/form/useHand';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { ScreenShare } from '../model/screenSetting';
import {
  type BrightnessChoice,
  changeBrightness,
  getBrightnessToolbarState,
  screenBrightnessSetting,
} from '../settings/screenBrightness';

/** For so long after the operator's last step the cabinets may still report an older brightness. */
const CABINETS_LAG_MS = 3000;

interface BrightnessControlsProps {
  screen: ScreenRecord;
  /** The shares of all screens that are dimmed together with this one. */
  dimmed: readonly ScreenShare[];
  apply(choice: BrightnessChoice): void;
  offersNits?: boolean;
}

/** How bright an LED wall is, in per cent and, where its cabinets have a common scale, in nits. */
export function BrightnessControls({ screen, dimmed, apply, offersNits = true }: BrightnessControlsProps) {
  const formatMessage = useFormatMessage();
  const state = getBrightnessToolbarState(useScreenCabinets(screen), screen);
  const { peakNit, isOpenHDR, brightnessNitConfig: nits, brightnessRatioConfig: ratios } = state;
  const [isAhead, drawAhead] = useDrawnAhead();
  const shown = isAhead ? getBrightnessToolbarState([], screen) : state;
  const { brightnessRatio: percent, isMix: mixed } = shown;
  const toNit = (ratio: number) => Math.round((ratio * peakNit) / 100);
  const nit = shown.brightnessNit || toNit(percent);

  // The view is drawn again when one of the devices comes or goes.
  useDeviceStoresByKey(
    dimmed.map(({ sn }) => sn),
    DeviceStoreKey.baseInfo,
  );
  const hand = useHand(screenBrightnessSetting, dimmed);
  const obstacleId = findCommonObstacle(screenBrightnessSetting, hand.things) as MessageId | undefined;
  const [drawing, drawAnew] = useDrawing();
  // The controls begin anew for other screens. A drag that goes on when a desk key chooses one more must not dim that.
  const dimmedKey = dimmed.map(screenBrightnessSetting.nameOf).join();
  const isDisabled = isOpenHDR || obstacleId !== undefined;

  function move(brightnessRatio: number): void {
    if (brightnessRatio === percent && !mixed) return;
    drawAhead();
    if (!hand.move(changeBrightness({ brightnessRatio, brightnessNit: toNit(brightnessRatio) }))) drawAnew();
  }

  function setNit(brightnessNit: number): void {
    if (brightnessNit === nit && !mixed) return;
    drawAhead();
    const brightnessRatio = Math.round((brightnessNit * 1000) / peakNit) / 10;
    apply({ brightnessRatio, brightnessNit });
  }

  return (
    <>
      <SliderWithInput
        key={`${drawing} ${dimmedKey}`}
        label={<span className="quiet">{formatMessage({ id: 'brightness' })}</span>}
        titlePosition="top"
        max={ratios.max}
        step={ratios.step}
        adsorptionValue={state.brightnessMarks ? ratios.adsorptionValue : 0}
        marks={state.brightnessMarks ? [state.brightnessMarks] : undefined}
        precision={1}
        suffix="%"
        disabled={isDisabled}
        value={percent}
        mixed={mixed}
        inputStyle={{ width: 88 }}
        onChange={move}
        onAfterChange={() => hand.release(true)}
      />
      {offersNits && peakNit > 0 && (
        <KitInputNumber
          key={`nit ${dimmedKey}`}
          aria-label={`${formatMessage({ id: 'brightness' })} (nit)`}
          min={nits.min}
          max={Math.max(nits.max, nit)}
          suffix="nit"
          disabled={isDisabled}
          value={nit}
          mixed={mixed}
          style={{ width: '100%' }}
          onComplete={setNit}
        />
      )}
      {isDisabled && <span className="quiet">{formatMessage({ id: obstacleId ?? 'screen-brightness-hdr' })}</span>}
    </>
  );
}

/**
 * Says whether the screen's own brightness is shown in place of that of the cabinets. It is for a while after the
 * operator has set a value, because the cabinets answer late.
 */
function useDrawnAhead(): [isAhead: boolean, drawAhead: () => void] {
  const [lastStep, setLastStep] = useState(0);
  useEffect(() => {
    const timer = lastStep > 0 && setTimeout(() => setLastStep(0), CABINETS_LAG_MS);
    return () => clearTimeout(timer || undefined);
  }, [lastStep]);
  return [lastStep > 0, () => setLastStep((step) => step + 1)];
}

/** The cabinets that hang on the canvases of a screen. */
export function useScreenCabinets({ snList, deviceList }: ScreenRecord) {
  const [lists] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  return deviceList.flatMap(({ sn, screenInfo: { canvasInfoList = [] } }) => {
    const placed = new Set(
      canvasInfoList.flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID)),
    );
    const cabinets = lists.find((list) => list.sn === sn)?.data ?? [];
    return 'length' in cabinets ? cabinets.filter(({ cabinetID }) => placed.has(cabinetID)) : [];
  });
}
