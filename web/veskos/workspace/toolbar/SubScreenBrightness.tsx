/*
 * Draws a percent slider for one part of an LED wall and passes its moves on as changes of
 * brightness. The cabinets and the screen give the state that is shown, while the guid of the wall
 * and the id of the part make the setting that is changed. The same setting is used to look for an
 * obstacle, which disables the slider and is explained under it. A drag goes through the hand:
 * each change is a move, and the end of the drag releases it.
 */
import { useMemo } from 'react';
import { SliderWithInput } from '../../../kit/controls/sliders';
import { findCommonObstacle } from '../../../kit/form/findCommonObstacle';
import { useDrawing } from '../../../kit/form/useDrawing';
import { useHand } from '../../../kit/form/useHand';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type DeviceCabinet, subScreenBrightnessSetting } from '../../screens/led/cabinetSettings';
import { changeBrightness, getBrightnessToolbarState } from '../../screens/settings/screenBrightness';

interface SubScreenBrightnessProps {
  screen: ScreenRecord;
  id: number;
  name: string;
  cabinets: readonly DeviceCabinet[];
}

/** How bright the chosen part of an LED wall is. The rest of the wall stays as it is. */
export function SubScreenBrightness({ screen, id, name, cabinets }: SubScreenBrightnessProps) {
  const formatMessage = useFormatMessage();
  // Without the memo, useHand would be given a new setting object at each render, even in the
  // middle of a drag.
  const setting = useMemo(() => subScreenBrightnessSetting(screen.guid, id), [screen.guid, id]);
  const hand = useHand(setting, cabinets);
  const [drawing, drawAnew] = useDrawing();
  const state = getBrightnessToolbarState(cabinets, screen);
  const { peakNit, isMix, isOpenHDR, brightnessMarks, brightnessRatioConfig: ratios } = state;
  // An obstacle of the cabinets comes before HDR, so only one reason is shown at a time.
  const obstacle =
    (findCommonObstacle(setting, cabinets) as MessageId | undefined) ??
    (isOpenHDR ? 'screen-brightness-hdr' : undefined);
  return (
    <>
      <SliderWithInput
        key={drawing}
        label={<span className="quiet">{`${formatMessage({ id: 'brightness' })}${colon()}${name}`}</span>}
        titlePosition="top"
        max={ratios.max}
        step={ratios.step}
        adsorptionValue={brightnessMarks ? ratios.adsorptionValue : 0}
        marks={brightnessMarks ? [brightnessMarks] : undefined}
        precision={1}
        suffix="%"
        disabled={cabinets.length === 0 || obstacle !== undefined}
        value={cabinets.length > 0 ? state.brightnessRatio : 0}
        mixed={isMix}
        inputStyle={{ width: 88 }}
        onChange={(brightnessRatio) => {
          // The nits follow from the percentage: 110 % of a peak of 1000 is 1100.
          const brightnessNit = Math.round((brightnessRatio * peakNit) / 100);
          // A move that is not accepted asks for a new drawing. That value is the key of the
          // slider, so a changed one mounts the slider afresh from the state.
          if (!hand.move(changeBrightness({ brightnessRatio, brightnessNit }))) drawAnew();
        }}
        onAfterChange={() => hand.release(true)}
      />
      {obstacle && <span className="quiet">{formatMessage({ id: obstacle })}</span>}
    </>
  );
}
