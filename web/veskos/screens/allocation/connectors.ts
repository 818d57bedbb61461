import type { Size } from '../../../common/geometry/shapes';
import { findCardAt } from '../../device/connectors/cardConnectors';
import { compareByPlace } from '../../device/connectors/compareByPlace';
import { getInterfaceThumbSize } from '../../device/connectors/interfaceState';
import { isSplitConnector } from '../../device/timing/splitTiming';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** An output interface that can be put on a screen. */
export interface Connector {
  sn: string;
  interfaceId: number;
  name: string;
  /** The label on the device. */
  alias: string;
  slotId: number;
  cardName: string;
  type: InterfaceRecord['type'];
  /** The type of the screens that it can be part of. */
  screenType: ScreenType;
  /** The size of the connector's whole frame. In Split mode that is both halves, as the device keeps it. */
  size: Size;
  isSplit: boolean;
  isPulledOut: boolean;
}

const SCREEN_TYPES: Partial<Record<InterfaceCategory, ScreenType>> = {
  [InterfaceCategory.Output]: ScreenType.normal,
  [InterfaceCategory.AUX]: ScreenType.AUX,
};

/** The types of the screens that are laid out of connectors. */
export const CONNECTOR_SCREEN_TYPES = Object.values(SCREEN_TYPES);

/**
 * The roles of connectors with a picture of their own. The others repeat or back up one of these, or are switched off.
 */
const OWN_PICTURE_MODES = [ConnectorBackupRole.main, ConnectorBackupRole.Split];

/** The connectors of a device in the order in which they stand on the frame. */
export function listConnectors(sn: string, interfaces: readonly InterfaceRecord[], cards: readonly SubcardRecord[]) {
  return interfaces.toSorted(compareByPlace).flatMap((record): Connector[] => {
    const { interfaceType, workMode, type } = record.auxiliaryInfo.connectorInfo;
    const screenType = SCREEN_TYPES[interfaceType];
    if (!screenType || !OWN_PICTURE_MODES.includes(workMode)) return [];
    const { slotId } = record.interfaceIdObj;
    const card = findCardAt(cards, { slotId, modelId: record.modelId });
    const { width, height } = getInterfaceThumbSize(record);
    return [
      {
        sn,
        interfaceId: record.interfaceId,
        name: record.general.name,
        alias: record.auxiliaryInfo.alias || record.general.name,
        slotId,
        cardName: card?.name ?? '',
        type,
        screenType,
        size: { width: width || CANVAS_LIMITS.defaultW, height: height || CANVAS_LIMITS.defaultH },
        isSplit: isSplitConnector(record),
        isPulledOut: card?.online === SubcardOnlineState.pullOut,
      },
    ];
  });
}

export const readConnectors = (sn: string) =>
  listConnectors(sn, readDeviceInterfaceList(sn), readDeviceSubcardList(sn));

export const findConnector = ({ sn, interfaceId }: Pick<Connector, 'sn' | 'interfaceId'>) =>
  readConnectors(sn).find((connector) => connector.interfaceId === interfaceId);

/**
 * The screen of each interface in use, by `bottomInterfaceKey`. It follows from the screens' outputs, so a key is
 * taken and freed with its output, also by a refusal, a deletion or another console.
 */
export const mapUsedInterfaces = (screens: readonly ScreenRecord[]): ReadonlyMap<string, ScreenRecord> =>
  new Map(
    screens
      .filter(({ isSuperScreen }) => !isSuperScreen)
      .flatMap((screen) => screen.mosaic.outputs.map((output) => [bottomInterfaceKey(output), screen] as const)),
  );
