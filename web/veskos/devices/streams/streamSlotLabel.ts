import type { Description } from '../../device/utils/xml/readers';
import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceType } from '../../foundation/enums/interface';
import { INTERFACE_CATEGORY_LABELS } from '../../foundation/tables/interfaceIcons';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** The place of the first SDI connector on a card that sends streams. They are counted from 2, after its fibre. */
const FIRST_SDI_PLACE = 6;

type Connector = Pick<InterfaceRecord, 'interfaceIdObj' | 'auxiliaryInfo' | 'general'>;

/**
 * Names the place of a connector, such as "Output 4-1-2" for the second fibre in the slot that is labelled "OUT 4". Other
 * cards are told by their names.
 */
export function getStreamSlotLabel(
  { interfaceIdObj, auxiliaryInfo, general }: Connector,
  description: Description,
): string {
  const { type, interfaceType, subCardModelId } = auxiliaryInfo.connectorInfo;
  if (subCardModelId !== BoardModelId._31045) return general.name;
  const { slotId, connectorId } = interfaceIdObj;
  const slotNumber = slotId - (description?.slot()?.firstOutput ?? 0) + 1;
  const place = type === InterfaceType.Fiber_100G ? `1-${connectorId + 1}` : connectorId - FIRST_SDI_PLACE;
  return `${INTERFACE_CATEGORY_LABELS[interfaceType] ?? ''} ${slotNumber}-${place}`;
}
