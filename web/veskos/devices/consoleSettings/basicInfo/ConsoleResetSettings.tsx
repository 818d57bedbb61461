/*
 * Resets the console in one of two ways, keeping its addresses or clearing everything, after a
 * question. The chosen mode picks the text of the question and goes to resetConsole, which reports
 * its progress through setPercent. While a percentage is known, the dialog shows a progress bar in
 * place of the question, and the mode and the button are locked.
 */
import { Progress, Radio } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { Failure } from '../../../api/client/serviceReply';
import { RestoreRetainMode } from '../../../foundation/enums/tasks';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { describeResetFailure, resetConsole } from './resetConsole';

const { SAVE_IP, CLEAR_ALL } = RestoreRetainMode;

/** The section that gives the console the settings back with which it left the factory. */
export function ConsoleResetSettings() {
  const formatMessage = useFormatMessage();
  // The choice that keeps the addresses is the starting one, so clearing everything takes a
  // deliberate click.
  const [mode, setMode] = useState<RestoreRetainMode>(SAVE_IP);
  const [isAsking, setAsking] = useState(false);
  // Undefined means that no reset is running, while 0 means that one has just begun. The checks
  // therefore compare with undefined; a plain truth test would take 0 for idle.
  const [percent, setPercent] = useState<number>();

  async function reset(): Promise<Failure | undefined> {
    // Set before the request, so that the bar replaces the question and the mode is locked from
    // the first moment.
    setPercent(0);
    const failure = await resetConsole(mode, setPercent);
    // This happens after a failure too, so the mode can be chosen again and the dialog shows its
    // question once more.
    setPercent(undefined);
    return failure;
  }
  return (
    <div className="actions">
      <Radio.Group
        aria-label={formatMessage({ id: 'device-info-reset-title' })}
        value={mode}
        disabled={percent !== undefined}
        options={[
          { value: SAVE_IP, label: formatMessage({ id: 'device-info-reset-saveIP' }) },
          { value: CLEAR_ALL, label: formatMessage({ id: 'device-info-reset-clearAll' }) },
        ]}
        onChange={({ target }) => setMode(target.value as RestoreRetainMode)}
      />
      <KitButton danger data-command="reset-console" loading={percent !== undefined} onClick={() => setAsking(true)}>
        {formatMessage({ id: 'device-info-reset-title' })}
      </KitButton>
      {isAsking && (
        <ActionDialog
          isDangerous
          titleId="device-info-reset-title"
          okId="device-info-reset-title"
          act={reset}
          explain={describeResetFailure}
          onClose={() => setAsking(false)}
        >
          {percent === undefined ? (
            <p>
              {formatMessage({
                id: mode === SAVE_IP ? 'device-info-reset-saveIPMsg' : 'device-info-reset-clearAllMsg',
              })}
            </p>
          ) : (
            <>
              <p>{formatMessage({ id: 'device-info-reset-setting' })}</p>
              <Progress percent={percent} status="active" />
            </>
          )}
        </ActionDialog>
      )}
    </div>
  );
}
