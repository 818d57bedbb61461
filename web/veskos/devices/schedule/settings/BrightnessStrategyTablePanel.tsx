import { Radio } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { CustomSwitch, SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { ExactNumberField } from '../../../../kit/form/ExactNumberField';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { Failure } from '../../../api/client/serviceReply';
import { PlanChartStyle as BrightnessCurveType } from '../../../foundation/enums/schedule';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { BrightnessTable } from '../../../foundation/types/schedule';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { addRow, type BatchWish, changeLight, orderRows, spreadRows } from '../brightnessRows';
import { BRIGHTNESS_PERCENT_LIMITS, LUX_VALUE_LIMITS, PLAN_ROW_LIMITS } from '../planRules';
import type { WallSchedule } from '../useWallSchedule';
import { changeBrightnessTable } from './changeSettings';

type Rows = BrightnessTable['rows'];

interface BrightnessStrategyTablePanelProps {
  adjustMode: BrightnessCurveType;
  dataSource: Rows;
  failedBrightnessInfo: BrightnessTable['failedBrightnessInfo'];
  /** The nits of the wall at full brightness, or 0 where its cabinets have no common value. */
  calibrationBrightnessValue: number;
  obstacle?: string;
  onAdjustmentMethodChange(mode: BrightnessCurveType): void;
  /**
   * Takes a change of the rows, since another console may have changed others of them unseen. It may be made a second
   * time, on rows that hold its outcome already. Gives what has failed.
   */
  onDataChange(change: (rows: Rows) => Rows): Promise<Failure | undefined>;
  onFailedBrightnessChange(part: Partial<BrightnessTable['failedBrightnessInfo']>): void;
}

/** Gives the table panel the state of the chosen sensor, which keeps the table. */
export function BrightnessTableSettings({ wall }: { wall: WallSchedule }) {
  const formatMessage = useFormatMessage();
  const [wish, setWish] = useState<string>();
  const { sensors, obstacle, calibrationBrightnessValue } = wall;
  const keyOf = ({ sn, id }: { sn: string; id: number }) => `${sn} ${id}`;
  const sensor = sensors.find((one) => keyOf(one) === wish) ?? sensors[0];
  if (!sensor) return null;
  const { sn, id, table } = sensor;
  const change = (toPart: (now: BrightnessTable) => Partial<BrightnessTable>) =>
    changeBrightnessTable([{ sn, id }], (now) => ({ ...now, ...toPart(now) }));
  return (
    <>
      {sensors.length > 1 && (
        <SelectWithSuffix
          aria-label={formatMessage({ id: 'plan-guang-tan-tou' })}
          value={keyOf(sensor)}
          options={sensors.map((one) => ({
            value: keyOf(one),
            label: `${formatMessage({ id: 'plan-guang-tan-tou-channel' })} ${one.place}`,
          }))}
          onChange={(key: string) => setWish(key)}
        />
      )}
      <BrightnessStrategyTablePanel
        // What is entered for one sensor must not reach another that takes its place when its device leaves.
        key={keyOf(sensor)}
        adjustMode={table.adjustMode}
        dataSource={table.rows}
        failedBrightnessInfo={table.failedBrightnessInfo}
        calibrationBrightnessValue={calibrationBrightnessValue}
        obstacle={obstacle}
        onAdjustmentMethodChange={(adjustMode) => void change(() => ({ adjustMode }))}
        onDataChange={(changeRows) => change(({ rows }) => ({ rows: orderRows(changeRows(rows)) }))}
        onFailedBrightnessChange={(part) =>
          void change(({ failedBrightnessInfo }) => ({ failedBrightnessInfo: { ...failedBrightnessInfo, ...part } }))
        }
      />
    </>
  );
}

/** The table that says how bright the wall is in how much light. */
export function BrightnessStrategyTablePanel(props: BrightnessStrategyTablePanelProps) {
  const { adjustMode, dataSource: rows, failedBrightnessInfo: fallback, calibrationBrightnessValue, obstacle } = props;
  const { onAdjustmentMethodChange, onDataChange, onFailedBrightnessChange } = props;
  const formatMessage = useFormatMessage();
  const [isBatching, setBatching] = useState(false);
  const isDisabled = obstacle !== undefined;
  const added = addRow(rows).slice(rows.length);
  // The keys of the rows, by their light. Without an entry here, the light itself is the key.
  const [keys] = useState(() => new Map<number, number>());
  const keyOf = (lux: number) => keys.get(lux) ?? lux;
  return (
    <section className="plan-panel" aria-label={formatMessage({ id: 'plan-strategy-table' })} title={obstacle}>
      <h2>{formatMessage({ id: 'plan-strategy-table' })}</h2>
      <div className="tools">
        <span>{formatMessage({ id: 'plan-strategy-adjustment' })}</span>
        <Radio.Group
          optionType="button"
          buttonStyle="solid"
          disabled={isDisabled}
          value={adjustMode}
          options={[
            { value: BrightnessCurveType.line, label: formatMessage({ id: 'plan-strategy-linear' }) },
            { value: BrightnessCurveType.steps, label: formatMessage({ id: 'plan-strategy-step' }) },
          ]}
          onChange={({ target }) => onAdjustmentMethodChange(target.value)}
        />
        <span className="spring" />
        <KitButton
          disabled={isDisabled || added.length === 0}
          data-command="add-row"
          onClick={() =>
            void onDataChange((now) => (now.length < PLAN_ROW_LIMITS.TOTAL_MAX ? [...now, ...added] : now))
          }
        >
          {formatMessage({ id: 'plan-strategy-add-item' })}
        </KitButton>
        <KitButton disabled={isDisabled} data-command="batch-add" onClick={() => setBatching(true)}>
          {formatMessage({ id: 'plan-strategy-batch-add' })}
        </KitButton>
      </div>
      <table>
        <thead>
          <tr>
            <th>{formatMessage({ id: 'plan-strategy-env-brightness' })}</th>
            <th>{formatMessage({ id: 'plan-strategy-screen-brightness' })}</th>
            <th />
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => {
            const isSame = ({ lux }: Rows[number]) => lux === row.lux;
            const change = (part: Partial<Rows[number]>) =>
              void onDataChange((now) => now.map((one) => (isSame(one) ? { ...one, ...part } : one)));
            function changeLux(lux: number): void {
              // The row keeps its key, or its other field would lose the focus. Swapped keys are never the same.
              const [own, other] = [keyOf(row.lux), keyOf(lux)];
              keys.set(lux, own).set(row.lux, other);
              void onDataChange((now) => changeLight(now, row.lux, lux));
            }
            return (
              // What is being typed goes with its row, and never to the next one when another console deletes a row.
              <tr key={keyOf(row.lux)}>
                <td>
                  <ExactNumberField
                    label={formatMessage({ id: 'plan-strategy-env-brightness' })}
                    state={{
                      min: LUX_VALUE_LIMITS.MIN,
                      max: LUX_VALUE_LIMITS.MAX,
                      step: LUX_VALUE_LIMITS.STEP,
                      suffix: 'lux',
                      value: row.lux,
                      mixed: false,
                      obstacle,
                    }}
                    onMove={changeLux}
                  />
                </td>
                <td>
                  <BrightnessInput
                    labelId="plan-strategy-screen-brightness"
                    isDisabled={isDisabled}
                    value={row.brightness}
                    onChange={(brightness) => change({ brightness })}
                  />
                  {calibrationBrightnessValue > 0 && (
                    <span className="quiet">{Math.round((calibrationBrightnessValue * row.brightness) / 100)} nit</span>
                  )}
                </td>
                <td>
                  <KitButton
                    size="small"
                    disabled={isDisabled || rows.length <= PLAN_ROW_LIMITS.TOTAL_MIN}
                    onClick={() => void onDataChange((now) => now.filter((one) => !isSame(one)))}
                  >
                    {formatMessage({ id: 'common-delete' })}
                  </KitButton>
                </td>
              </tr>
            );
          })}
        </tbody>
      </table>
      <div className="tools">
        <CustomSwitch
          aria-label={formatMessage({ id: 'plan-strategy-failure-label' })}
          disabled={isDisabled}
          checked={fallback.enable}
          checkedValue={OnOff.on}
          uncheckedValue={OnOff.off}
          onChange={(enable) => onFailedBrightnessChange({ enable })}
        />
        <span>{formatMessage({ id: 'plan-strategy-failure-label' })}</span>
        <BrightnessInput
          labelId="plan-strategy-failure-label"
          isDisabled={isDisabled || !fallback.enable}
          value={fallback.brightness}
          onChange={(brightness) => onFailedBrightnessChange({ brightness })}
        />
      </div>
      {isBatching && (
        <BatchAddDialog
          obstacle={obstacle}
          onAdd={(spread) => onDataChange(() => spread)}
          onClose={() => setBatching(false)}
        />
      )}
    </section>
  );
}

