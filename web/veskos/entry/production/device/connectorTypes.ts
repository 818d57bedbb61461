// Some cards have more connectors than they can drive. A test has those work that it needs.
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { putNodeSubcardConnectorCopy } from '../../../api/endpoints/nodeCards';
import { putConnectorChoice } from '../../../devices/connectorChoice/cardCommands';
import {
  buildConnectorGroups,
  type InterfaceSelectorGroup,
  listItems,
  supportsConnectorSelect,
} from '../../../devices/connectorChoice/connectorGroups';
import { ConnectorBackupRole } from '../../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../../foundation/enums/interface';
import { OnOff } from '../../../foundation/enums/screen';
import {
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { followDevice, readInterface } from './followDevice';
import { isCardOnline } from './interfaceTools';

const REPORT_LIMIT_MS = 10_000;

/** The groups of a card's connectors, where only some of each group can work at once. */
export function listConnectorGroups(sn: string, { slotId, modelId }: SubcardRecord): InterfaceSelectorGroup[] {
  const description = readDeviceXml(sn);
  const connectors = readDeviceInterfaceList(sn).filter(({ interfaceIdObj }) => interfaceIdObj.slotId === slotId);
  return supportsConnectorSelect(description, modelId)
    ? buildConnectorGroups(description, { modelId, connectors })
    : [];
}

export const listOnlineCards = (sn: string) => readDeviceSubcardList(sn).filter(isCardOnline);

type Choose = (group: InterfaceSelectorGroup) => readonly number[];

const listWorking = ({ selectorList }: InterfaceSelectorGroup) =>
  selectorList.filter(({ isChecked }) => isChecked).map(({ interfaceId }) => interfaceId);

/** Has the chosen connectors of a card work, and waits until they do. Those that work already are left alone. */
export async function switchConnectors(run: TestRun, card: SubcardRecord, choose: Choose): Promise<void> {
  const { sn, log, change, fail, until } = run;
  const groups = listConnectorGroups(sn, card);
  const wanted = groups.flatMap(choose);
  const isWanted = (working: readonly number[]) =>
    working.length === wanted.length && working.every((id) => wanted.includes(id));
  if (groups.length === 0 || isWanted(groups.flatMap(listWorking))) return;

  const items = listItems(groups).map((item) => ({ ...item, isChecked: wanted.includes(item.interfaceId) }));
  const failure = await change(() => putConnectorChoice({ sn }, card, items));
  if (failure) {
    log('production-reset-input-interface-error', { message: describeRefusal(failure) });
    fail(formatProductionText({ id: 'production-reset-interface-failed' }));
  }
  await until(followDevice(sn), () => isWanted(listConnectorGroups(sn, card).flatMap(listWorking)), REPORT_LIMIT_MS);
}

/** Has the first connectors of each group work, as the device leaves the factory. */
export async function resetInputTypes(run: TestRun): Promise<void> {
  run.log('production-reset-input-interface-start');
  for (const card of listOnlineCards(run.sn)) {
    await switchConnectors(run, card, ({ selectorList, selectNum }) =>
      selectorList.slice(0, selectNum || undefined).map(({ interfaceId }) => interfaceId),
    );
  }
  run.log('production-reset-input-interface-success');
}

/** Has one more connector work, in place of one of its group. */
export async function switchToConnector(run: TestRun, id: number): Promise<void> {
  const slotId = readInterface(run.sn, id)?.interfaceIdObj.slotId;
  const cards = listOnlineCards(run.sn).filter((card) => card.slotId === slotId);
  for (const card of cards) {
    await switchConnectors(run, card, (group) => {
      const working = listWorking(group);
      const isOwn = group.selectorList.some(({ interfaceId }) => interfaceId === id);
      if (!isOwn || working.includes(id)) return working;
      const isFull = group.selectNum > 0 && working.length >= group.selectNum;
      return [...working.slice(isFull ? 1 : 0), id];
    });
  }
}

/** An output that repeats a neighbour cannot have a screen of its own, so each gets its own picture again. */
export async function separateOutputs({ sn, need, log, until }: TestRun): Promise<void> {
  const { copy } = ConnectorBackupRole;
  const listCopies = () =>
    readDeviceInterfaceList(sn).flatMap(({ interfaceId, type, auxiliaryInfo: { connectorInfo } }) => {
      const { interfaceType, workMode, copyInfo } = connectorInfo;
      const original = copyInfo && readInterface(sn, copyInfo.id);
      // Where the two are of different kinds, the copy is all that the connector can do.
      const isSeparable = workMode === copy && interfaceType === InterfaceCategory.Output && original?.type === type;
      return isSeparable ? { interfaceId: original.interfaceId, copyInterfaceId: interfaceId } : [];
    });
  const copies = listCopies();
  if (copies.length === 0) return;
  log('production-output-interface-type-replacing');
  for (const pair of copies) {
    await need(putNodeSubcardConnectorCopy([{ ...pair, enable: OnOff.off }], { sn }));
  }
  await until(followDevice(sn), () => listCopies().length === 0, REPORT_LIMIT_MS);
}
