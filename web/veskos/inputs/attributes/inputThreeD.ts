import type { Setting } from '../../../kit/form/setting';
import { putInterfaceThreeD } from '../../api/endpoints/topology';
import { THREE_D_FORMAT_MESSAGES } from '../../device/connectors/interfaceFacts';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { describeInterface, section } from '../../device/settings/section';
import { ThreeDSourceFormat } from '../../foundation/enums/colour';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';

type ThreeD = NonNullable<InterfaceRecord['threeD']>;

const NAMES: Readonly<Partial<Record<ThreeDSourceFormat, MessageId>>> = {
  [ThreeDSourceFormat.FromInput]: 'dynamic-range-from-input',
  [ThreeDSourceFormat.none]: 'led-screen-attr-2d',
  ...THREE_D_FORMAT_MESSAGES,
};

const FORMATS = [
  ThreeDSourceFormat.FromInput,
  ThreeDSourceFormat.none,
  ThreeDSourceFormat.sideBySide,
  ThreeDSourceFormat.topBottom,
  ThreeDSourceFormat.framePacking,
].flatMap((value) => {
  const labelId = NAMES[value];
  return labelId ? { value, labelId } : [];
});

/** How the picture of an input holds one half for each eye, where its source does not say so. */
export const inputThreeDSection = section<DeviceInterface, ThreeD>({
  titleId: 'led-screen-attr-3d',
  setting: interfaceSetting('threeD', {
    pace: 'end',
    send: (entries, device) =>
      putInterfaceThreeD(
        entries.map(({ interfaceId, threeD }) => ({
          interfaceId,
          threeD: { presetSource: threeD?.presetSource ?? { sourceFormat: ThreeDSourceFormat.FromInput } },
        })),
        device,
      ),
  }) as Setting<DeviceInterface, ThreeD>,
  feature: (record) => describeInterface(record, 'ThreeD'),
  fields: [
    {
      kind: 'select',
      path: 'presetSource.sourceFormat',
      labelId: 'led-screen-video-source-format',
      options: () => FORMATS,
    },
  ],
});
