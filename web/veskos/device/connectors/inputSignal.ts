import { SignalState } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { getSourceSignalState } from './sourceSignal';

/** Gives the signal of an input of this device, for a source as a layer names it. Other sources have none. */
export const getInputSignalState = (sn: string, sourceId: number | undefined, sourceType: LayerSourceType) =>
  sourceId === undefined || sourceType !== LayerSourceType.input
    ? SignalState.noSignal
    : getSourceSignalState(sourceId, sourceType, readDeviceInterfaceList(sn));
