// What several tests look at before or between their own steps. Each logs every fault that it finds.

import { getSlotName } from '../../../device/cards/describedCardNames';
import { SubcardType } from '../../../foundation/enums/cards';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { INTERFACE_TYPE_NAME } from '../../../foundation/tables/interfaceTypeNames';
import { readBoard } from '../requests/boardReadings';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { isOnline } from '../shell/testedDevice';
import { isCardOnline } from './interfaceTools';
import { readCheckedItems } from './selfCheck';

type Run = Pick<TestRun, 'sn' | 'need' | 'fail' | 'log'>;

/** The main card sits on the backplane. */
export function nameSlot(sn: string, slotId: number): string {
  const card = readDeviceSubcardList(sn).find((one) => one.slotId === slotId);
  return card?.cardType === SubcardType.Main
    ? formatProductionText({ id: 'production-subcard-backplane' })
    : getSlotName(slotId, readDeviceXml(sn));
}

export function checkCardsOnline({ sn, log, fail }: Run): void {
  if (!isOnline(readDeviceBaseInfo(sn))) fail(formatProductionText({ id: 'production-test-log-deviceOffline' }));
  const slots = readDeviceSubcardList(sn)
    .filter((card) => !isCardOnline(card))
    .map(({ slotId }) => nameSlot(sn, slotId));
  for (const slotId of slots) log('production-test-log-subcardOnlineFailed', { slotId });
  if (slots.length > 0) fail(slots.join(', '));
}

/** Has the device test its connectors. */
export async function checkConnectors(run: Run): Promise<void> {
  const { sn, log, fail } = run;
  const { interfaces } = await readBoard(run, 'linkStatus', 'interfaces');
  const faulty = interfaces.filter(({ state }) => state !== MachineTestState.pass);
  const names = faulty.map(({ interfaceId }) => {
    const record = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
    const slotId = record ? nameSlot(sn, record.interfaceIdObj.slotId) : '–';
    const interfaceType = (record && INTERFACE_TYPE_NAME[record.type]) ?? '';
    log('production-test-log-slotInterfaceFailed', { slotId, interfaceType: `${interfaceType} `, interfaceId });
    return record?.auxiliaryInfo.alias || String(interfaceId);
  });
  if (names.length > 0) fail(names.join(', '));
}

/** Lets the device check itself. */
export async function checkItself(run: Run): Promise<void> {
  const { log, fail } = run;
  const items = await readCheckedItems(run);
  const abnormal = [...items.entries()].filter(([, { isNormal }]) => !isNormal);
  for (const [at, { name }] of abnormal) log('production-test-log-selfCheckItemAbnormal', { index: at + 1, name });
  if (abnormal.length > 0) fail(abnormal.map(([, { name }]) => name).join(', '));
}
