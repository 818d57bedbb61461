// The rules by which the operator chooses the connectors of a card that work. Some cards have more connectors than they
// can drive. Their description puts the connectors into groups, and says how many of each group can work.
import { isEqual } from '../../../common/isEqual';
import type { Description } from '../../device/utils/xml/readers';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType, type SignalState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** A connector as the operator chooses it. */
export interface InterfaceSelectorItem {
  interfaceId: number;
  groupIndex: number;
  /** The number of the connector on its card, from 0. */
  index: number;
  name: string;
  type: InterfaceType;
  /** The name of the type. */
  interfaceType: string;
  connectorState: SignalState;
  workMode: ConnectorBackupRole;
  isChecked: boolean;
  /** Whether the device takes the interlacing out of the connector's picture. */
  isInterlace: boolean;
  hideChecked: boolean;
  hideInterlace: boolean;
  disableChecked?: boolean;
}

export interface InterfaceSelectorGroup {
  groupIndex: number;
  groupName: string;
  /** The number that is printed at a group of outputs, by which these are labelled. */
  outputNumber?: number;
  /** The number of connectors in the group that can work. With 1, a choice replaces the one before. 0 is no limit. */
  selectNum: number;
  selectorList: InterfaceSelectorItem[];
}

const isMain = ({ auxiliaryInfo }: Pick<InterfaceRecord, 'auxiliaryInfo'>) =>
  auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.main;

function toItem(record: InterfaceRecord, groupIndex: number): InterfaceSelectorItem {
  const { interfaceId, interfaceIdObj, general, type, state, auxiliaryInfo } = record;
  return {
    interfaceId,
    groupIndex,
    type,
    index: interfaceIdObj.connectorId,
    name: general.name,
    interfaceType: INTERFACE_TYPE_NAME[type] ?? '',
    connectorState: state,
    workMode: auxiliaryInfo.connectorInfo.workMode,
    isChecked: isMain(record),
    isInterlace: record.removeInterlace?.enable === OnOff.on,
    hideChecked: !isMain(record),
    hideInterlace: true,
  };
}

/** Whether the operator can choose which connectors of a card work. */
export function supportsConnectorSelect(description: Description, modelId: number): boolean {
  const listed = description?.feature()?.find('Features.Subcards.Subcard', modelId, 'ModelId');
  if (listed?.supports() && !listed.supports('ConnectorSelect')) return false;
  return description?.subcard(modelId)?.supports('ConnectorSelect') ?? false;
}

interface Card {
  modelId: number;
  connectors: readonly InterfaceRecord[];
}

const describeGroups = (description: Description, modelId: number) =>
  description?.subcard(modelId)?.list('ConnectorSelect.Capacity.Group') ?? [];

/** The groups of a card, in the order of its description. */
export const buildConnectorGroups = (
  description: Description,
  { modelId, connectors }: Card,
): InterfaceSelectorGroup[] =>
  describeGroups(description, modelId).map((group, groupIndex) => {
    const own = group.list('Connector').flatMap((entry) => {
      const found = connectors.find(({ interfaceIdObj }) => interfaceIdObj.connectorId === entry.number('Position'));
      return found ? toItem(found, groupIndex) : [];
    });
    const isInput = connectors[0]?.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input;
    return {
      groupIndex,
      groupName: `${isInput ? 'INPUT' : 'OUTPUT'} ${group.text('PrintKeyNo') ?? ''}`,
      outputNumber: isInput ? undefined : group.number('PrintKeyNo'),
      selectNum: group.number('SelectNum') ?? 0,
      selectorList: own,
    };
  });

/** The number of the group whose connectors can be chosen from a plain list. */
const FIRST_GROUP = 1;

