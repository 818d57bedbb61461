import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { BrightnessControls } from '../../screens/brightness/BrightnessControls';
import { listDimmedScreens } from '../../screens/settings/screenBrightness';
import { toolbarActionHandlers } from './toolbarActionHandlers';

interface ScreenBrightnessPanelProps {
  screen: ScreenRecord;
  offersNits: boolean;
}

export const ScreenBrightnessPanel = ({ screen, offersNits }: ScreenBrightnessPanelProps) => (
  <BrightnessControls
    screen={screen}
    offersNits={offersNits}
    dimmed={listDimmedScreens()}
    apply={toolbarActionHandlers.onScreenBrightnessChange}
  />
);
