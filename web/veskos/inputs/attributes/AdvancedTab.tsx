import { useEffect } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { InputIp, IP_ADDRESS } from '../../../kit/controls/ipInput';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { FoldingSection, SettingSection } from '../../../kit/form/SettingSection';
import { useDraft } from '../../../kit/form/useDraft';
import { useObstacle } from '../../../kit/form/useObstacle';
import { setInterfaceReverseControl } from '../../device/connectors/reverseControl';
import { deviceManager } from '../../device/core/DeviceManager';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { keepDrafts } from '../../device/settings/keepDrafts';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SettingNotes } from '../../foundation/ui/SettingNotes';
import { inputGainSection, readDriveSupport } from './inputGain';
import { inputPictureSetting } from './inputPicture';

const LAST_PORT = 65_535;

const left = keepDrafts<{ ip: string; port: number }>();

export function AdvancedTab({ record }: { record: DeviceInterface }) {
  return (
    <>
      <InputGain record={record} />
      <RemoteControl record={record} />
    </>
  );
}

const GAIN_NOTES = {
  driverModeSupport: ['input-gain-tips-amplitude-adaptive', 'input-gain-tips-amplitude-enhanced'],
  eqSettingSupport: ['input-gain-tips-eq'],
  cdrSettingSupport: ['input-gain-tips-cdr'],
} as const satisfies Record<keyof ReturnType<typeof readDriveSupport>, readonly MessageId[]>;

/** Helps a weak signal. Draws nothing for an input whose card has none of these settings. */
function InputGain({ record }: { record: DeviceInterface }) {
  const { sn, interfaceId } = record;
  useDeviceSection(sn, DeviceStoreKey.xml);
  const support = readDriveSupport(record);
  const notes = Object.entries(GAIN_NOTES).flatMap(([name, ids]) => (support[name as keyof typeof support] ? ids : []));
  const isOffered = notes.length > 0;
  // A device tells nobody when another console has changed its levels.
  useEffect(() => {
    if (isOffered) void deviceManager.reloadSections(sn, [DeviceStoreKey.interfaceList], 'background');
  }, [isOffered, sn, interfaceId]);
  return (
    <SettingSection
      section={inputGainSection}
      things={[record]}
      above={<SettingNotes ids={['input-gain-tips-title', ...notes]} />}
    />
  );
}

/**
 * Where the computer that feeds an input takes the mouse and the keys of the console. Without an address it does not.
 */
function RemoteControl({ record }: { record: DeviceInterface }) {
  const { sn, interfaceId, reverseControl } = record;
  const formatMessage = useFormatMessage();
  // What locks the other settings of the input locks this one.
  const obstacle = useObstacle(inputPictureSetting, record) as MessageId | undefined;
  const { ip = '', port = 0 } = reverseControl ?? {};
  const draft = useDraft({ ip, port }, `${sn} ${interfaceId}`, {
    apply: (value) => setInterfaceReverseControl(interfaceId, value, { sn }),
    left,
  });
  if (!reverseControl) return null;

  const isDisabled = obstacle !== undefined || draft.isApplying;
  // Nothing listens at port 0, which an input has until another one is set.
  const isWhole = draft.value.ip === '' || (IP_ADDRESS.test(draft.value.ip) && draft.value.port > 0);
  const change = (part: Partial<typeof draft.value>) =>
    void draft.setting.set(draft.things, (old) => ({ ...old, ...part }));
  const [addressLabel, portLabel] = [formatMessage({ id: 'ptz-signal-ip' }), formatMessage({ id: 'ptz-signal-port' })];
  return (
    <FoldingSection titleId="remote-ctl-settings">
      <div className="fenn-field-row">
        <span className="fenn-field-label">{addressLabel}</span>
        <InputIp
          aria-label={addressLabel}
          value={draft.value.ip}
          disabled={isDisabled}
          onChange={(address) => change({ ip: address })}
        />
      </div>
      <div className="fenn-field-row">
        <span className="fenn-field-label">{portLabel}</span>
        <KitInputNumber
          aria-label={portLabel}
          value={draft.value.port}
          min={0}
          max={LAST_PORT}
          disabled={isDisabled}
          onComplete={(next) => change({ port: Number(next) })}
        />
      </div>
      <KitButton
        type="primary"
        title={obstacle && formatMessage({ id: obstacle })}
        disabled={isDisabled || !draft.isChanged || !isWhole}
        loading={draft.isApplying}
        onClick={draft.apply}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </FoldingSection>
  );
}
