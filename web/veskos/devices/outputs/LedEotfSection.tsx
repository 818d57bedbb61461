/*
 * Describes the EOTF settings of an LED output as data and draws them as one section. The fields
 * address their values by paths inside the HDR settings of the interface, so a change is sent as
 * part of those settings. A reset replaces only the eotf part and keeps the other HDR values.
 * Without an eotf part in the record nothing is drawn.
 */
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field } from '../../../kit/form/section';
import { putInterfaceLedhdr } from '../../api/endpoints/interfaceTiming';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { EotfSettings, HdrSettings } from '../../foundation/types/signalColour';

/**
 * The values that a reset puts back. As it also turns the override off, the slider for the peak
 * luminance disappears with it.
 */
const EOTF_DEFAULTS: EotfSettings = {
  shadowCompensation: 0,
  ambientLightCompensation: 0,
  clipLevel: 100,
  peakLumOverrideEnable: OnOff.off,
  peakLuminance: 1000,
};

/**
 * Shared by the three sliders in per cent, which spread it first and add their own path and label.
 * The satisfies check keeps the exact type of the object for that spread.
 */
const PER_CENT = {
  range: () => ({ min: 0, max: 100, step: 1 }),
  unit: { suffix: '%' },
} satisfies Partial<Field<DeviceInterface, HdrSettings, MessageId>>;

export const eotfSection = section<DeviceInterface, HdrSettings>({
  titleId: 'eotf-setting',
  setting: interfaceSetting('hdr', {
    tag: DeviceReportTag.interfaceHdrTag,
    send: putInterfaceLedhdr,
  }),
  feature: whenDescribed,
  fields: [
    { ...PER_CENT, kind: 'slider', path: 'eotf.shadowCompensation', labelId: 'shadow-compensation' },
    { ...PER_CENT, kind: 'slider', path: 'eotf.ambientLightCompensation', labelId: 'ambient-light-compensation' },
    { ...PER_CENT, kind: 'slider', path: 'eotf.clipLevel', labelId: 'clip-level' },
    { kind: 'switch', path: 'eotf.peakLumOverrideEnable', labelId: 'peak-lum-override-enable' },
    {
      kind: 'slider',
      path: 'eotf.peakLuminance',
      labelId: 'peak-luminance',
      // The peak can be set only while its override is on. The eotf part may be absent, and then
      // the slider is not offered either.
      isOffered: ({ eotf }) => eotf?.peakLumOverrideEnable === OnOff.on,
      range: () => ({ min: 100, max: 10_000, step: 1 }),
      unit: { suffix: 'nit' },
    },
  ],
});

/** The section that says how the LED wall on an output turns the levels of a picture into light. */
export const LedEotfSection = ({ record }: { record: DeviceInterface }) =>
  record.hdr.eotf && (
    <SettingSection
      section={eotfSection}
      things={[record]}
      onReset={() => void eotfSection.setting.set([record], (hdr) => ({ ...hdr, eotf: EOTF_DEFAULTS }))}
    />
  );
