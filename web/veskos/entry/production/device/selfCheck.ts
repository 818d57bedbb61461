import { getSubcardDisplayName } from '../../../device/cards/cardNames';
import { checkDevice } from '../../../devices/maintain/equipment/deviceTasks';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import {
  readDeviceBaseInfo,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import type { SelfCheckInfo } from '../../../foundation/types/deviceMaintenance';
import { productionTest } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { checkCards } from './cardChecks';
import { SelfCheckView } from './SelfCheckView';

/** One thing that the device has checked in itself. */
export interface CheckedItem {
  id: string;
  name: string;
  isNormal: boolean;
}

export function listItems(sn: string, { parts }: SelfCheckInfo): CheckedItem[] {
  const locale = ConfigManage.getInstance().getInitLang();
  return parts.flatMap(({ slotId, section }) => {
    const card = readDeviceSubcardList(sn).find((one) => one.slotId === slotId);
    const modelId = card?.modelId ?? readDeviceBaseInfo(sn)?.modelId ?? 0;
    const cardName = getSubcardDisplayName({ slotId, modelId }, readDeviceXml(sn), locale);
    return section.map(({ type, index, name, state }) => ({
      id: `${slotId}-${type}-${index}`,
      name: `${cardName}: ${name}`,
      isNormal: state === SelfTestState.normal,
    }));
  });
}

/** The test before all others: the cards must be right, and the device must find no fault in itself. */
export const SELF_CHECK = productionTest<readonly CheckedItem[]>({
  key: 'selfCheck',
  titleId: 'production-test-item-parameterSelfCheck',
  buttonId: 'production-device-check-start-self-check',
  stepIds: ['production-device-check-click-self-check-enter-test'],
  startId: 'production-device-check-start-detection',
  passId: 'production-device-check-self-check-success',
  failId: 'production-device-check-self-check-abnormal',
  runningId: 'production-device-check-self-checking-wait',
  failure: { titleId: 'production-modal-title-unusual', againId: 'production-modal-cancel-recheck' },
  judge: 'test',
  async run(run) {
    const { sn, need, show, log, note, fail } = run;
    await checkCards(run);
    log('production-device-check-in-progress');
    const items = listItems(sn, await need(checkDevice({ sn, nodeId: readDeviceBaseInfo(sn)?.nodeId })));
    show(items);
    const abnormal = items.filter(({ isNormal }) => !isNormal);
    for (const { name } of abnormal)
      note(`${formatProductionText({ id: 'production-check-abnormal-content' })} ${name}`);
    if (abnormal.length > 0) fail(abnormal.map(({ name }) => name).join(', '));
    log('production-device-check-self-check-normal');
  },
  Live: SelfCheckView,
});
