import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { ModelId } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { type InterfaceCategory, SignalState } from '../../foundation/enums/interface';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { SubcardConnector, SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { Description } from '../utils/xml/readers';

export const getOnlineSubcardConnectors = (
  subcards: readonly SubcardRecord[],
  slotId: number | undefined,
): SubcardConnector[] =>
  subcards.find(
    (card) => card.slotId === slotId && SUBCARD_ONLINE_VALUES.includes(card.online) && card.connectors?.length,
  )?.connectors ?? [];

/** Gives the inputs or outputs that can be used now: their card is there, and the device has not disabled them. */
export function getOnlineConnectorsOfType(sn: string, category: InterfaceCategory): InterfaceRecord[] {
  const absentSlots = readDeviceSubcardList(sn)
    .filter(({ online }) => !SUBCARD_ONLINE_VALUES.includes(online))
    .map(({ slotId }) => slotId);
  return readDeviceInterfaceList(sn).filter(
    ({ state, interfaceIdObj, auxiliaryInfo }) =>
      auxiliaryInfo.connectorInfo.interfaceType === category &&
      state !== SignalState.disabled &&
      !absentSlots.includes(interfaceIdObj.slotId),
  );
}

/**
 * Whether the multiviewer can take its sources through a connector of its own. Only two models have such a connector,
 * and their description names it.
 */
export function getThirteenSelectEightInfo(
  { type, subcardList }: { type: ModelId; subcardList: readonly SubcardRecord[] },
  description: Description,
): { type: 'tavik_morv' | 'other'; have13Select8: boolean } {
  if (type !== ModelId.Tavik && type !== ModelId.Morv) return { type: 'other', have13Select8: false };
  const feature = description?.feature()?.child('Features.MVRSource');
  const connectors = feature?.supports() ? getOnlineSubcardConnectors(subcardList, feature.number('SlotId')) : [];
  const connector = connectors.find(({ index }) => index === feature?.number('Connector'));
  return { type: 'tavik_morv', have13Select8: connector?.workMode === ConnectorBackupRole.main };
}

/** Gives the cards of a device, with all that the page knows of each connector. */
export function getSubcardsWithInterfaces(sn: string) {
  const interfaces = readDeviceInterfaceList(sn);
  return readDeviceSubcardList(sn).map((card) => ({
    ...card,
    connectors: card.connectors?.map((connector) => ({
      ...connector,
      ...interfaces.find(
        ({ interfaceIdObj: { slotId, connectorId } }) => connectorId === connector.index && slotId === card.slotId,
      ),
      sn,
    })),
  }));
}
