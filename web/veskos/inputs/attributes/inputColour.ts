// The colours that an input takes its source to have, and how it reads HDR pictures.
import type { Field } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { putInterfaceHdr } from '../../api/endpoints/interfaceTiming';
import { getActualRange, isHdrInEffect, readHdrFieldSupport } from '../../device/capabilities/hdrRules';
import { createHdrFields } from '../../device/settings/hdrFields';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { connectorColourSection } from '../../device/timing/connectorColour';
import { findInterface } from '../../device/timing/connectorLabel';
import { ColorGamut, DynamicRangeMode } from '../../foundation/enums/colour';
import { InterfaceType } from '../../foundation/enums/interface';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { DYNAMIC_RANGE_OPTIONS } from '../../foundation/tables/colourOptions';
import type { HdrOverrides, HdrSettings } from '../../foundation/types/signalColour';

export const inputColourSections = (
  ['colorSpace', 'colorDepth', 'colorRange', 'dynamicRange', 'colorGamut'] as const
).map((field) => connectorColourSection(field, 'input'));

const rangeOf = ({ colorDynamicRange }: DeviceInterface) => getActualRange(colorDynamicRange);

/** What a card lists for each dynamic range. An entry counts when it is for any of the connector's categories. */
function getHdrValueControls(record: DeviceInterface) {
  const { type, interfaceType } = record.auxiliaryInfo.connectorInfo;
  const ranges = readDeviceXml(record.sn)?.subcard(record.modelId)?.connectorType(type)?.child('DynamicRange');
  const hdr = ranges?.list('HDR.Interface').find((entry) => (entry.number('Type') ?? 0) & interfaceType);
  return readHdrFieldSupport(rangeOf(record), record.hdr, { hdr, sdr: ranges?.child('SDR') });
}

/** The light around the display, for which HDR pictures are fitted. Only some devices report it. */
const ambientFields = (['hdr10', 'hlg'] as const).map(
  (part): Field<DeviceInterface, HdrSettings, MessageId> => ({
    kind: 'slider',
    path: `${part}.envLuminance`,
    labelId: 'input-ambient-brightness',
    isOffered: ({ [part]: values }, record) =>
      values.envLuminance !== undefined && rangeOf(record) === DynamicRangeMode[part === 'hlg' ? 'HLG' : 'HDR10'],
    range: () => ({ min: 0, max: 1000, step: 1 }),
    unit: { suffix: 'nit' },
  }),
);

/** How a connector fits pictures to the brightness of a display. Inputs and outputs have it alike. */
export const connectorHdrSection = section<DeviceInterface, HdrSettings>({
  titleId: 'device-attribute-dynamicRange',
  setting: interfaceSetting('hdr', {
    tag: DeviceReportTag.interfaceHdrTag,
    send: putInterfaceHdr,
  }),
  feature: whenDescribed,
  fields: [...createHdrFields(getHdrValueControls, rangeOf), ...ambientFields],
});

/** The connectors that can take another light level than the one that their source states. */
const MAX_CLL_CONNECTORS: readonly InterfaceType[] = [InterfaceType.DP_1_2, InterfaceType.SDI_12G];

const canOverwriteMaxCll = (record: Pick<DeviceInterface, 'auxiliaryInfo'> | undefined) =>
  record !== undefined && MAX_CLL_CONNECTORS.includes(record.auxiliaryInfo.connectorInfo.type);

/** The values of an input that was never told otherwise. It believes its source. */
const HDR_DEFAULT_VALUES: HdrOverrides = {
  dynamicRange: DynamicRangeMode.fromInput,
  pqMode: OnOff.off,
  maxCllOverWrite: OnOff.off,
  maxCll: 1000,
};

const hasHdr = ({ dynamicRange }: HdrOverrides, { colorDynamicRange }: DeviceInterface) =>
  isHdrInEffect(colorDynamicRange, { dynamicRange });

const overridesSetting = interfaceSetting('hdrOverrides', {
  tag: DeviceReportTag.interfaceHdrConfigTag,
  send(entries, device) {
    const list = entries.map(({ interfaceId, hdrOverrides: { maxCllOverWrite, ...values } = HDR_DEFAULT_VALUES }) => ({
      interfaceId,
      ...values,
      ...(canOverwriteMaxCll(findInterface(device.sn, interfaceId)) && { maxCllOverWrite }),
    }));
    return putInterfaceHdr({ list }, device);
  },
}) as Setting<DeviceInterface, HdrOverrides>;

/** What an input takes its source for, whatever the source says of itself. Only some inputs have these values. */
export const hdrOverridesSection = section<DeviceInterface, HdrOverrides>({
  titleId: 'device-attribute-sourceOverwriting',
  setting: overridesSetting,
  feature: whenDescribed,
  fields: [
    {
      kind: 'select',
      path: 'dynamicRange',
      labelId: 'device-interface-attr-format2',
      options: () => DYNAMIC_RANGE_OPTIONS,
    },
    { kind: 'switch', path: 'pqMode', labelId: 'device-interface-attr-pq-mode', isOffered: hasHdr },
    {
      kind: 'switch',
      path: 'maxCllOverWrite',
      labelId: 'device-max-cll-overwrite',
      isOffered: (overrides, record) => hasHdr(overrides, record) && canOverwriteMaxCll(record),
    },
    {
      kind: 'slider',
      path: 'maxCll',
      labelId: 'device-attribute-maxLight',
      range: () => ({ min: 100, max: 10_000, step: 1 }),
      unit: { suffix: 'nit' },
      isOffered: (overrides, record) =>
        hasHdr(overrides, record) && (!canOverwriteMaxCll(record) || overrides.maxCllOverWrite === OnOff.on),
    },
  ],
});

/**
 * Lets an input believe its source again. How its pictures are fitted to the display stays, and so does what has been
 * set since the record was read.
 */
export const resetHdrOverrides = (record: DeviceInterface): Promise<boolean> =>
  overridesSetting.set([record], (now) => {
    const known = record.hdrOverrides;
    const newer = Object.entries(now).filter(([field, value]) => value !== known?.[field as keyof HdrOverrides]);
    return { ...HDR_DEFAULT_VALUES, ...Object.fromEntries(newer) };
  });

/** The gamut in force. */
export const getActualGamut = ({ colorGamut: { preset, actual } }: DeviceInterface) =>
  preset === ColorGamut.fromInput ? actual : preset;
