import { useMemo } from 'react';
import { hasPart } from '../../../common/isEqual';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { withoutChange } from '../../../kit/form/withoutChange';
import { putDeviceSerialCom } from '../../api/endpoints/nodeSerial';
import { changeUntilShown } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { keepDrafts } from '../../device/settings/keepDrafts';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { SerialPortSettings } from '../../foundation/types/deviceSettings';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

type Choice = readonly [value: number, labelId?: MessageId];

const BAUD_RATES = [1200, 2400, 4800, 9600, 19_200, 38_400, 57_600, 115_200];
const LONGEST_WAIT_MS = 60_000;

/**
 * The choices for each setting of the port. Equipment at the other end understands nothing until all of them are as its
 * manual says.
 */
const CHOICES: Readonly<Record<Exclude<keyof SerialPortSettings, 'waitTime'>, readonly Choice[]>> = {
  baudRate: BAUD_RATES.map((rate) => [rate]),
  dataBits: [[5], [6], [7], [8]],
  parity: [
    [0, 'com-parity-none'],
    [1, 'com-parity-odd'],
    [2, 'com-parity-even'],
  ],
  stopBits: [[1], [1.5], [2]],
};

const LABELS = {
  baudRate: 'baud-rate',
  dataBits: 'data-bits',
  parity: 'parity-bit',
  stopBits: 'stop-bits',
} as const satisfies Record<keyof typeof CHOICES, MessageId>;

interface SerialPortFormProps {
  sn: string;
  settings: SerialPortSettings;
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
}

/** Changes the settings that the operator has edited. A request carries all, and others may have changed the rest. */
export function applySerialPort(sn: string, edited: SerialPortSettings): Promise<boolean> {
  const read = () => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.comInData) ?? edited;
  const opened = read();
  const build = () => withoutChange(read(), edited, opened);
  return changeUntilShown(
    sn,
    DeviceStoreKey.comInData,
    (device) => putDeviceSerialCom(build(), device),
    () => hasPart(read(), build()),
  );
}

const left = keepDrafts<SerialPortSettings>();

export function SerialPortForm({ sn, settings, obstacle }: SerialPortFormProps) {
  const formatMessage = useFormatMessage();
  const table = useMemo((): DraftSection<SerialPortSettings> => {
    const findObstacle = () => obstacle;
    return {
      titleId: 'device-attribute-base',
      fields: [
        ...(Object.keys(CHOICES) as (keyof typeof CHOICES)[]).map(
          (path): Field<Draft<SerialPortSettings>, SerialPortSettings> => ({
            kind: 'select',
            path,
            labelId: LABELS[path],
            findObstacle,
            options: () => CHOICES[path].map(([value, labelId]) => ({ value, labelId: labelId ?? String(value) })),
          }),
        ),
        {
          kind: 'number',
          path: 'waitTime',
          labelId: 'com-wait-time',
          isExact: true,
          findObstacle,
          range: () => ({ min: 0, max: LONGEST_WAIT_MS }),
          unit: { suffix: 'ms' },
        },
      ],
    };
  }, [obstacle]);
  const draft = useDraft(settings, sn, {
    apply: (wanted) => applySerialPort(sn, wanted),
    left,
  });
  return (
    <SettingSection section={draft.toSection(table)} things={draft.things}>
      <KitButton
        type="primary"
        disabled={!draft.isChanged || draft.isFlawed || obstacle !== undefined}
        title={obstacle && formatMessage({ id: obstacle })}
        loading={draft.isApplying}
        onClick={() => void draft.apply()}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </SettingSection>
  );
}
