import { useState } from 'react';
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
  const { subScreen, isSubScreenGone, curTargetCabinetList } = useCurrentScreenCabinets(screen);
  // The slider of a sub-screen that another console deletes must not dim the whole wall under the operator's hand.
  const [opened] = useState(subScreen);
  const shown = subScreen ?? (isSubScreenGone ? opened : undefined);
  // A key of the desk may choose other screens while the panel is open, and those that have gone must not be dimmed.
  useEditorStore(({ viewScreenList }) => viewScreenList);
  if (shown) {
    const { id, general } = shown;
    return <SubScreenBrightness key={id} screen={screen} id={id} name={general.name} cabinets={curTargetCabinetList} />;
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
