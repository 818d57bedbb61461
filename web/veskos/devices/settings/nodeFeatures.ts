import { FanMode } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';

/** The question about a feature: its default value, or whether the device has it. */
export type FeatureQuestion = 'Value' | 'Support';

const findFeature = (sn: string, path: string) => readDeviceXml(sn)?.feature()?.child(`Features.Device.${path}`);

/** Reads the feature of the fans. A device that does not say how they run lets them run at full power. */
export function readFanModeFeature(what: FeatureQuestion, sn: string): number | boolean {
  const feature = findFeature(sn, 'FanMode');
  if (!feature) return false;
  return what === 'Value' ? feature.number('Value') || FanMode.power : feature.number('Support') === OnOff.on;
}

export function readPreferenceFeature(what: FeatureQuestion, sn: string): number | boolean | undefined {
  const feature = findFeature(sn, 'Preferences.Preference');
  if (!feature) return false;
  return what === 'Value' ? feature.number('Value') : feature.number('Support') === OnOff.on;
}
