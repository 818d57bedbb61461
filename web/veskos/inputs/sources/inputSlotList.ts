import { sortInterfacesForDisplay } from '../../device/cards/displayOrder';
import { getDeviceSlotData, type SlotTemplate } from '../../device/cards/slotData';
import { getPlaceOnCard, listCardConnectors } from '../../device/connectors/cardConnectors';
import type { Description } from '../../device/utils/xml/readers';
import { BoardModelId, type ModelId } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { readDeviceBaseInfo, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { SWITCHER_MODELS, TWO_IN_ONE_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { InputListMode, sortInputInterfaces } from './sortInputInterfaces';

/** The large models, on which the name of each slot is printed beside it. */
const TEMPLATE_NAMED_MODELS: readonly ModelId[] = [...SWITCHER_MODELS, ...VIDEO_SPLICER_MODELS];

/** The boxes without slots, on which each connector has a name of its own. */
const ALIAS_NAMED_MODELS = TWO_IN_ONE_MODELS;

/** The models whose inputs stay in the order of their cards, with none greyed. */
const UNSORTED_MODELS: readonly ModelId[] = ALIAS_NAMED_MODELS;

/** The cards whose connectors are no sources. */
const UNLISTED_CARDS: readonly number[] = [BoardModelId._15728928, BoardModelId._15728929];

const CATEGORY_NAMES: Readonly<Partial<Record<InterfaceCategory, string>>> = {
  [InterfaceCategory.Input]: 'IN',
  [InterfaceCategory.Output]: 'OUT',
};

const nameCategory = (category: InterfaceCategory) =>
  CATEGORY_NAMES[category] ?? InterfaceCategory[category].toUpperCase();

export interface InputSlot extends InterfaceRecord {
  slotName: string;
  /** The heading under which it is listed. */
  sourceGroupName: string;
  /** Whether the input is used elsewhere. */
  sourceDisabled?: boolean;
}

interface Question {
  curDeviceDetails: {
    modelId: ModelId;
    subcards: readonly { modelId: number; connectors: readonly InterfaceRecord[] }[];
  };
  inputSlotData: readonly SlotTemplate[];
  /** The device's own description. It says in which order the connectors are printed on the device. */
  description?: Description;
  usedInputSourceIds?: readonly number[];
  interfaceType?: InterfaceCategory | readonly InterfaceCategory[];
}

/** Lists the inputs of a device by the short names of their slots, for choices that have little room. */
export function buildInputSlotList(question: Question): InputSlot[] {
  const {
    curDeviceDetails,
    inputSlotData,
    description,
    usedInputSourceIds = [],
    interfaceType = InterfaceCategory.Input,
  } = question;
  const { modelId, subcards } = curDeviceDetails;
  const wanted = [interfaceType].flat();
  const slots = subcards
    .filter((card) => !UNLISTED_CARDS.includes(card.modelId))
    .flatMap((card) => card.connectors.map((connector) => ({ connector, cardModelId: card.modelId })))
    .filter(({ connector: { auxiliaryInfo } }) => {
      const { interfaceType: category, workMode } = auxiliaryInfo.connectorInfo;
      return wanted.includes(category) && workMode === ConnectorBackupRole.main;
    })
    .flatMap(({ connector, cardModelId }) => {
      const names = nameSlot(connector, cardModelId, modelId, inputSlotData);
      return names ? { ...connector, ...names } : [];
    });
  const unique = slots.filter(
    ({ interfaceId }, at) => slots.findIndex((one) => one.interfaceId === interfaceId) === at,
  );
  if (UNSORTED_MODELS.includes(modelId)) return unique;
  // A card that was exchanged may come last in the device's own list.
  const sorted = sortInputInterfaces(sortInterfacesForDisplay(unique, description), InputListMode.SLOT);
  if (usedInputSourceIds.length === 0) return sorted;
  return sorted.map((slot) => ({ ...slot, sourceDisabled: usedInputSourceIds.includes(Number(slot.interfaceId)) }));
}

function nameSlot(
  { interfaceId, logicInterfaceId = interfaceId, interfaceIdObj, auxiliaryInfo }: InterfaceRecord,
  cardModelId: number,
  modelId: ModelId,
  templates: readonly SlotTemplate[],
): Pick<InputSlot, 'slotName' | 'sourceGroupName'> | undefined {
  const { alias, connectorInfo } = auxiliaryInfo;
  const { slotId, connectorId } = interfaceIdObj;
  if (TEMPLATE_NAMED_MODELS.includes(modelId)) {
    const template = templates.find(({ connectors }) => connectors.some((one) => one.interfaceId === logicInterfaceId));
    if (!template) return undefined;
    const place = Math.max(
      template.connectors.findLastIndex(({ index }) => index === connectorId),
      0,
    );
    return { slotName: alias || `${template.name}-${place + 1}`, sourceGroupName: template.name };
  }
  if (alias && ALIAS_NAMED_MODELS.includes(modelId)) return { slotName: alias, sourceGroupName: alias };
  const group = `${nameCategory(connectorInfo.interfaceType)} ${slotId + 1}`;
  return { slotName: alias || `${group}-${getPlaceOnCard(connectorId, cardModelId)}`, sourceGroupName: group };
}

/** The inputs of a device as they are now. */
export function listInputSlots(sn: string): InputSlot[] {
  const device = readDeviceBaseInfo(sn);
  if (!device) return [];
  const interfaces = readDeviceInterfaceList(sn);
  const subcards = device.subcards.map(({ modelId, slotId }) => ({
    modelId,
    connectors: listCardConnectors(interfaces, { modelId, slotId }),
  }));
  const { inputSlotData } = getDeviceSlotData(device);
  return buildInputSlotList({
    curDeviceDetails: { modelId: device.modelId, subcards },
    inputSlotData,
    description: readDeviceXml(sn),
  });
}
