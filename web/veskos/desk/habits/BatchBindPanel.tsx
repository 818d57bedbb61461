/*
 * Draws the form that lays a run of objects from a list on keys at regular distances. The entered
 * values live in `useBatchBind`: number fields report through `enter`, the device and the kind
 * through `enterList`, and what is drawn is read back from the same hook. The button calls
 * `onBatchBind`, and while `confirmModalVisiable` is set a dialog asks before `bind` runs.
 */
import { Cascader } from 'antd';
import type { ReactNode } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type BatchBindValues, MAX_INTERVAL } from './batchBind';
import { useBatchBind } from './useBatchBind';

/** The panel that lays a row of objects on a row of keys. */
export function BatchBindPanel() {
  const formatMessage = useFormatMessage();
  const form = useBatchBind();
  const { values, size, deviceListModel, businessTypeOptions } = form;
  // With no kind to choose from, the whole form is left out. The hooks stay above this return,
  // since React needs the same hooks in each render.
  if (businessTypeOptions.length === 0) return null;

  // Called as a plain function and not used as a component: a component defined in here would be a
  // new type in each render, and its input would lose focus. A field without `max` has no upper
  // limit here; for the first key, `planBatchBind` compares the last key reached with
  // `MAX_KEY_POSITION` instead.
  const drawNumber = (
    field: 'begin' | 'end' | 'beginPos' | 'interval',
    labelId: MessageId,
    min: number,
    max?: number,
  ) => (
    <KitInputNumber
      aria-label={formatMessage({ id: labelId })}
      style={{ width: '100%' }}
      value={values[field]}
      min={min}
      max={max}
      // A field that was only visited hands its value back. Entered as it is, the end would not grow with the list.
      onComplete={(value) => value !== values[field] && form.enter(field, value)}
    />
  );
  // An empty list has size 0, and the limit then stays at 1 so that it does not fall below the
  // minimum.
  const begin = drawNumber('begin', 'begin', 1, Math.max(1, size));
  // The end cannot lie before the beginning: with a beginning of 3 and a list shrunk to 2, both
  // limits are 3. Begin 2 and end 4 take three objects, and with first key 5 and interval 1 they
  // go to keys 5, 7 and 9.
  const end = drawNumber('end', 'end', values.begin, Math.max(values.begin, size));

  return (
    <section className="batch-bind" aria-label={formatMessage({ id: 'batch-bind' })}>
      <h2>{formatMessage({ id: 'batch-bind' })}</h2>
      <div className="fields">
        {!form.isMini && (
          <Field labelId="common-nav-device">
            <SelectWithSuffix
              aria-label={formatMessage({ id: 'common-nav-device' })}
              value={values.device}
              options={deviceListModel.map(({ id, name }) => ({ value: id, label: name }))}
              onChange={(device) => form.enterList({ device })}
            />
          </Field>
        )}
        <Field labelId="area-type">
          <Cascader
            aria-label={formatMessage({ id: 'area-type' })}
            allowClear={false}
            suffixIcon={<KitIcon type="icon-arrow-down-s-line" />}
            value={
              values.areaType.slice(0, values.areaType[0] === CommandCategory.input ? 2 : 1) as (string | number)[]
            }
            options={businessTypeOptions}
            onChange={(path) => form.enterList({ areaType: path as unknown as BatchBindValues['areaType'] })}
          />
        </Field>
        {ConfigManage.getInstance().getExpandCfg().IsNormalScreen ? (
          <Field labelId="begin">
            <div className="range">
              {begin}~{end}
            </div>
          </Field>
        ) : (
          <>
            <Field labelId="begin">{begin}</Field>
            <Field labelId="end">{end}</Field>
          </>
        )}
        <Field labelId="begin-button">{drawNumber('beginPos', 'begin-button', 1)}</Field>
        <Field labelId="interval">{drawNumber('interval', 'interval', 0, MAX_INTERVAL)}</Field>
        <KitButton type="primary" disabled={form.submitBtnDisabled} onClick={form.onBatchBind}>
          {formatMessage({ id: 'bind' })}
        </KitButton>
      </div>
      {form.confirmModalVisiable && (
        <ActionDialog
          titleId="batch-bind"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={form.bind}
          onClose={() => form.setConfirmModalVisiable(false)}
        >
          <p>{formatMessage({ id: 'batch-bind-confirm' }, { size: form.countOfBind })}</p>
        </ActionDialog>
      )}
    </section>
  );
}

/**
 * The caption is a plain span that is not tied to the control, so the controls carry an
 * `aria-label` of their own. That also tells the two numbers apart where they share one caption.
 */
function Field({ labelId, children }: { labelId: MessageId; children: ReactNode }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="field">
      <span>{formatMessage({ id: labelId })}</span>
      {children}
    </div>
  );
}
