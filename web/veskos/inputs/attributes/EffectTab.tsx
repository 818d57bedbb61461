import { resetFields } from '../../../kit/form/changeField';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { INPUT_CHANNEL_SECTIONS, inputColourSection, inputPictureSetting } from './inputPicture';

const SECTIONS = [inputColourSection, ...INPUT_CHANNEL_SECTIONS];

/** The picture quality of an input or an output. The knobs of a desk know the fields of both by the same keys. */
export function EffectTab({ record }: { record: DeviceInterface }) {
  if (!record.imageQuality) return null;
  return SECTIONS.map((section) => (
    <SettingSection
      key={section.titleId}
      section={section}
      things={[record]}
      onReset={() => void inputPictureSetting.set([record], resetFields(section))}
    />
  ));
}
