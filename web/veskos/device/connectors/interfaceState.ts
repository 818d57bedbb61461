import type { Size } from '../../../common/geometry/shapes';
import { DanteMode, DanteNetCapability } from '../../foundation/enums/audio';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType, LinkState, SignalState } from '../../foundation/enums/interface';
import type { DanteInfo } from '../../foundation/types/deviceSettings';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropRatios } from '../../foundation/types/source';
import { cropSize } from '../geometry/cropSize';

type Connector = Pick<InterfaceRecord, 'auxiliaryInfo'>;
type ThumbTimings = Partial<Pick<InterfaceRecord, 'actualThumbTiming' | 'presetThumbTiming'>>;

export function signalStateFromLinkState({ linkState }: { linkState?: LinkState }): SignalState {
  if (linkState === LinkState.normalLink) return SignalState.haveSignal;
  return linkState === LinkState.astableSignal ? SignalState.astableSignal : SignalState.noSignal;
}

const LOSSES = [SignalState.noSignal, SignalState.noSignalCopy, SignalState.noSignalBackup];

export const isSignalLost = (state: SignalState) => LOSSES.includes(state);

/**
 * Gives the size of an interface's picture. This is the measured size while there is a signal, and otherwise the size
 * that was set.
 */
export function getInterfaceThumbSize({ actualThumbTiming: actual, presetThumbTiming: preset }: ThumbTimings): Size {
  const timing = actual?.width && actual.height && actual.frame ? actual : preset;
  return { width: timing?.width ?? 0, height: timing?.height ?? 0 };
}

/** Gives the size of an interface's picture, or of the part that a crop source takes of it. */
export function getCroppedInterfaceThumbSize({
  cropInfo,
  ...timings
}: ThumbTimings & { cropInfo?: { crop: CropRatios } }) {
  const whole = getInterfaceThumbSize(timings);
  return { ...(cropInfo ? cropSize(whole, cropInfo.crop, 0) : whole), signalT: '' };
}

/**
 * Whether an interface carries Dante, which is sound over a network. Some devices have a category for such interfaces,
 * others list them as network ports for audio.
 */
export function isDanteInterface({ auxiliaryInfo }: Connector): boolean {
  const { interfaceType: category, type } = auxiliaryInfo.connectorInfo;
  return category === InterfaceCategory.dante || (category === InterfaceCategory.Audio && type === InterfaceType.ETH);
}

/**
 * Whether a Dante port only repeats its twin. This is so while the Dante module of the device works as a network
 * switch.
 */
export const isDanteSwitchCopy = (
  connector: Connector,
  danteInfo: Pick<DanteInfo, 'danteMode' | 'netCapability'> | undefined,
) =>
  isDanteInterface(connector) &&
  connector.auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.copy &&
  danteInfo?.danteMode === DanteMode.switch &&
  danteInfo.netCapability === DanteNetCapability.support;
