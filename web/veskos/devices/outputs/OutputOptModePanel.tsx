import { useMemo } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { Option } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { postInterfaceSendmode } from '../../api/endpoints/interfaceFiles';
import { isOptSendModeSupported } from '../../device/capabilities/interfaceFeatures';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { section, whenDescribed } from '../../device/settings/section';
import { OptSendMode } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { ScreensAtStake } from '../settings/ScreensAtStake';

const MODES: readonly Option<MessageId>[] = [
  { value: OptSendMode.compatible, labelId: 'opt-compatible-mode' },
  { value: OptSendMode.single, labelId: 'opt-single-mode' },
  { value: OptSendMode.multi, labelId: 'opt-multi-mode' },
];

export const sendModeSetting = interfaceSetting('sendMode', {
  send: (entries, device) =>
    postInterfaceSendmode(
      entries.map(({ interfaceId, sendMode = OptSendMode.compatible }) => ({ interfaceId, sendMode })),
      device,
    ),
}) as Setting<DeviceInterface, OptSendMode>;

/** The panel that says for which kind of fibre each OPT output of a device sends. */
export function OutputOptModePanel({ sn }: { sn: string }) {
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? [];
  const outputs = interfaces.filter(isOptSendModeSupported);
  if (outputs.length === 0) return null;
  return (
    <FoldingSection titleId="OPT">
      {/* A change of mode interrupts what the outputs send. */}
      <ScreensAtStake snList={[sn]} messageId="vpu-on-air" />
      {outputs.map((record) => (
        <OptModeRow key={record.interfaceId} record={{ ...record, sn }} />
      ))}
    </FoldingSection>
  );
}

function OptModeRow({ record }: { record: DeviceInterface }) {
  // The name is printed on the device without its dashes.
  const label = record.general.name.replaceAll('-', '') as MessageId;
  const table = useMemo(
    () =>
      section<DeviceInterface, OptSendMode>({
        titleId: label,
        setting: sendModeSetting,
        feature: whenDescribed,
        fields: [
          {
            kind: 'buttons',
            path: '',
            labelId: label,
            options: () => MODES,
            standIn: (mode: OptSendMode | undefined) => mode ?? OptSendMode.compatible,
          },
        ],
      }),
    [label],
  );
  return <SectionRows section={table} things={[record]} />;
}
