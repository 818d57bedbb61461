import { Cascader } from 'antd';
import { useEffect, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { askForSourceMap } from '../keyboard/switchSources';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { type BatchBindValues, MAX_INTERVAL, planBatchBind } from './batchBind';
import { layOnKeys } from './habitEdits';
import { useSourceKinds } from './useSourceTabs';

type AreaType = BatchBindValues['areaType'];

/** Lays a row of objects on a row of keys. */
export function BatchBindPanel() {
  const formatMessage = useFormatMessage();
  const isMini = useConsoleConfigStore(({ consoleType }) => consoleType === ConsoleType.orlanmini);
  const chosenSn = useConsoleConfigStore(({ selectDeviceSn }) => selectDeviceSn);
  // The plan is made of these.
  useConsoleConfigStore(({ selectedHabitConfig }) => selectedHabitConfig);
  const { deviceListModel, screenListModel, presetListModel } = useBizModelStore();
  const [entered, setEntered] = useState<Partial<BatchBindValues>>({});
  const [isAsking, setAsking] = useState(false);

  const device = deviceListModel.some(({ id }) => id === entered.device) && !isMini ? entered.device : chosenSn;
  useEffect(() => {
    if (device) askForSourceMap(device);
  }, [device]);

  const kinds = useSourceKinds(device);
  const toOption = (value: string | number, id: MessageId) => ({ value, label: formatMessage({ id }) });
  const businessTypeOptions = [
    ...(screenListModel.length > 0 ? [toOption(CommandCategory.screen, 'virtual-area-screen')] : []),
    ...(kinds.length > 0 ? [{ ...toOption(CommandCategory.input, 'virtual-area-input'), children: kinds }] : []),
    ...(presetListModel.length > 0 ? [toOption(CommandCategory.preset, 'virtual-area-preset')] : []),
  ];
  const [firstType] = businessTypeOptions;
  if (!firstType) return null;

  const areaType: AreaType = entered.areaType ?? [firstType.value as CommandCategory, Tab.InputSource];
  const { size } = planBatchBind({ device, areaType, begin: 1, end: 1, beginPos: 1, interval: 0 });
  const { begin: first = 1, end: last = size, beginPos = 1, interval = 0 } = entered;
  const values = { device, areaType, begin: first, end: last, beginPos, interval };
  const plan = planBatchBind(values);
  const enter = (change: Partial<BatchBindValues>) => setEntered({ ...entered, ...change });

  const bind = () => layOnKeys(plan.areaType, plan.originId, plan.placed);
  async function bindAtOnce(): Promise<void> {
    if (await bind()) toast.error(formatMessage({ id: 'bind-failed' }));
  }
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
      onComplete={(value) => enter({ [field]: value })}
    />
  );
  const begin = drawNumber('begin', 'begin', 1, Math.max(1, size));
  const end = drawNumber('end', 'end', values.begin, Math.max(values.begin, size));
  const isOnScreen = ConfigManage.getInstance().getExpandCfg().IsNormalScreen;

  return (
    <section className="batch-bind" aria-label={formatMessage({ id: 'batch-bind' })}>
      <h2>{formatMessage({ id: 'batch-bind' })}</h2>
      <div className="fields">
        {!isMini && (
          <Field labelId="common-nav-device">
            <SelectWithSuffix
              aria-label={formatMessage({ id: 'common-nav-device' })}
              value={device}
              options={deviceListModel.map(({ id, name }) => ({ value: id, label: name }))}
              onChange={(sn) => enter({ device: sn, begin: undefined, end: undefined })}
            />
          </Field>
        )}
        <Field labelId="area-type">
          <Cascader
            aria-label={formatMessage({ id: 'area-type' })}
            allowClear={false}
            suffixIcon={<KitIcon type="icon-arrow-down-s-line" />}
            value={areaType.slice(0, areaType[0] === CommandCategory.input ? 2 : 1) as (string | number)[]}
            options={businessTypeOptions}
            onChange={(path) => enter({ areaType: path as unknown as AreaType, begin: undefined, end: undefined })}
          />
        </Field>
        {isOnScreen ? (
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
        <KitButton
          type="primary"
          disabled={!plan.isPossible}
          onClick={() => (plan.takenCount > 0 ? setAsking(true) : void bindAtOnce())}
        >
          {formatMessage({ id: 'bind' })}
        </KitButton>
      </div>
      {isAsking && (
        <ActionDialog
          titleId="batch-bind"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={bind}
          onClose={() => setAsking(false)}
        >
          <p>{formatMessage({ id: 'batch-bind-confirm' }, { size: plan.takenCount })}</p>
        </ActionDialog>
      )}
    </section>
  );
}

function Field({ labelId, children }: { labelId: MessageId; children: React.ReactNode }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="field">
      <span>{formatMessage({ id: labelId })}</span>
      {children}
    </div>
  );
}
