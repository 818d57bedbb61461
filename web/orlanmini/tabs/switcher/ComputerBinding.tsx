/*
 * Shows whom a small desk is bound to and sends the request that binds it to this computer or
 * frees it. The state is derived from the `binding` prop on each render and is not changed here
 * after a request, so a new label needs a new prop. A click acts at once unless the desk is bound
 * elsewhere, in which case a dialog asks first. Both ways go through `bind`, but a refusal of the
 * direct one shows in the alert, while the dialog gets its own as the result of `act`.
 */
import { Alert } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitActionDialog } from '../../../kit/controls/modals';
import { isBoundElsewhere, isBoundHere, postVideoStationClientBinding } from '../../link/deskBindings';
import { describeRefusal } from '../../messages/describeRefusal';
import { type PageMessageId, useFormatMessage } from '../../messages/lookup';
import { useRefusal } from '../../page/useRefusal';
import type { DeskBinding } from '../../stores/miniPageStore';
import type { DeskTabProps } from '../deskTab';

/** Says whether the small desk works for this computer, and lets the operator change that. */
export function ComputerBinding({ desk, binding, obstacle }: DeskTabProps & { binding: DeskBinding }) {
  const formatMessage = useFormatMessage();
  const [isWaiting, setWaiting] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const [refusal, setRefusal] = useRefusal(desk.deviceName || desk.sn);
  const isHere = isBoundHere(binding);
  const isForeign = isBoundElsewhere(binding);
  // The order matters: `some` is left for a desk whose `uuid` is set but which neither check
  // claims, and `none` for one with an empty `uuid`.
  const state = isHere ? 'here' : isForeign ? 'another' : binding.uuid ? 'some' : 'none';
  const actionId: PageMessageId = isHere ? 'unbind-local' : 'bind-local';
  const reason = obstacle && formatMessage({ id: obstacle });

  // Resolves to the text of the refusal, or to nothing on success, which is why `bindAtOnce` can
  // pass the result straight on and thereby clear an older alert.
  async function bind(isBound: boolean): Promise<string | undefined> {
    const failure = await postVideoStationClientBinding(desk, isBound);
    return failure && describeRefusal(failure);
  }

  async function bindAtOnce(): Promise<void> {
    setWaiting(true);
    // The direction is the opposite of what the operator saw when clicking, since `isHere` belongs
    // to that render.
    setRefusal(await bind(!isHere));
    setWaiting(false);
  }

  return (
    <section>
      <h2>{formatMessage({ id: 'mini-binding-computer' })}</h2>
      <div className="binding-row">
        <span role="status" data-state={state}>
          {formatMessage({ id: `mini-binding-${state}` })}
        </span>
        <KitButton
          type={isHere ? 'default' : 'primary'}
          loading={isWaiting}
          disabled={Boolean(obstacle)}
          title={reason}
          onClick={isForeign ? () => setAsking(true) : () => void bindAtOnce()}
        >
          {formatMessage({ id: actionId })}
        </KitButton>
      </div>
      {refusal && <Alert type="error" showIcon title={refusal} />}
      <p className="quiet">
        {formatMessage({ id: 'bind-local-tooltip-line1' })}
        <br />
        {formatMessage({ id: 'bind-local-tooltip-line2' })}
      </p>
      {isAsking && (
        <KitActionDialog
          obstacle={reason}
          title={formatMessage({ id: 'bind-local' })}
          okText={formatMessage({ id: 'common-action-confirm' })}
          cancelText={formatMessage({ id: 'common-action-cancel' })}
          closeText={formatMessage({ id: 'common-operation-close' })}
          // The desk may have come to this computer since the question was asked, and must not be let go by the answer.
          act={() => bind(true)}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: 'mini-binding-another-question' })}</p>
        </KitActionDialog>
      )}
    </section>
  );
}
