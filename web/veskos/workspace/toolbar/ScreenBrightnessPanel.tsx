import { useState } from 'react';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SliderWithInput } from '../../../kit/controls/sliders';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getBrightnessToolbarState, toBrightnessPercent } from './screenBrightness';
import { toolbarActionHandlers } from './toolbarActionHandlers';

export function ScreenBrightnessPanel({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const state = getBrightnessToolbarState(useScreenCabinets(screen), screen);
  const { peakNit, isMix, isOpenHDR, brightnessNitConfig: nits, brightnessRatioConfig: ratios } = state;
  // The cabinets answer late. Once the operator has set a value, the screen's own is drawn ahead of them.
  const [hasSet, setHasSet] = useState(false);
  const percent = hasSet ? toBrightnessPercent(screen.adjustment.brightness) : state.brightnessRatio;
  const mixed = isMix && !hasSet;
  const toNit = (ratio: number) => Math.round((ratio * peakNit) / 100);

  function set(brightnessRatio: number, brightnessNit = toNit(brightnessRatio)): void {
    if (brightnessRatio === percent && !mixed) return;
    setHasSet(true);
    toolbarActionHandlers.onScreenBrightnessChange({ brightnessRatio, brightnessNit });
  }

  return (
    <>
      <SliderWithInput
        label={formatMessage({ id: 'brightness' })}
        titlePosition="top"
        max={ratios.max}
        step={ratios.step}
        precision={1}
        suffix="%"
        disabled={isOpenHDR}
        value={percent}
        mixed={mixed}
        inputStyle={{ width: 88 }}
        onChange={set}
      />
      {peakNit > 0 && (
        <KitInputNumber
          aria-label={`${formatMessage({ id: 'brightness' })} (nit)`}
          min={nits.min}
          max={Math.max(nits.max, toNit(percent))}
          suffix="nit"
          disabled={isOpenHDR}
          value={toNit(percent)}
          mixed={mixed}
          style={{ width: '100%' }}
          onComplete={(nit) => (mixed || nit !== toNit(percent)) && set(Math.round((nit * 1000) / peakNit) / 10, nit)}
        />
      )}
      {isOpenHDR && <span className="quiet">{formatMessage({ id: 'screen-brightness-hdr' })}</span>}
    </>
  );
}

function useScreenCabinets({ snList, deviceList }: ScreenRecord) {
  const [lists] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  return deviceList.flatMap(({ sn, screenInfo: { canvasInfoList = [] } }) => {
    const placed = new Set(
      canvasInfoList.flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID)),
    );
    const cabinets = lists.find((list) => list.sn === sn)?.data ?? [];
    return 'length' in cabinets ? cabinets.filter(({ cabinetID }) => placed.has(cabinetID)) : [];
  });
}
