import { sortInterfacesForDisplay } from '../../device/cards/displayOrder';
import { getDeviceSlotData, type SlotTemplate } from '../../device/cards/slotData';
import { listCardConnectors } from '../../device/connectors/cardConnectors';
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

/** The models whose inputs stay in the order of their cards. */
const UNSORTED_MODELS: readonly ModelId[] = ALIAS_NAMED_MODELS;

/** The cards whose connectors are no sources. */
const UNLISTED_CARDS: readonly number[] = [BoardModelId._15728928, BoardModelId._15728929];

export interface InputSlot extends InterfaceRecord {
  /** The heading under which it is listed. */
  sourceGroupName: string;
}

interface DeviceWithConnectors {
  modelId: ModelId;
  subcards: readonly { modelId: number; connectors: readonly InterfaceRecord[] }[];
}

/**
 * Lists the inputs of a device with the names of their slots. The device's own description says in which order the
 * connectors are printed on it.
 */
export function buildInputSlotList(
  { modelId, subcards }: DeviceWithConnectors,
  templates: readonly SlotTemplate[],
  description?: Description,
): InputSlot[] {
  const slots = subcards
    .filter((card) => !UNLISTED_CARDS.includes(card.modelId))
    .flatMap(({ connectors }) => connectors)
    .filter(({ auxiliaryInfo: { connectorInfo } }) => {
      const { interfaceType: category, workMode } = connectorInfo;
      return category === InterfaceCategory.Input && workMode === ConnectorBackupRole.main;
    })
    .flatMap((connector) => {
      const sourceGroupName = nameSlot(connector, modelId, templates);
      return sourceGroupName ? { ...connector, sourceGroupName } : [];
    });
  const unique = slots.filter(
    ({ interfaceId }, at) => slots.findIndex((one) => one.interfaceId === interfaceId) === at,
  );
  if (UNSORTED_MODELS.includes(modelId)) return unique;
  // A card that was exchanged may come last in the device's own list.
  return sortInputInterfaces(sortInterfacesForDisplay(unique, description), InputListMode.SLOT);
}

function nameSlot(
  { interfaceId, logicInterfaceId = interfaceId, interfaceIdObj, auxiliaryInfo: { alias } }: InterfaceRecord,
  modelId: ModelId,
  templates: readonly SlotTemplate[],
): string | undefined {
  if (TEMPLATE_NAMED_MODELS.includes(modelId)) {
    return templates.find(({ connectors }) => connectors.some((one) => one.interfaceId === logicInterfaceId))?.name;
  }
  return alias && ALIAS_NAMED_MODELS.includes(modelId) ? alias : `IN ${interfaceIdObj.slotId + 1}`;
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
  return buildInputSlotList({ modelId: device.modelId, subcards }, inputSlotData, readDeviceXml(sn));
}