/** Builds the first group alone, for cards whose connectors are chosen from a plain list. */
export function buildFirstGroup(description: Description, { modelId, connectors }: Card): InterfaceSelectorGroup {
  const own = connectors.filter(({ auxiliaryInfo }) => auxiliaryInfo.group.id === FIRST_GROUP);
  const selectNum = describeGroups(description, modelId)[0]?.number('SelectNum') ?? 0;
  const isFull = selectNum > 0 && own.filter(isMain).length >= selectNum;
  return {
    groupIndex: 0,
    groupName: '',
    selectNum,
    selectorList: own.map((record) => ({ ...toItem(record, 0), hideChecked: isFull && !isMain(record) })),
  };
}

/** Gives a connector as it is after a click. 12G-SDI may be interlaced, so that is taken out from the start. */
export function toggleItem(item: InterfaceSelectorItem): InterfaceSelectorItem {
  const isChecked = !item.isChecked;
  return { ...item, isChecked, isInterlace: isChecked && (item.isInterlace || item.type === InterfaceType.SDI_12G) };
}

/**
 * A connector that is chosen beyond the limit of its card keeps its interlacing. Otherwise the choice could not be
 * applied. Those that it replaces in its own group leave their place to it.
 */
export function withinLimit(
  groups: readonly InterfaceSelectorGroup[],
  changed: InterfaceSelectorItem,
  maxInterlaced: number,
): InterfaceSelectorItem {
  const isReplacing = ({ groupIndex, selectNum }: InterfaceSelectorGroup) =>
    groupIndex === changed.groupIndex && selectNum === 1;
  const others = listItems(groups.filter((group) => !isReplacing(group))).filter(
    ({ interfaceId, isInterlace }) => isInterlace && interfaceId !== changed.interfaceId,
  );
  return others.length < maxInterlaced ? changed : { ...changed, isInterlace: false };
}

const countChecked = ({ selectorList }: InterfaceSelectorGroup) =>
  selectorList.filter(({ isChecked }) => isChecked).length;

/** Puts a changed connector into its group, as far as the group allows it. */
export function changeGroup(group: InterfaceSelectorGroup, changed: InterfaceSelectorItem): InterfaceSelectorGroup {
  const { selectNum, selectorList } = group;
  const isChanged = ({ interfaceId }: InterfaceSelectorItem) => interfaceId === changed.interfaceId;
  if (selectNum === 1) {
    // One connector always works, so a second click on it changes nothing.
    if (!changed.isChecked) return group;
    const choose = (item: InterfaceSelectorItem) =>
      isChanged(item) ? changed : { ...item, isChecked: false, isInterlace: false };
    return { ...group, selectorList: selectorList.map(choose) };
  }
  const next = { ...group, selectorList: selectorList.map((item) => (isChanged(item) ? changed : item)) };
  const count = countChecked(next);
  if (selectNum > 0 && count > selectNum && count > countChecked(group)) return group;
  const isFull = selectNum > 0 && count >= selectNum;
  return {
    ...next,
    selectorList: next.selectorList.map((item) => ({ ...item, hideChecked: isFull && !item.isChecked })),
  };
}

export const listItems = (groups: readonly InterfaceSelectorGroup[]) =>
  groups.flatMap(({ selectorList }) => selectorList);

const findItem = (groups: readonly InterfaceSelectorGroup[], id: number) =>
  listItems(groups).find(({ interfaceId }) => interfaceId === id);

/** Whether other connectors are chosen. De-interlacing alone does not count. */
export const isChoiceChanged = (
  groups: readonly InterfaceSelectorGroup[],
  baseline: readonly InterfaceSelectorGroup[],
): boolean =>
  listItems(groups).some(({ interfaceId, isChecked }) => {
    const before = findItem(baseline, interfaceId);
    return before !== undefined && before.isChecked !== isChecked;
  });

/**
 * Restores the interlacing of an edited choice. A connector that worked before and is chosen again is de-interlaced as
 * before: here nobody sees that it no longer would be.
 */
