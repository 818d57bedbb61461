import type { Option } from '../../../kit/form/section';
import { putInterfaceColorDepth, putInterfaceColorSpace } from '../../api/endpoints/interfaceTiming';
import { ColorSpace } from '../../foundation/enums/colour';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { type DeviceInterface, interfaceSetting } from '../settings/interfaceSetting';
import { section } from '../settings/section';
import { findInterface } from './connectorLabel';
import { isInterfaceColourCarried } from './interfaceBandwidth';

const SPACE_NAMES: Readonly<Record<number, string>> = {
  [ColorSpace.RGB444]: 'RGB 4:4:4',
  [ColorSpace.YCbCr444]: 'YCbCr 4:4:4',
  [ColorSpace.YCbCr422]: 'YCbCr 4:2:2',
  [ColorSpace.YCbCr420]: 'YCbCr 4:2:0',
};

type Label = Option<MessageId>;
/** The names of colour spaces and depths are the same in every language. */
const toOption = (value: number, name: string): Label => ({ value, labelId: name as MessageId });

/** What the card allows for a connector in the work mode that its device is in. Without a description it is nothing. */
export function getSdiAdvancedConfig({ sn, interfaceIdObj, auxiliaryInfo }: DeviceInterface) {
  const { subCardModelId, capacity, type } = auxiliaryInfo.connectorInfo;
  const connectors =
    readDeviceXml(sn)
      ?.subcard(subCardModelId)
      ?.find('Connectors.DeviceMode', readDeviceBaseInfo(sn)?.mode?.workMode)
      ?.find('Capacitys.Capacity', capacity)
      ?.list('Connector')
      .filter((connector) => connector.number('Type') === type) ?? [];
  const own = connectors.find((connector) => connector.number('Position') === interfaceIdObj.connectorId);
  const connector = own ?? connectors[0];
  return {
    colorSpaceConfig: (connector?.numbers('ColorSpace.ColorSpace.Enum') ?? []).map((space) =>
      toOption(space, SPACE_NAMES[space] ?? String(space)),
    ),
    colorDepthConfig: (connector?.numbers('ColorDepth.Enum') ?? []).map((depth) => toOption(depth, `${depth} bit`)),
  };
}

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

/** The colours of an SDI connector that shows a screen's picture beside another connector. */
export const sdiColourSpaceSection = section({
  titleId: 'sdi-colour',
  setting: colourSetting('colorSpace', putInterfaceColorSpace),
  fields: [
    {
      ...{ kind: 'select', path: 'preset', labelId: 'device-attribute-sampling' },
      options: (record) => getSdiAdvancedConfig(record).colorSpaceConfig,
    },
  ],
});

export const sdiColourDepthSection = section({
  titleId: 'sdi-colour',
  setting: colourSetting('colorDepth', putInterfaceColorDepth),
  fields: [
    {
      ...{ kind: 'select', path: 'preset', labelId: 'device-attribute-bitDepth' },
      options: (record) => getSdiAdvancedConfig(record).colorDepthConfig,
    },
  ],
});
