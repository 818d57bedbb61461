// Finds out what a click on a connector of the rear panel opens.
import { getGroupMainConnector, getOptGroupInterfaces } from '../../device/connectors/interfaceGroups';
import type { Description } from '../../device/utils/xml/readers';
import { BoardModelId, ModelId } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { DeviceTreeClickEvent, InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import type { DeviceRecord, SubcardConnector } from '../../foundation/types/device';
import type { InterfaceRecord, PhysicalGroup } from '../../foundation/types/interface';

/** How a connector was operated. */
export enum InteractionMode {
  click = 0,
  touch = 1,
}

type Connector = InterfaceRecord | SubcardConnector;
type Device = Pick<DeviceRecord, 'sn' | 'modelId' | 'mode' | 'subcards'>;

export interface PanelClick {
  type: DeviceTreeClickEvent;
  payload: Connector;
}

/** The facts about an element of the panel besides its connector. */
export interface PanelContext {
  device: Device | undefined;
  description: Description;
  groups: readonly PhysicalGroup[] | undefined;
  /** Whether connectors that share their bandwidth are set together, through the first of them. */
  hasPhysicalGroups: boolean;
  onClick?(click: PanelClick): void;
}

const cardModelOf = (connector: Connector) =>
  'modelId' in connector ? connector.modelId : connector.auxiliaryInfo.connectorInfo.subCardModelId;

const connectorsOf = ({ subcards }: Pick<DeviceRecord, 'subcards'>) =>
  subcards.flatMap(({ connectors = [] }) => connectors);

/** Finds the 100G fibre connector that carries the stream of a card. */
export function getMainFiber100GConnector(connector: Connector, device: Pick<DeviceRecord, 'subcards'>) {
  const card = device.subcards.find(
    ({ slotId, modelId }) => slotId === connector.interfaceIdObj.slotId && modelId === cardModelOf(connector),
  );
  return card?.connectors?.find(
    ({ type, workMode }) => type === InterfaceType.Fiber_100G && workMode === ConnectorBackupRole.main,
  );
}

function findMain(
  connector: InterfaceRecord,
  device: Device,
  { description, groups, hasPhysicalGroups }: PanelContext,
) {
  if (cardModelOf(connector) === BoardModelId._31045) return getMainFiber100GConnector(connector, device) ?? connector;
  if (hasPhysicalGroups) return getGroupMainConnector(connector, description, groups, device);
  const { allOptInterfaceInfo, mainInterfaceId } = getOptGroupInterfaces(connector, device, groups);
  return allOptInterfaceInfo.find(({ interfaceId }) => interfaceId === mainInterfaceId) ?? connector;
}

/** Finds the connector that a copy repeats. A copy has no settings of its own, so those of the other are shown. */
function findCopied(connector: Connector, device: Device): Connector {
  const { workMode, copyInfo } = connector.auxiliaryInfo.connectorInfo;
  if (workMode !== ConnectorBackupRole.copy) return connector;
  const found = connectorsOf(device).find(({ interfaceId }) => interfaceId === copyInfo?.id);
  return found && found.interfaceId !== connector.interfaceId ? found : connector;
}

type Event = Pick<globalThis.Event, 'stopPropagation' | 'preventDefault'>;

/** Finds the connector that a click on another one stands for, and tells the page of it. */
export function resolvePanelClickTarget(
  connector: InterfaceRecord | undefined,
  context: PanelContext,
  mode: InteractionMode,
  event: Event,
): void {
  const { device, onClick } = context;
  if (!connector || !device || !onClick) return;
  if (mode === InteractionMode.click) event.stopPropagation();
  else event.preventDefault();
  const payload = findCopied(findMain(connector, device, context), device);
  const isAudio = payload.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Audio;
  onClick({ type: isAudio ? DeviceTreeClickEvent.clickAudioSetting : DeviceTreeClickEvent.clickInterface, payload });
}

/** The models that have one panel for all connectors of their multiviewer. */
const MVR_MODELS: readonly ModelId[] = [ModelId.Fyrn1, ModelId.Fyrn2, ModelId.Selm1, ModelId.Selm2];

export interface MvrSettingEvent {
  type: DeviceTreeClickEvent;
  payload: { connectors?: readonly Pick<Connector, 'interfaceIdObj'>[] };
}

export const hasOneMvrPanel = (modelId: ModelId | undefined): modelId is ModelId =>
  modelId !== undefined && MVR_MODELS.includes(modelId);

/** Whether the settings of the multiviewer that are open belong to this connector. */
export function isMvrSettingTarget(
  event: MvrSettingEvent | undefined,
  connector: Pick<Connector, 'interfaceIdObj'> | undefined,
  modelId: ModelId,
): boolean {
  if (event?.type !== DeviceTreeClickEvent.clickMvrSetting || !connector) return false;
  const first = event.payload.connectors?.[0]?.interfaceIdObj;
  const { slotId, connectorId } = connector.interfaceIdObj;
  return hasOneMvrPanel(modelId) && first?.slotId === slotId && first.connectorId === connectorId;
}