interface BrightnessInputProps {
  labelId: MessageId;
  value: number;
  isDisabled?: boolean;
  onChange(value: number): void;
}

function BrightnessInput({ labelId, value, isDisabled, onChange }: BrightnessInputProps) {
  const formatMessage = useFormatMessage();
  return (
    <KitInputNumber
      aria-label={formatMessage({ id: labelId })}
      min={BRIGHTNESS_PERCENT_LIMITS.MIN}
      max={BRIGHTNESS_PERCENT_LIMITS.MAX}
      step={BRIGHTNESS_PERCENT_LIMITS.STEP}
      precision={1}
      suffix="%"
      disabled={isDisabled}
      value={value}
      onBlur={(next) => next !== undefined && next !== value && onChange(next)}
    />
  );
}

const BATCH_DEFAULT: BatchWish = {
  segments: PLAN_ROW_LIMITS.BATCH_ADD_DEFAULT,
  lux: { lower: LUX_VALUE_LIMITS.BATCH_ADD_LOWER_DEFAULT, upper: LUX_VALUE_LIMITS.BATCH_ADD_UPPER_DEFAULT },
  brightness: {
    lower: BRIGHTNESS_PERCENT_LIMITS.BATCH_ADD_LOWER_DEFAULT,
    upper: BRIGHTNESS_PERCENT_LIMITS.BATCH_ADD_UPPER_DEFAULT,
  },
};

