/*
 * Has the device check itself and turns its answer into one flat list of named items, each normal
 * or not. The run checks the cards first, then reads the items, shows them, and fails if one is
 * not normal. The names are put together from the device's stored card list and base info, so a
 * card missing there changes only a name and a log line, not the result of an item.
 */
import { getSubcardDisplayName } from '../../../device/cards/describedCardNames';
import { checkDevice } from '../../../devices/maintain/equipment/deviceTasks';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import { colon } from '../../../foundation/messages/colon';
import {
  readDeviceBaseInfo,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { checkCards } from './cardChecks';
import { SelfCheckView } from './SelfCheckView';

/** One thing that the device has checked in itself. */
export interface CheckedItem {
  /**
   * Joined from slot, type and index, so slot 2, type 1 and index 0 give "2-1-0".
   */
  id: string;
  name: string;
  isNormal: boolean;
}

/** Lets the device check itself, and gives what it has looked at. An answer in which there is nothing is no pass. */
export async function readCheckedItems(run: Pick<TestRun, 'sn' | 'log' | 'need' | 'fail'>): Promise<CheckedItem[]> {
  const { sn, log, need, fail } = run;
  const { parts } = await need(checkDevice({ sn, nodeId: readDeviceBaseInfo(sn)?.nodeId }));
  const locale = ConfigManage.getInstance().getInitLang();
  const cards = readDeviceSubcardList(sn);
  const items = parts.flatMap(({ slotId, section }): CheckedItem[] => {
    const card = cards.find((one) => one.slotId === slotId);
    // Logged only if there are cards to compare with, as an empty list could match no slot. The
    // items of the part are kept in both cases.
    if (!card && cards.length > 0) log('production-device-check-self-check-index-error');
    // Without a card the model of the device itself stands in, and 0 if that is not known either.
    const modelId = card?.modelId ?? readDeviceBaseInfo(sn)?.modelId ?? 0;
    const cardName = getSubcardDisplayName({ slotId, modelId }, readDeviceXml(sn), locale);
    return section.map(({ type, index, name, state }) => ({
      id: `${slotId}-${type}-${index}`,
      name: `${cardName}${colon()}${name}`,
      isNormal: state === SelfTestState.normal,
    }));
  });
  // An empty list has no abnormal item and would pass in the run below, so it fails here.
  return items.length > 0 ? items : fail(formatProductionText({ id: 'production-test-no-answer' }));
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
  tips: {
    passId: 'production-device-check-self-check-pass',
    failId: 'production-device-check-self-check-abnormal',
  },
  runningId: 'production-device-check-self-checking-wait',
  failure: { titleId: 'production-modal-title-unusual', againId: 'production-modal-cancel-recheck' },
  judge: 'test',
  async run(run) {
    const { show, log, note, fail } = run;
    await checkCards(run);
    log('production-device-check-in-progress');
    const items = await readCheckedItems(run);
    // Shown before the verdict, so that the view also has the items when the test fails.
    show(items);
    const abnormal = items.filter(({ isNormal }) => !isNormal);
    for (const { name } of abnormal)
      note(`${formatProductionText({ id: 'production-check-abnormal-content' })} ${name}`);
    // All names go into one reason, such as "A, B". As fail does not return, the line below is
    // reached only if every item is normal.
    if (abnormal.length > 0) fail(abnormal.map(({ name }) => name).join(', '));
    log('production-device-check-self-check-normal');
  },
  Live: SelfCheckView,
});
