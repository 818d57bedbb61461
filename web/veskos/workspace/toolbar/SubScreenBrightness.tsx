import { useMemo } from 'react';
import { SliderWithInput } from '../../../kit/controls/sliders';
import { useHand } from '../../../kit/form/useHand';
import { BRIGHTNESS_RATIO_SCALE } from '../../device/cabinets/brightnessScale';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type DeviceCabinet, subScreenBrightnessSetting } from '../../screens/led/cabinetSettings';
import { getCabinetPercent } from '../../screens/settings/screenBrightness';

interface SubScreenBrightnessProps {
  guid: string;
  id: number;
  name: string;
  cabinets: readonly DeviceCabinet[];
}

/** How bright the chosen part of an LED wall is. The rest of the wall stays as it is. */
export function SubScreenBrightness({ guid, id, name, cabinets }: SubScreenBrightnessProps) {
  const formatMessage = useFormatMessage();
  const setting = useMemo(() => subScreenBrightnessSetting(guid, id), [guid, id]);
  const hand = useHand(setting, cabinets);
  const percents = cabinets.map(getCabinetPercent);
  const obstacle = cabinets.map(setting.findObstacle).find(Boolean) as MessageId | undefined;
  const peakNit = cabinets[0]?.cabinetDisplayParam.peakBrightness.value ?? 0;
  return (
    <>
      <SliderWithInput
        label={`${formatMessage({ id: 'brightness' })}: ${name}`}
        titlePosition="top"
        max={100}
        step={0.1}
        precision={1}
        suffix="%"
        disabled={cabinets.length === 0 || obstacle !== undefined}
        value={percents[0] ?? 0}
        mixed={new Set(percents).size > 1}
        inputStyle={{ width: 88 }}
        onChange={(percent) =>
          hand.move(() => ({
            brightness: {
              ratio: Math.round((percent * BRIGHTNESS_RATIO_SCALE) / 100),
              ratioScale: BRIGHTNESS_RATIO_SCALE,
              nit: Math.round((percent * peakNit) / 100),
            },
          }))
        }
        onAfterChange={() => hand.release(true)}
      />
      {obstacle && <span className="quiet">{formatMessage({ id: obstacle })}</span>}
    </>
  );
}
