import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { SubcardConnector } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';

type GroupConnector = Pick<SubcardConnector, 'type' | 'index'> & Pick<InterfaceRecord, 'removeInterlace'>;

/** Lists the connectors of a card, for choosing those whose interlacing the device takes out. */
export const toConnectorCheckItems = (
  connectors: readonly SubcardConnector[],
  mayAddInterlace: boolean,
  group: { connectors: readonly GroupConnector[]; slotId: number; modelId: number },
) =>
  connectors
    .toSorted((a, b) => a.index - b.index)
    .map(({ index, general, interfaceId, type, state, workMode, slotId, auxiliaryInfo }) => {
      const isOfCard = slotId === group.slotId && auxiliaryInfo.connectorInfo.subCardModelId === group.modelId;
      const own = isOfCard ? group.connectors.find((one) => one.type === type && one.index === index) : undefined;
      const isInterlace = own?.removeInterlace?.enable === OnOff.on;
      const isChecked = workMode === ConnectorBackupRole.main;
      return {
        index,
        interfaceId,
        isChecked,
        isInterlace,
        name: general.name,
        connectorState: state,
        interfaceType: INTERFACE_TYPE_NAME[type] ?? '',
        // At the limit, only connectors that are switched on can be switched, which is off.
        hideInterlace: mayAddInterlace ? !isChecked : !isInterlace,
        hideChecked: true,
      };
    });

/** Gives the names of the connector types in a list, each once. */
export const joinConnectorTypeNames = (interfaces: readonly { type?: InterfaceRecord['type'] }[]): string =>
  [...new Set(interfaces.flatMap(({ type }) => type || []))].map((type) => INTERFACE_TYPE_NAME[type] ?? '').join('，');
