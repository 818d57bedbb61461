/*
 * Shows which switcher a small desk is bound to and sends another one when Apply is pressed. The
 * present binding comes in as a prop, the devices come from the page store, and the operator's
 * choice stays in local state. The select only changes that choice. `apply` posts it and then
 * either shows the refusal or drops the choice, so that the select shows the binding again.
 */
import { Alert, Select } from 'antd';
import { useId, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SWITCHER_MODELS } from '../../../veskos/foundation/tables/modelLists';
import { postVideoStationBinding } from '../../link/deskBindings';
import { describeRefusal } from '../../messages/describeRefusal';
import { useFormatMessage } from '../../messages/lookup';
import { useRefusal } from '../../page/useRefusal';
import { type DeskBinding, useMiniPageStore } from '../../stores/miniPageStore';
import type { DeskTabProps } from '../deskTab';

/** Says which switcher the small desk works, and lets the operator choose another one. */
export function SwitcherBinding({ desk, binding, obstacle }: DeskTabProps & { binding: DeskBinding }) {
  const formatMessage = useFormatMessage();
  const labelId = useId();
  const devices = useMiniPageStore((state) => state.deviceBaseList);
  // No small desk can work anything but a switcher. It would stay dark.
  const switchers = devices.filter(({ modelId }) => SWITCHER_MODELS.includes(modelId));
  // Keeps a name at hand for a bound switcher that is missing from the device list.
  const gone = useMiniPageStore(({ offlineDevices }) => offlineDevices[binding.deviceSn]);
  /** The switcher that the operator has chosen. Absent while that is the present one. */
  const [chosen, setChoice] = useState<string>();
  // A switcher that has gone since can no longer be chosen.
  const choice = chosen === '' || switchers.some(({ sn }) => sn === chosen) ? chosen : undefined;
  // Locks the select while a request runs, so that the choice cannot change between sending and
  // clearing it.
  const [isWaiting, setWaiting] = useState(false);
  const [refusal, setRefusal] = useRefusal(desk.deviceName || desk.sn);

  const { deviceSn } = binding;
  // Looks through all devices and not only `switchers`, so a bound device of another model is
  // still found and named.
  const now = devices.find(({ sn }) => sn === deviceSn);
  const name = now?.deviceName ?? gone?.deviceName ?? deviceSn;
  // Both tests are needed. With Main bound, picking Spare and then Main again leaves `choice` at
  // Main, not undefined, and there is still nothing to apply.
  const isUnchanged = choice === undefined || choice === deviceSn;

  async function apply(): Promise<void> {
    if (choice === undefined) return;
    setWaiting(true);
    const failure = await postVideoStationBinding(desk, choice);
    setWaiting(false);
    // A success has no failure to describe, so this also clears the refusal of an earlier attempt.
    setRefusal(failure && describeRefusal(failure));
    // After a refusal the choice stays, so that Apply can be pressed again.
    if (!failure) setChoice(undefined);
  }

  // A bound device that is not among the switchers gets a disabled option of its own. Without it
  // the select would have no label for its value.
  return (
    <section>
      <h2 id={labelId}>{formatMessage({ id: 'common-device-switcher' })}</h2>
      <p role="status">
        {deviceSn
          ? formatMessage({ id: now ? 'mini-binding-switcher-now' : 'mini-binding-switcher-offline' }, { name })
          : formatMessage({ id: 'mini-binding-no-switcher' })}
      </p>
      <div className="binding-row">
        <Select
          aria-labelledby={labelId}
          showSearch={{ optionFilterProp: 'label' }}
          disabled={Boolean(obstacle) || isWaiting}
          value={choice ?? deviceSn}
          onChange={setChoice}
          options={[
            { value: '', label: formatMessage({ id: 'mini-binding-no-switcher' }) },
            ...(deviceSn && !switchers.some(({ sn }) => sn === deviceSn)
              ? [{ value: deviceSn, label: name, disabled: true }]
              : []),
            ...switchers.map(({ sn, deviceName, ip }) => ({ value: sn, label: `${deviceName} (${ip})` })),
          ]}
        />
        <KitButton
          type="primary"
          loading={isWaiting}
          disabled={Boolean(obstacle) || isUnchanged}
          title={obstacle && formatMessage({ id: obstacle })}
          onClick={() => void apply()}
        >
          {formatMessage({ id: 'common-action-apply' })}
        </KitButton>
      </div>
      {refusal && <Alert type="error" showIcon title={refusal} />}
    </section>
  );
}
