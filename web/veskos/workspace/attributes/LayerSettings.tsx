import { SettingSection } from '../../../kit/form/SettingSection';
import { KnobScope } from '../../device/settings/KnobScope';
import { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import { borderSection } from '../../layers/attributes/borderSection';
import { useSelectedLayers } from './useSelectedLayers';

const PLACE = [UiContextArea.edit, UiContextArea.layer, UiContextArea.layerAttrBase];

/** The sections of settings for the selected layers. */
export function LayerSettings() {
  const layers = useSelectedLayers();
  return (
    <KnobScope type={ConsoleFunctionType.layerParamAdjustment} preConditions={PLACE}>
      <SettingSection section={borderSection} things={layers} />
    </KnobScope>
  );
}
