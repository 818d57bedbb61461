/*
 * Brings the connectors of online cards to the use that the ageing test expects, inputs first and
 * then outputs. For each side it compares every connector group with the default, sends a change
 * only for cards that differ, and then reads the connector list again until no difference is left.
 * A side that is already right is skipped without a request.
 */
import { putNodeSubcardMode } from '../../../api/endpoints/nodeCards';
import type { InterfaceSelectorItem } from '../../../devices/connectorChoice/connectorGroups';
import { SubcardType } from '../../../foundation/enums/cards';
import { ConnectorBackupRole } from '../../../foundation/enums/deviceData';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../../foundation/types/device';
import { listConnectorGroups } from '../device/connectorTypes';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { untilRead } from './ageingRequests';
import { listOnlineCards, nameSlots } from './checkAgeingCards';

const { main, none } = ConnectorBackupRole;

/** The connectors whose use differs from the default of the ageing test: the first that a card can drive work. */
function listMismatches(sn: string, card: SubcardRecord) {
  return listConnectorGroups(sn, card).flatMap(({ selectNum, selectorList }) => {
    // A selectNum of 0 sets no limit, so all connectors of the group should work. With a selectNum
    // of 2 in a group of four, positions 0 and 1 become main and 2 and 3 none.
    const isWanted = (at: number) => selectNum === 0 || at < selectNum;
    const isRight = (item: InterfaceSelectorItem, at: number) => item.isChecked === isWanted(at);
    // One wrong connector puts its whole group on the list, including those that are right
    // already, so the request states the use of the full group.
    return selectorList.every(isRight)
      ? []
      : selectorList.map(({ interfaceId }, at) => ({ interfaceId, workMode: isWanted(at) ? main : none }));
  });
}

/** On cards with more connectors than they can drive, has those work that the cables of the ageing rack fit. */
export async function setUpConnectors(run: TestRun<never>): Promise<void> {
  const { sn, log } = run;
  for (const [cardType, nameId] of [
    [SubcardType.Input, 'subcard-type-input'],
    [SubcardType.Output, 'subcard-type-output'],
  ] as const) {
    const cards = listOnlineCards(readDeviceSubcardList(sn), cardType) as SubcardRecord[];
    const wrong = cards.flatMap((card) => {
      const connectors = listMismatches(sn, card);
      return connectors.length > 0 ? [{ ...card, connectors }] : [];
    });
    if (wrong.length === 0) continue;
    const inputOrOutput = formatProductionText({ id: nameId });
    log('production-log2', {
      inputOrOutput,
      ids: nameSlots(
        sn,
        wrong.map(({ slotId }) => slotId),
      ),
    });
    // Refusals are gathered instead of ending the run at the first one, so that the failure names
    // all the slots concerned.
    const refused: number[] = [];
    for (const { slotId, modelId, mode = 0, connectors } of wrong) {
      const list = [{ slotId, modelId, mode, connectors }];
      if (await run.change(() => putNodeSubcardMode({ list }, { sn }))) refused.push(slotId);
    }
    if (refused.length > 0) {
      run.fail(formatProductionText({ id: 'production-log35' }, { inputOrOutput, cards: nameSlots(sn, refused) }));
    }
    // An accepted request is not taken as proof. All online cards of this side are compared again,
    // not just the changed ones, and the run fails if they still differ when untilRead gives up.
    await untilRead(run, 'production-log16', [Key.interfaceList], () =>
      cards.every((card) => listMismatches(sn, card).length === 0),
    );
    log('production-log36', { inputOrOutput });
  }
}
