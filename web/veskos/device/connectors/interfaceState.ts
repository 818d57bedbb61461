import type { Size } from '../../../common/geometry/shapes';
import { DanteMode, DanteNetCapability } from '../../foundation/enums/audio';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType, LinkState, SignalState } from '../../foundation/enums/interface';
import type { DanteInfo } from '../../foundation/types/deviceSettings';
import type { InterfaceRecord } from '../../foundation/types/interface';

type Connector = Pick<InterfaceRecord, 'auxiliaryInfo'>;
type ThumbTimings = Partial<Pick<InterfaceRecord, 'actualThumbTiming' | 'presetThumbTiming'>>;

export function signalStateFromLinkState({ linkState }: { linkState?: LinkState }): SignalState {
  if (linkState === LinkState.normalLink) return SignalState.haveSignal;
  return linkState === LinkState.astableSignal ? SignalState.astableSignal : SignalState.noSignal;
}

export const hasActualTiming = ({
  actualTiming,
  actualThumbTiming,
}: Partial<Pick<InterfaceRecord, 'actualTiming' | 'actualThumbTiming'>>) =>
  Boolean(actualTiming?.refresh && actualThumbTiming?.width && actualThumbTiming.height);

/** The measured size while there is a signal, else the one that was set. */
export function getInterfaceThumbSize({ actualThumbTiming: actual, presetThumbTiming: preset }: ThumbTimings): Size {
  const timing = actual?.width && actual.height && actual.frame ? actual : preset;
  return { width: timing?.width ?? 0, height: timing?.height ?? 0 };
}

/** A device tells it by a category of its own, or lists it as a network port for audio. */
export function isDanteInterface({ auxiliaryInfo }: Connector): boolean {
  const { interfaceType: category, type } = auxiliaryInfo.connectorInfo;
  return category === InterfaceCategory.dante || (category === InterfaceCategory.Audio && type === InterfaceType.ETH);
}

/** A Dante port that repeats its twin because the module of its device works as a network switch. */
export const isDanteSwitchCopy = (
  connector: Connector,
  danteInfo: Pick<DanteInfo, 'danteMode' | 'netCapability'> | undefined,
) =>
  isDanteInterface(connector) &&
  connector.auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.copy &&
  danteInfo?.danteMode === DanteMode.switch &&
  danteInfo.netCapability === DanteNetCapability.support;
