import { SettingSection } from '../../../kit/form/SettingSection';
import { borderSection } from '../../layers/attributes/borderSection';
import { useSelectedLayers } from './useSelectedLayers';

/** The sections of settings for the selected layers. */
export function LayerSettings() {
  const layers = useSelectedLayers();
  return <SettingSection section={borderSection} things={layers} />;
}
