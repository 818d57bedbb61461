import type { Field } from '../../../kit/form/section';
import { putInterfaceColorDepth, putInterfaceColorSpace } from '../../api/endpoints/interfaceTiming';
import { ColorDepth } from '../../foundation/enums/colour';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { PresetAndActual } from '../../foundation/types/signalColour';
import { getColourFieldState, listColourOptions } from '../capabilities/colourFeatures';
import { type DeviceInterface, interfaceSetting } from '../settings/interfaceSetting';
import { section, whenDescribed } from '../settings/section';
import { findInterface } from './connectorLabel';
import { isInterfaceColourCarried } from './interfaceBandwidth';

type ColourField = 'colorSpace' | 'colorDepth';

/** A colour setting of one connector that is sent only when its device can carry it. */
const colourSetting = (field: ColourField, send: typeof putInterfaceColorSpace | typeof putInterfaceColorDepth) =>
  interfaceSetting(field, {
    isSingle: true,
    pace: 'end',
    async check(sn, entries) {
      const verdicts = await Promise.all(
        entries.map((entry) => {
          const record = findInterface(sn, entry.interfaceId);
          const { preset } = entry[field] as InterfaceRecord[ColourField];
          return record ? isInterfaceColourCarried({ ...record, sn }, { tag: field, value: preset }) : true;
        }),
      );
      return !verdicts.includes(false);
    },
    send: (entries, _seq, device) => send(entries as never, device),
  });

type ColourRow = Field<DeviceInterface, PresetAndActual<number>, MessageId>;

/** What there is to choose follows the description and the work mode of the device. */
const toRow = (field: ColourField, labelId: MessageId): ColourRow => ({
  ...{ kind: 'select', path: 'preset', labelId },
  isOffered: (_, record) => getColourFieldState(field, record, 'output')?.isSupport ?? true,
  options: (record) => listColourOptions(field, getColourFieldState(field, record, 'output')),
  findObstacle: (_, record) =>
    getColourFieldState(field, record, 'output')?.isEditable === false ? 'colour-fixed-by-card' : undefined,
});

/** The sampling of connectors that have colours of their own. */
export const connectorColourSpaceSection = section({
  titleId: 'device-attribute-sampling',
  setting: colourSetting('colorSpace', putInterfaceColorSpace),
  feature: whenDescribed,
  fields: [toRow('colorSpace', 'device-attribute-sampling')],
});

export const connectorColourDepthSection = section({
  titleId: 'device-attribute-bitDepth',
  setting: colourSetting('colorDepth', putInterfaceColorDepth),
  feature: whenDescribed,
  // A connector whose depth was never set says 0.
  fields: [{ ...toRow('colorDepth', 'device-attribute-bitDepth'), standIn: ({ preset }) => preset || ColorDepth.bit8 }],
});
