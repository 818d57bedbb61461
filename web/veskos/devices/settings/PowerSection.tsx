import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { putNodePower } from '../../api/endpoints/nodeSettings';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { PowerMode } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { nodeIdOf } from './nodeSettings';
import { ScreensAtStake } from './ScreensAtStake';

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

  async function carryOut(action: PowerAction): Promise<Failure | undefined> {
    const reply = await putNodePower({ nodeId: nodeIdOf(sn), command: ACTIONS[action].command }, { sn });
    return isSuccess(reply) ? undefined : reply;
  }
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
          act={() => carryOut(asked)}
          onClose={() => ask(undefined)}
        >
          <p>{formatMessage({ id: ACTIONS[asked].questionId })}</p>
          <ScreensAtStake snList={[sn]} />
        </ActionDialog>
      )}
    </FoldingSection>
  );
}
