import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { BrightnessControls } from '../../screens/brightness/BrightnessControls';
import { listDimmedScreens } from '../../screens/settings/screenBrightness';
import { toolbarActionHandlers } from './toolbarActionHandlers';

export const ScreenBrightnessPanel = ({ screen }: { screen: ScreenRecord }) => (
  <BrightnessControls
    screen={screen}
    dimmed={listDimmedScreens()}
    apply={toolbarActionHandlers.onScreenBrightnessChange}
  />
);