interface BatchAddDialogProps {
  obstacle: string | undefined;
  onAdd(rows: Rows): Promise<Failure | undefined>;
  onClose(): void;
}

function BatchAddDialog({ obstacle, onAdd, onClose }: BatchAddDialogProps) {
  const formatMessage = useFormatMessage();
  const [wish, setWish] = useState(BATCH_DEFAULT);
  const { segments, lux, brightness } = wish;

  async function add(): Promise<Failure | string | undefined> {
    const rows = spreadRows(wish);
    return rows ? onAdd(rows) : formatMessage({ id: 'plan-lux-order' });
  }

  const limits = (['lower', 'upper'] as const).map((end) => ({
    end,
    label: formatMessage({ id: `plan-strategy-${end}-limit` }),
  }));
  return (
    <ActionDialog titleId="plan-strategy-batch-add" obstacle={obstacle} act={add} onClose={onClose}>
      <p>{formatMessage({ id: 'plan-strategy-batch-add-warning' })}</p>
      <div className="batch-add">
        <span />
        {limits.map(({ end, label }) => (
          <span key={end}>{label}</span>
        ))}
        <span>{formatMessage({ id: 'plan-strategy-env-brightness' })}</span>
        {limits.map(({ end, label }) => (
          <KitInputNumber
            key={end}
            aria-label={`${formatMessage({ id: 'plan-strategy-env-brightness' })} ${label}`}
            min={LUX_VALUE_LIMITS.MIN}
            max={LUX_VALUE_LIMITS.MAX}
            precision={0}
            suffix="lux"
            value={lux[end]}
            onComplete={(value) => setWish((old) => ({ ...old, lux: { ...old.lux, [end]: value } }))}
          />
        ))}
        <span>{formatMessage({ id: 'plan-strategy-screen-brightness' })}</span>
        {limits.map(({ end, label }) => (
          <KitInputNumber
            key={end}
            aria-label={`${formatMessage({ id: 'plan-strategy-screen-brightness' })} ${label}`}
            min={BRIGHTNESS_PERCENT_LIMITS.MIN}
            max={BRIGHTNESS_PERCENT_LIMITS.MAX}
            step={BRIGHTNESS_PERCENT_LIMITS.STEP}
            precision={1}
            suffix="%"
            value={brightness[end]}
            onComplete={(value) => setWish((old) => ({ ...old, brightness: { ...old.brightness, [end]: value } }))}
          />
        ))}
        <span>{formatMessage({ id: 'plan-strategy-segment-count' })}</span>
        <KitInputNumber
          aria-label={formatMessage({ id: 'plan-strategy-segment-count' })}
          min={PLAN_ROW_LIMITS.BATCH_ADD_MIN}
          max={PLAN_ROW_LIMITS.BATCH_ADD_MAX}
          precision={0}
          value={segments}
          onComplete={(value) => setWish((old) => ({ ...old, segments: value }))}
        />
      </div>
    </ActionDialog>
  );
}