export function restoreInterlaced(
  edited: readonly InterfaceSelectorGroup[],
  shown: readonly InterfaceSelectorGroup[],
  baseline: readonly InterfaceSelectorGroup[],
  maxInterlaced: number,
): InterfaceSelectorGroup[] {
  const restore = (item: InterfaceSelectorItem): InterfaceSelectorItem => {
    const wasShown = findItem(shown, item.interfaceId)?.isChecked;
    const isChosenAgain = item.isChecked && !wasShown && findItem(baseline, item.interfaceId)?.isInterlace;
    return isChosenAgain ? withinLimit(edited, { ...item, isInterlace: true }, maxInterlaced) : item;
  };
  return edited.map((group) => ({ ...group, selectorList: group.selectorList.map(restore) }));
}

/**
 * Keeps edits that are not applied when the device reports its connectors anew. Where it has changed the choice itself,
 * that wins.
 */
export function keepChoice(
  reported: InterfaceSelectorGroup[],
  edited: InterfaceSelectorGroup[],
  baseline: InterfaceSelectorGroup[],
): InterfaceSelectorGroup[] {
  if (isChoiceChanged(reported, baseline)) return reported;
  const withEdits = (item: InterfaceSelectorItem): InterfaceSelectorItem => {
    const [before, shown] = [findItem(baseline, item.interfaceId), findItem(edited, item.interfaceId)];
    if (!before || !shown) return item;
    const { hideChecked, isChecked, isInterlace } = shown;
    const isEdited = isChecked !== before.isChecked || isInterlace !== before.isInterlace;
    return isEdited ? { ...item, hideChecked, isChecked, isInterlace } : { ...item, hideChecked };
  };
  return reported.map((group) => ({ ...group, selectorList: group.selectorList.map(withEdits) }));
}

/** Lists the connectors that worked until now, and would not any more. */
export const listLeaving = (
  groups: readonly InterfaceSelectorGroup[],
  baseline: readonly InterfaceSelectorGroup[],
): InterfaceSelectorItem[] =>
  listItems(groups).filter(({ interfaceId, isChecked }) => !isChecked && findItem(baseline, interfaceId)?.isChecked);

/**
 * Counts the connectors of a lone group that have still to be chosen. Several groups are chosen one by one. A group may
 * have fewer connectors than could work.
 */
export function countMissing(groups: readonly InterfaceSelectorGroup[]): number {
  const [only, ...others] = groups;
  if (!only || others.length > 0) return 0;
  return Math.max(Math.min(only.selectNum, only.selectorList.length) - countChecked(only), 0);
}

/** Builds the body of the request for de-interlacing. Only connectors that work have a picture. */
export const toRemoveInterlaceList = (items: readonly InterfaceSelectorItem[]) =>
  items
    .filter(({ isChecked }) => isChecked)
    .map(({ interfaceId, isInterlace }) => ({
      interfaceId,
      removeInterlace: { enable: isInterlace ? OnOff.on : OnOff.off },
    }));

export interface SelectorLimits {
  items: readonly InterfaceSelectorItem[];
  initialItems: readonly InterfaceSelectorItem[];
  requiredSelectedCount: number;
  /** The number of connectors that can work together, by type. */
  typeLimit?: Partial<Record<InterfaceType, number>>;
  interlaceLimit?: { min?: number; max?: number };
}

/** Whether a choice from the plain list can be applied, and how its button looks. */
export function getSelectorSaveState(limits: SelectorLimits): { disabled: boolean; type: 'default' | 'primary' } {
  const { items, initialItems, requiredSelectedCount, typeLimit = {}, interlaceLimit = {} } = limits;
  const chosen = items.filter(({ isChecked }) => isChecked);
  const interlaced = items.filter(({ isInterlace }) => isInterlace).length;
  const { min = 0, max = Number.POSITIVE_INFINITY } = interlaceLimit;
  const isTypeExceeded = Object.entries(typeLimit).some(
    ([type, most]) => chosen.filter((item) => item.type === Number(type)).length > most,
  );
  const disabled =
    isEqual(items, initialItems) ||
    chosen.length < requiredSelectedCount ||
    isTypeExceeded ||
    interlaced < min ||
    interlaced > max;
  return { disabled, type: disabled ? 'default' : 'primary' };
}
