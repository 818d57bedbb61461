import { StateMark } from '../../../../kit/controls/smallControls';
import { PtzProtocolType, PtzSignalStatus } from '../../../foundation/enums/peripherals';
import { colon } from '../../../foundation/messages/colon';
import type { PtzSignalRecord } from '../../../foundation/types/peripherals';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

export const PROTOCOL_NAMES: Readonly<Record<PtzProtocolType, string>> = {
  [PtzProtocolType.ONVIF]: 'ONVIF',
  [PtzProtocolType.Visca]: 'VISCA',
};

interface PtzCameraCardProps {
  camera: PtzSignalRecord;
  onEdit(): void;
  onDelete(): void;
}

/** The card of one camera. Its stream address stays out of sight, because it may hold a password. */
export function PtzCameraCard({ camera, onEdit, onDelete }: PtzCameraCardProps) {
  const formatMessage = useFormatMessage();
  const { signalId, name, ip, port, protocolType, status } = camera;
  const isOnline = status === PtzSignalStatus.online;
  return (
    <li className="camera-card" data-camera={signalId}>
      <h2 className="ellipsis" title={name}>
        {name}
      </h2>
      <StateMark tone={isOnline ? 'good' : 'quiet'}>
        {formatMessage({ id: isOnline ? 'device-state-online' : 'offline' })}
      </StateMark>
      <p className="quiet">{`${PROTOCOL_NAMES[protocolType]} · ${ip}:${port}`}</p>
      <div className="card-tools">
        <IconButton
          icon="icon-bianji"
          data-command="edit"
          label={`${formatMessage({ id: 'common-action-edit' })}${colon()}${name}`}
          onClick={onEdit}
        />
        <IconButton
          icon="icon-shanchu"
          data-command="delete"
          label={`${formatMessage({ id: 'common-delete' })}${colon()}${name}`}
          onClick={onDelete}
        />
      </div>
    </li>
  );
}
