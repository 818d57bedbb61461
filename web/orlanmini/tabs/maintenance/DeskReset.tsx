/*
 * Lets the operator choose a kind of reset, asks for consent in a dialog, and then starts the
 * reset. The button only opens the dialog; the request goes out when the dialog calls reset(). An
 * obstacle disables the choice and the button and is also handed to the dialog, since it may turn
 * up while the question is open. TaskProgress stands outside the dialog and so stays when that
 * closes.
 */
import { Radio } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitActionDialog } from '../../../kit/controls/modals';
import { resetDesk } from '../../maintenance/deskTasks';
import { FactoryResetMode } from '../../maintenance/resetOptions';
import { describeRefusal } from '../../messages/describeRefusal';
import { type PageMessageId, useFormatMessage } from '../../messages/lookup';
import type { DeskTabProps } from '../deskTab';
import { TaskProgress } from './TaskProgress';

/** The label of each kind of reset, and the question before it. */
const MODES: Readonly<Record<FactoryResetMode, [labelId: PageMessageId, questionId: PageMessageId]>> = {
  [FactoryResetMode.SAVE_DATA]: ['device-info-reset-saveUserData', 'device-info-reset-saveUserDataMsg'],
  [FactoryResetMode.SAVE_IP]: ['device-info-reset-saveIP', 'device-info-reset-saveIPMsg'],
  [FactoryResetMode.CLEAR_ALL]: ['device-info-reset-clearAll', 'device-info-reset-clearAllMsg'],
};

/** Gives the small desk the settings back with which it left the factory. */
export function DeskReset({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  // The choice starts with the mode that keeps user data, so a reset that clears more has to be
  // picked on purpose.
  const [mode, setMode] = useState(FactoryResetMode.SAVE_DATA);
  const [isAsking, setAsking] = useState(false);
  const title = formatMessage({ id: 'device-info-reset-title' });
  const reason = obstacle && formatMessage({ id: obstacle });

  // Gives the dialog undefined when resetDesk reports no failure, and otherwise the reason as a
  // text. The mode is the one chosen at the time of the call.
  async function reset(): Promise<string | undefined> {
    const failure = await resetDesk(desk, mode);
    return failure && describeRefusal(failure);
  }
  // Object.entries gives the keys of MODES as texts. They are turned back into numbers, because
  // the radio group would otherwise find no option equal to `mode`.
  return (
    <>
      <p>
        <Radio.Group
          aria-label={title}
          disabled={Boolean(obstacle)}
          value={mode}
          options={Object.entries(MODES).map(([value, [labelId]]) => ({
            value: Number(value),
            label: formatMessage({ id: labelId }),
          }))}
          onChange={({ target }) => setMode(target.value as FactoryResetMode)}
        />
      </p>
      <KitButton
        danger
        data-command="reset-desk"
        disabled={Boolean(obstacle)}
        title={reason}
        onClick={() => setAsking(true)}
      >
        {title}
      </KitButton>
      <TaskProgress sn={desk.sn} kind="reset" />
      {isAsking && (
        <KitActionDialog
          isDangerous
          obstacle={reason}
          title={title}
          okText={title}
          cancelText={formatMessage({ id: 'common-action-cancel' })}
          closeText={formatMessage({ id: 'common-operation-close' })}
          act={reset}
          onClose={() => setAsking(false)}
        >
          <p>
            <strong>{desk.deviceName}</strong>
          </p>
          <p>{formatMessage({ id: MODES[mode][1] })}</p>
          {mode === FactoryResetMode.SAVE_DATA && <p>{formatMessage({ id: 'mini-reset-keeps' })}</p>}
        </KitActionDialog>
      )}
    </>
  );
}
