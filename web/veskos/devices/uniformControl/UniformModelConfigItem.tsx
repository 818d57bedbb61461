import { CustomSwitch, SelectWithSuffix, StateMark, type Tone } from '../../../kit/controls/smallControls';
import type { ModelUniformStatus } from '../../device/core/uniformStatusStore';
import type { ModelId } from '../../foundation/enums/device';
import { PtpStatus } from '../../foundation/enums/synchronisation';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import type { DeviceRecord } from '../../foundation/types/device';
import type { UniformControl } from '../../foundation/types/deviceSettings';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SyncSourceRow } from '../settings/SyncSourceRow';
import { OutsideSyncSource } from './OutsideSyncSource';

const PTP_STATES: Record<PtpStatus, { tone: Tone; textId: MessageId }> = {
  [PtpStatus.closed]: { tone: 'quiet', textId: 'uniform-control-ptp-closed' },
  [PtpStatus.locking]: { tone: 'attention', textId: 'uniform-control-ptp-locking' },
  [PtpStatus.locked]: { tone: 'good', textId: 'uniform-control-ptp-locked' },
};

interface UniformModelConfigItemProps {
  name: string;
  isSupportSelectedMajor: boolean;
  modelIds: readonly ModelId[];
  majorOptions: readonly { sn: string; ip: string; name: string }[];
  index: number;
  engineCommonData: { name: string };
  curWorkInfo: { advanceCtrl: readonly UniformControl[] };
  deviceList: readonly DeviceRecord[];
  allDeviceList: readonly DeviceRecord[];
  advancedDisabled: boolean;
  /** Why the setting is disabled. */
  obstacle?: string;
  curEngineUniformStatusData: readonly ModelUniformStatus[];
  handleAdvancedUniformChange(isOn: boolean, modelIds: readonly ModelId[]): void;
  onChangeMaster(sn: string, modelIds: readonly ModelId[]): void;
}

/** The setting of a group of models: whether they switch in step, and which device leads. */
export function UniformModelConfigItem(props: UniformModelConfigItemProps) {
  const { name, isSupportSelectedMajor, modelIds, engineCommonData, curWorkInfo, index } = props;
  const { advancedDisabled, obstacle } = props;
  const formatMessage = useFormatMessage();
  const setting = curWorkInfo.advanceCtrl.find(({ modelId }) => modelIds.includes(modelId));
  const isOn = Boolean(setting?.enable);
  return (
    <section className="uniform-item" data-models={modelIds.join()} data-first={index === 0}>
      <header>
        <h2>
          {isSupportSelectedMajor && <span className="ellipsis">{engineCommonData.name}</span>}
          <span className={isSupportSelectedMajor ? 'quiet' : undefined}>
            {isSupportSelectedMajor ? `(${name})` : name}
          </span>
        </h2>
        <CustomSwitch
          size="small"
          aria-label={`${formatMessage({ id: 'common-work-mode' })}${colon()}${name}`}
          checked={isOn}
          disabled={advancedDisabled}
          title={obstacle}
          onChange={(isNowOn: boolean) => props.handleAdvancedUniformChange(isNowOn, modelIds)}
        />
      </header>
      <div className="row">
        <span className="quiet">{formatMessage({ id: 'device-main-node' })}</span>
        {isSupportSelectedMajor ? (
          <PrimaryChoice {...props} setting={setting} isOn={isOn} />
        ) : (
          <FixedPrimary {...props} setting={setting} />
        )}
      </div>
      {isOn && <SyncSource {...props} setting={setting} />}
      {!isSupportSelectedMajor && <PtpLine {...props} setting={isOn ? setting : undefined} />}
    </section>
  );
}

interface OfSetting extends UniformModelConfigItemProps {
  setting: UniformControl | undefined;
}

function PrimaryChoice(props: OfSetting & { isOn: boolean }) {
  const { setting, isOn, obstacle, majorOptions, modelIds, deviceList, onChangeMaster, name } = props;
  const formatMessage = useFormatMessage();
  const chosen = setting?.masterDevice;
  const isKnown = deviceList.some(({ sn }) => sn === chosen);
  return (
    <div className="primary">
      <SelectWithSuffix<string | null>
        aria-label={`${formatMessage({ id: 'device-main-node' })}${colon()}${name}`}
        placeholder={isOn ? formatMessage({ id: 'device-uniform-holder' }) : undefined}
        // Without any value, the field would go on showing a choice that was refused.
        value={isOn && isKnown && chosen ? chosen : null}
        options={majorOptions.map(({ sn, ip, name: text }) => ({ value: sn, label: `${text} (${ip})` }))}
        disabled={!isOn || Boolean(obstacle)}
        title={obstacle}
        onChange={(sn) => sn && onChangeMaster(sn, modelIds)}
      />
      {isOn && chosen && !isKnown && (
        <p className="flaw" role="alert">
          {formatMessage({ id: 'device-uniform-upload' })}
        </p>
      )}
    </div>
  );
}

/** The primary device, where it cannot be chosen. It may be outside the project. */
function FixedPrimary({ setting, allDeviceList }: OfSetting) {
  const primary = allDeviceList.find(({ sn }) => sn === setting?.masterDevice);
  return <span className="primary ellipsis">{primary ? `${primary.deviceName} (${primary.ip})` : '--'}</span>;
}

function SyncSource({ setting, deviceList, allDeviceList, isSupportSelectedMajor }: OfSetting) {
  const isPrimary = ({ sn }: DeviceRecord) => sn === setting?.masterDevice;
  const member = deviceList.find(isPrimary);
  if (member) return <SyncSourceRow sn={member.sn} className="row" />;
  const outsider = isSupportSelectedMajor ? undefined : allDeviceList.find(isPrimary);
  return outsider ? <OutsideSyncSource device={outsider} /> : null;
}

function PtpLine({ setting, modelIds, curEngineUniformStatusData }: OfSetting) {
  const formatMessage = useFormatMessage();
  const states = curEngineUniformStatusData
    .filter(({ modelId }) => modelIds.includes(modelId))
    .map(({ ptpStatus }) => ptpStatus);
  const { tone, textId } = PTP_STATES[setting?.masterDevice ? combineStates(states) : PtpStatus.closed];
  return (
    <div className="row">
      <span className="quiet">PTP</span>
      <StateMark tone={tone}>{formatMessage({ id: textId })}</StateMark>
    </div>
  );
}

function combineStates(states: readonly PtpStatus[]): PtpStatus {
  if (states.includes(PtpStatus.locking)) return PtpStatus.locking;
  return states.length === 0 || states.includes(PtpStatus.closed) ? PtpStatus.closed : PtpStatus.locked;
}
