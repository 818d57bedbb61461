import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { PowerMode } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ScreensAtStake } from './ScreensAtStake';
import { switchPower } from './switchPower';

type PowerAction = 'reboot' | 'shutdown';

const ACTIONS: Readonly<Record<PowerAction, { command: PowerMode; labelId: MessageId; questionId: MessageId }>> = {
  reboot: {
    command: PowerMode.restart,
    labelId: 'common-action-reboot',
    questionId: 'device-info-restart-alert',
  },
  shutdown: {
    command: PowerMode.hardShutdown,
    labelId: 'common-action-shutdown',
    questionId: 'device-info-shutdown-alert',
  },
};

/** The section that restarts a device or shuts it down, after one question that names the screens which go dark. */
export function PowerSection({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const [asked, ask] = useState<PowerAction>();
  const obstacleId = useDeviceObstacle(sn);
  return (
    <FoldingSection titleId="device-info-power-title">
      <div className="power-buttons">
        {(Object.keys(ACTIONS) as PowerAction[]).map((action) => (
          <KitButton
            key={action}
            danger
            data-command={action}
            disabled={obstacleId !== undefined}
            title={obstacleId && formatMessage({ id: obstacleId })}
            onClick={() => ask(action)}
          >
            {formatMessage({ id: ACTIONS[action].labelId })}
          </KitButton>
        ))}
      </div>
      {asked && (
        <ActionDialog
          isDangerous
          titleId={ACTIONS[asked].labelId}
          okId={ACTIONS[asked].labelId}
          act={() => switchPower(sn, ACTIONS[asked].command)}
          onClose={() => ask(undefined)}
        >
          <p>{formatMessage({ id: ACTIONS[asked].questionId })}</p>
          <ScreensAtStake snList={[sn]} />
        </ActionDialog>
      )}
    </FoldingSection>
  );
}
