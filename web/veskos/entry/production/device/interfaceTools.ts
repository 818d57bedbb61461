import { type Failure, failedReply } from '../../../api/client/serviceReply';
import { putScreenThumbTiming } from '../../../api/endpoints/screenOutput';
import { SUBCARD_ONLINE_VALUES, SubcardPresence, SubcardType } from '../../../foundation/enums/cards';
import { type InterfaceCategory, SignalState } from '../../../foundation/enums/interface';
import { OnOff } from '../../../foundation/enums/screen';
import { EdidTimingStandard } from '../../../foundation/enums/timing';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord, SubcardConnector, SubcardRecord } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';

type WithCards = Partial<Pick<DeviceRecord, 'subcards'>>;

export const isCardOnline = ({ online }: Pick<SubcardRecord, 'online'>) => SUBCARD_ONLINE_VALUES.includes(online);

/** Whether a device has inputs and outputs. A card without connectors adds none. */
export function getSubcardPresence({ subcards = [] }: WithCards): SubcardPresence {
  const has = (type: SubcardType) => subcards.some((card) => card.cardType === type && card.connectors?.length);
  const hasInput = has(SubcardType.Input);
  const hasOutput = has(SubcardType.Output);
  if (hasInput && hasOutput) return SubcardPresence.haveSubcard;
  if (hasInput) return SubcardPresence.noOutputSubcard;
  return hasOutput ? SubcardPresence.noInputSubcard : SubcardPresence.noSubcard;
}

export const findFirstOnlineConnectorOfType = (
  device: WithCards | undefined,
  category: InterfaceCategory,
): SubcardConnector | undefined =>
  (device?.subcards ?? [])
    .filter(isCardOnline)
    .flatMap(({ connectors = [] }) => connectors)
    .sort((a, b) => a.slotId - b.slotId || a.index - b.index)
    .find(({ auxiliaryInfo }) => auxiliaryInfo?.connectorInfo?.interfaceType === category);

/** Whether anything is measured at an interface. */
export const hasSignal = ({ actualTiming }: Pick<InterfaceRecord, 'actualTiming'>) =>
  Boolean(actualTiming) && actualTiming.refresh !== 0;

/** The device with what its interfaces measure now. Without any interface it stays the same record. */
export function mergeInterfacesIntoSubcards<Device extends WithCards | undefined>(
  interfaces: readonly InterfaceRecord[] | undefined,
  device: Device,
): Device {
  if (!interfaces?.length || !device) return device;
  const byId = new Map(interfaces.map((record) => [record.interfaceId, record]));
  const merge = (connector: SubcardConnector): SubcardConnector => {
    const found = byId.get(connector.interfaceId);
    if (!found) return connector;
    const { auxiliaryInfo } = found;
    return {
      ...connector,
      workMode: auxiliaryInfo.connectorInfo.workMode,
      auxiliaryInfo,
      state: hasSignal(found) ? SignalState.haveSignal : SignalState.noSignal,
    };
  };
  return {
    ...device,
    subcards: device.subcards?.map((card) =>
      isCardOnline(card) && card.connectors ? { ...card, connectors: card.connectors.map(merge) } : card,
    ),
  };
}

/** Sorts the list in place. */
export const sortInterfacesBySlotAndConnector = <Sorted extends Partial<Pick<InterfaceRecord, 'interfaceIdObj'>>>(
  interfaces: Sorted[],
): Sorted[] => {
  const place = ({ interfaceIdObj }: Sorted) =>
    [interfaceIdObj?.slotId ?? 0, interfaceIdObj?.connectorId ?? 0] as const;
  return interfaces.sort((a, b) => {
    const [slotA, connectorA] = place(a);
    const [slotB, connectorB] = place(b);
    return slotA - slotB || connectorA - connectorB;
  });
};

export const THUMB_TIMING_4K = {
  interlaced: OnOff.off,
  frame: 60,
  width: 3840,
  height: 2160,
  standardType: EdidTimingStandard.CEA,
} as const;

/** Has a screen of the device show 4K, the size at which the factory tests. */
export async function setScreenThumbTiming4K(screenId: number, { sn }: Pick<DeviceRecord, 'sn'>) {
  const guid = readDeviceScreenList(sn).find((screen) => screen.screenId === screenId)?.guid;
  if (!guid) return failedReply('no such screen') satisfies Failure;
  return putScreenThumbTiming([{ screenId, thumbTiming: THUMB_TIMING_4K }], { sn, screenGuid: guid });
}

export type InterfaceListName = 'inputIds' | 'overInputIds' | 'outputIds' | 'overOutputIds';

/**
 * The lists that a new test empties. The other side's choice goes last, because the views follow it. What was seen on
 * that side stays.
 */
const CLEARED_LISTS = {
  input: ['inputIds', 'overInputIds', 'outputIds'],
  output: ['outputIds', 'overOutputIds', 'inputIds'],
} as const satisfies Record<string, readonly InterfaceListName[]>;

/** Empties what was chosen for a test. All at once: a list that was emptied later would take a new choice with it. */
export function clearInterfaceIdListsStaggered(
  direction: keyof typeof CLEARED_LISTS = 'input',
  setList: (name: InterfaceListName, ids: number[]) => void,
): void {
  for (const name of CLEARED_LISTS[direction]) setList(name, []);
}

/** A list of what is allowed, or a function that gives one. Without a rule everything is. */
export type AllowRule<Context, Value> = readonly Value[] | ((context: Context) => readonly Value[] | undefined);

export function matchesAllowRule<Context, Value>(
  rule: AllowRule<Context, Value> | undefined,
  context: Context,
  value: Value,
): boolean {
  if (!rule) return true;
  const allowed = typeof rule === 'function' ? rule(context) : rule;
  return allowed?.includes(value) ?? false;
}

export const isOutputOrMixCard = (cardType: SubcardType) =>
  cardType === SubcardType.Output || cardType === SubcardType.Mix;

export const isOutputOrUnset = (value: SubcardType | null | undefined) =>
  (value ?? SubcardType.Output) === SubcardType.Output;

/** An entry of a list that may only have any when its filter is off. */
export function pickIndexedEntry<Entry>(
  list: (isFiltered: boolean) => readonly Entry[],
  index: number,
): Entry | undefined {
  const filtered = list(true);
  const entries = filtered.length > 0 ? filtered : list(false);
  return entries[index] ?? entries[0];
}
