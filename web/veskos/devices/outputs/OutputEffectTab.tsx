import { SettingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { EffectTab } from '../../inputs/attributes/EffectTab';
import { outputTestPatternSection } from './outputTestPattern';

/** The tab with the picture quality of an output, and the picture that it sends for a test. */
export const OutputEffectTab = ({ record }: { record: DeviceInterface }) => (
  <>
    <EffectTab record={record} />
    {record.testPattern && <SettingSection section={outputTestPatternSection} things={[record]} />}
  </>
);
