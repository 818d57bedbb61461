import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { BrightnessControls } from '../../screens/brightness/BrightnessControls';
import { useCurrentScreenCabinets } from '../../screens/led/useCurrentScreenCabinets';
import { listDimmedScreens } from '../../screens/settings/screenBrightness';
import { SubScreenBrightness } from './SubScreenBrightness';
import { toolbarActionHandlers } from './toolbarActionHandlers';

interface ScreenBrightnessPanelProps {
  screen: ScreenRecord;
  offersNits: boolean;
}

export function ScreenBrightnessPanel({ screen, offersNits }: ScreenBrightnessPanelProps) {
  const { subScreen, curTargetCabinetList } = useCurrentScreenCabinets(screen);
  // A key of the desk may choose other screens while the panel is open, and those that have gone must not be dimmed.
  useEditorStore(({ viewScreenList }) => viewScreenList);
  if (subScreen) {
    const { id, general } = subScreen;
    return <SubScreenBrightness key={id} {...{ screen, id, name: general.name }} cabinets={curTargetCabinetList} />;
  }
  return (
    <BrightnessControls
      screen={screen}
      offersNits={offersNits}
      dimmed={listDimmedScreens()}
      apply={toolbarActionHandlers.onScreenBrightnessChange}
    />
  );
}
