import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { InputIp, IP_ADDRESS } from '../../../kit/controls/ipInput';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { useDraft } from '../../../kit/form/useDraft';
import { setInterfaceReverseControl } from '../../device/connectors/reverseControl';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { inputPictureSetting } from './inputPicture';

const LAST_PORT = 65_535;

/** Where the computer that feeds an input takes the mouse and the keys of the console. Without an address it does not. */
export function AdvancedTab({ record }: { record: DeviceInterface }) {
  const { sn, interfaceId, reverseControl } = record;
  const formatMessage = useFormatMessage();
  useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const { ip = '', port = 0 } = reverseControl ?? {};
  const draft = useDraft({ ip, port }, `${sn} ${interfaceId}`, {
    apply: (value) => setInterfaceReverseControl(interfaceId, value, { sn }),
  });
  if (!reverseControl) return null;

  // What locks the other settings of the input locks this one.
  const obstacle = inputPictureSetting.findObstacle(record) as MessageId | undefined;
  const isDisabled = obstacle !== undefined || draft.isApplying;
  const isWhole = draft.value.ip === '' || IP_ADDRESS.test(draft.value.ip);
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
