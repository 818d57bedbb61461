import { isEqual } from '../../../common/isEqual';
import { isLinked } from '../../device/connectors/inputGroups';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { BizDataModel } from '../../worker/businessModel';
import type { DataChangeManager } from '../DataChangeManager';
import { isInterfaceRecord } from '../payload/inputRecords';
import { mergeInterfaces, type ReportedInterface, withSignals } from '../payload/mergeInterfaces';
import { dataUpdatePrecheck, type Reporter } from './reporter';

/**
 * Takes over a report about connectors. One comes with every change of a signal on any device, so a report that does
 * not touch the keys leaves no trace.
 */
export function interfaceTag(manager: DataChangeManager, body: readonly ReportedInterface[], { sn }: Reporter): void {
  const { state, model, appLogger } = manager;
  const reported = body.filter(mayBeInput);
  if (reported.length === 0) {
    appLogger('info', '[interfaceTag] 没有输入源接口，跳过处理');
    return;
  }

  const before = state.inputs;
  if (dataUpdatePrecheck(manager, sn, [LayerSourceTabLabel.InputSource])) {
    appLogger('info', '[interfaceTag] 当前显示输入源，更新控台显示数据');
    const merged = mergeInterfaces(
      before,
      { ...model.getDeviceInfo(sn), sn },
      reported.map((input) => withOrigin(manager, input)),
    );
    if (isEqual(merged, before)) {
      appLogger('info', '[interfaceTag] 数据无变化，跳过更新');
      return;
    }
    const lengths = `旧数据长度: ${before.length}, 新数据长度: ${merged.length}`;
    appLogger('info', `[interfaceTag] 数据有变化，更新 allBusinessData，${lengths}`);
    state.inputs = merged;
  } else {
    const refreshed = withSignals(before, reported, (record) => getLinkedSourceId(model, record, sn));
    if (isEqual(refreshed, before)) return;
    appLogger('info', `[interfaceTag] 非输入源页/共享端上报，刷新 Link 相关按键信号。上报设备: ${sn}`);
    state.inputs = refreshed;
  }
  manager.startDataChange();
}

/** An entry that holds only a new signal state does not say what it is. */
const mayBeInput = ({ auxiliaryInfo }: ReportedInterface) =>
  (auxiliaryInfo?.connectorInfo?.interfaceType ?? InterfaceCategory.Input) === InterfaceCategory.Input;

function findLinkSource(model: BizDataModel, input: Pick<PanelInputRecord, 'linkInfo'>) {
  const source = isLinked(input) ? input.linkInfo?.sourceInfo : undefined;
  const device = model.getDeviceInfoByMac(source?.identify);
  return source && device && { sn: device.sn, id: source.sourceId };
}

function getLinkedSourceId(model: BizDataModel, record: PanelInputRecord, sn: string): number | undefined {
  const source = findLinkSource(model, record);
  return source?.sn === sn ? source.id : undefined;
}

/**
 * Gives a linked input the name and signal of its origin. The receiving device may still tell the old ones, so the
 * signal of an input that is on the keys already is left to the reports of the origin.
 */
function withOrigin({ model, state }: DataChangeManager, input: ReportedInterface): ReportedInterface {
  const source = findLinkSource(model, input);
  const interfaces = source && model.deviceManager.getDeviceStoreByKey(source.sn, DeviceStoreKey.interfaceList);
  const origin = interfaces?.find(({ interfaceId }) => interfaceId === source?.id);
  if (!origin) return input;
  const isShown = state.inputs.some((record) => isInterfaceRecord(record) && record.id === input.interfaceId);
  return { ...input, general: origin.general, state: isShown ? undefined : origin.state };
}
