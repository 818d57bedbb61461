import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { toast } from '../../../kit/toast/toast';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { askForSourceMap } from '../keyboard/switchSources';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { type BatchBindValues, planBatchBind } from './batchBind';
import { layOnKeys } from './habitEdits';
import { useSourceKinds } from './useSourceTabs';

/** The form in which the operator lays a row of objects on a row of keys. What was not entered has its first value. */
export function useBatchBind() {
  const formatMessage = useFormatMessage();
  const isMini = useConsoleConfigStore(({ consoleType }) => consoleType === ConsoleType.orlanmini);
  const chosenSn = useConsoleConfigStore(({ selectDeviceSn }) => selectDeviceSn);
  // The plan depends on these stores too, so they are followed.
  useConsoleConfigStore(({ selectedHabitConfig }) => selectedHabitConfig);
  useBizModelStore(({ inputSourceMapModel }) => inputSourceMapModel);
  const { deviceListModel, screenListModel, presetListModel } = useBizModelStore(
    useShallow(({ deviceListModel, screenListModel, presetListModel }) => ({
      deviceListModel,
      screenListModel,
      presetListModel,
    })),
  );
  const [entered, setEntered] = useState<Partial<BatchBindValues>>({});
  const [isAsking, setAsking] = useState(false);

  const device = deviceListModel.some(({ id }) => id === entered.device) && !isMini ? entered.device : chosenSn;
  useEffect(() => {
    // The sources of a small desk are all listed already.
    if (device && !isMini) askForSourceMap(device);
  }, [device, isMini]);

  const kinds = useSourceKinds(device);
  const toOption = (value: string | number, id: MessageId) => ({ value, label: formatMessage({ id }) });
  const businessTypeOptions = [
    ...(screenListModel.length > 0 ? [toOption(CommandCategory.screen, 'virtual-area-screen')] : []),
    ...(kinds.length > 0 ? [{ ...toOption(CommandCategory.input, 'virtual-area-input'), children: kinds }] : []),
    ...(presetListModel.length > 0 ? [toOption(CommandCategory.preset, 'virtual-area-preset')] : []),
  ];
  const [firstType] = businessTypeOptions;
  const areaType = entered.areaType ?? ([Number(firstType?.value), Tab.InputSource] as const);
  const { size } = planBatchBind({ device, areaType, begin: 1, end: 1, beginPos: 1, interval: 0 });
  const { begin = 1, end = size, beginPos = 1, interval = 0 } = entered;
  const values = { device, areaType, begin, end, beginPos, interval };
  const plan = planBatchBind(values);

  const bind = () => layOnKeys(plan.areaType, plan.originId, plan.placed);
  async function onBatchBind(): Promise<void> {
    if (plan.takenCount > 0) setAsking(true);
    else if (await bind()) toast.error(formatMessage({ id: 'bind-failed' }));
  }

  return {
    values,
    size,
    deviceListModel,
    businessTypeOptions,
    isMini,
    /** Enters another list. The range is one of the list, so it begins anew with it. */
    enterList: (list: Pick<Partial<BatchBindValues>, 'device' | 'areaType'>) =>
      setEntered({ ...entered, ...list, begin: undefined, end: undefined }),
    enter(field: 'begin' | 'end' | 'beginPos' | 'interval', value: number) {
      const isBehindEnd = field === 'begin' && value > end;
      setEntered({ ...entered, [field]: value, ...(isBehindEnd && { end: value }) });
    },
    submitBtnDisabled: !plan.isPossible,
    onBatchBind,
    bind,
    /** Whether the operator is being asked if the keys that hold something may be used. */
    confirmModalVisiable: isAsking,
    setConfirmModalVisiable: setAsking,
    countOfBind: plan.takenCount,
  };
}
