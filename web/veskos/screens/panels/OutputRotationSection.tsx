import { SettingSection } from '../../../kit/form/SettingSection';
import { outputRotationSection } from '../settings/outputRotation';
import { useScreenStore } from '../stores/screenStore';

/** How the selected outputs hang on the wall. */
export function OutputRotationSection() {
  const selected = useScreenStore((state) => state.selectInterfaces);
  return <SettingSection section={outputRotationSection} things={selected.filter(({ rotate }) => rotate)} />;
}
