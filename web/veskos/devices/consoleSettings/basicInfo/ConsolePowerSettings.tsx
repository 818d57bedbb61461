/*
 * Asks one question before the console is restarted or shut down, and then sends the request. Both
 * buttons write to powerDialogState, and the dialog shows whatever mode stands there, so its open
 * state lives in an atom and not in this component. The dialog takes its texts from TEXTS, warns
 * about the screens at stake and reports success by a toast, while a failure goes back to
 * ActionDialog.
 */
import { useEffect } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { sendOnce } from '../../../api/changes/confirmChange';
import type { Failure } from '../../../api/client/serviceReply';
import { putVideoStationSystemPower } from '../../../api/endpoints/videoStation';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { PowerMode } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { type ConsolePower, powerDialogState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../../settings/ScreensAtStake';

type Texts = Readonly<Record<'labelId' | 'questionId' | 'doneId', MessageId>>;

/**
 * The record is keyed by ConsolePower, so a further mode without texts does not compile. The
 * labelId serves both as the title of the dialog and as the text of its confirming button.
 */
const TEXTS: Readonly<Record<ConsolePower, Texts>> = {
  [PowerMode.restart]: {
    labelId: 'common-action-reboot',
    questionId: 'device-restart-alert-tips',
    doneId: 'panel-restart-loading',
  },
  [PowerMode.softShowdown]: {
    labelId: 'common-action-shutdown',
    questionId: 'device-shutdown-alert-tips',
    doneId: 'panel-turnoff-loading',
  },
};

/** The buttons that restart the console or shut it down, after one question. */
export function ConsolePowerSettings() {
  const formatMessage = useFormatMessage();
  const { visible, mode } = useAtomValue(powerDialogState);
  const ask = (next: ConsolePower) => powerDialogState.set({ visible: true, mode: next });
  // The mode is kept on closing, as the state needs one even when nothing is shown. It is read
  // with get() at the time of the call, so an old copy of this function cannot write back an old
  // mode.
  const close = () => powerDialogState.set({ ...powerDialogState.get(), visible: false });
  // The atom outlives this section. Without the cleanup, a question left open would be there again
  // on the next visit. The copy of close from the first render will do, since it uses nothing but
  // the atom.
  useEffect(() => close, []);
  return (
    <div className="actions">
      <KitButton type="primary" data-command="restart-console" onClick={() => ask(PowerMode.restart)}>
        {formatMessage({ id: 'common-action-reboot' })}
      </KitButton>
      <KitButton type="primary" danger data-command="shut-down-console" onClick={() => ask(PowerMode.softShowdown)}>
        {formatMessage({ id: 'common-action-shutdown' })}
      </KitButton>
      {visible && <PowerDialog mode={mode} onClose={close} />}
    </div>
  );
}

function PowerDialog({ mode, onClose }: { mode: ConsolePower; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const { labelId, questionId, doneId } = TEXTS[mode];
  const devices = useDeviceListStore(({ deviceList }) => deviceList);

  async function carryOut(): Promise<Failure | undefined> {
    // The failure is returned and not shown here, because ActionDialog needs it to tell how the
    // action went. The toast appears only when there is none.
    const failure = await sendOnce(putVideoStationSystemPower({ mode }));
    if (!failure) toast.info(formatMessage({ id: doneId }));
    return failure;
  }
  return (
    <ActionDialog isDangerous titleId={labelId} okId={labelId} act={carryOut} onClose={onClose}>
      <p>{formatMessage({ id: questionId })}</p>
      <ScreensAtStake snList={devices.map(({ sn }) => sn)} messageId="console-power-uncontrolled" />
    </ActionDialog>
  );
}
