import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { FailedBackupSwitch, SourceBackupRecord } from '../../../web/veskos/foundation/types/sourceBackup';
import { findSourceInput, isSameSource } from '../interfaces/lookups';
import { getScreenOfLayer } from '../layers/findLayers';
import { findSource } from '../layers/layerSources';
import type { DeviceState } from '../state';
import { findRunningPair, otherSide, type Side, sourceOf } from './backupPairs';

// Finds conflicts with keying: a layer cannot do cut and fill with a source whose keying is on.

const SIDE_NUMBERS = { primary: 1, backup: 2 };
const CUT_AND_FILL = 1;
const KEYING = 2;
const FUNCTION_CONFLICT = 1;
const RESOURCE_OVERRUN = 2;

const isKeyed = (device: DeviceState, { sourceId, sourceType }: SourceReference) =>
  Boolean(findSourceInput(device, sourceType, sourceId)?.cutout?.enable);

/** Whether a source is keyed, or its backup, which may go on air at any moment. */
export function mayBeKeyed(device: DeviceState, source: SourceReference): boolean {
  const pair = findRunningPair(device, source);
  return isKeyed(device, source) || (pair !== undefined && isKeyed(device, sourceOf(pair, 'backup')));
}

const listLayers = (device: DeviceState, pair: SourceBackupRecord): LayerRecord[] =>
  device.layerList.filter(({ source }) => isSameSource(source.primary, sourceOf(pair, 'primary')));

/** The layers that keep a pair from switching to this side: its source is keyed, and they do cut and fill. */
export const listBlockingLayers = (device: DeviceState, pair: SourceBackupRecord, side: Side): LayerRecord[] =>
  isKeyed(device, sourceOf(pair, side)) ? listLayers(device, pair).filter(({ cutFill }) => cutFill.enable) : [];

export function listFailedSwitches(device: DeviceState, pair: SourceBackupRecord, to: Side): FailedBackupSwitch[] {
  const describe = (side: Side, funcType: number) => ({
    type: SIDE_NUMBERS[side],
    source: { name: findSource(device, sourceOf(pair, side))?.name ?? '' },
    funcType,
  });
  const blocking = listBlockingLayers(device, pair, to);
  const layers = device.lacksBackupResources ? listLayers(device, pair) : blocking;
  return layers.map((layer) => {
    const { screenId, name } = getScreenOfLayer(device, layer);
    const reason = blocking.includes(layer) ? FUNCTION_CONFLICT : RESOURCE_OVERRUN;
    return {
      originalSource: describe(otherSide(to), CUT_AND_FILL),
      targetSource: [{ ...describe(to, KEYING), reason }],
      screenInfo: { id: screenId, name },
      layerInfo: { id: layer.layerId, name: layer.general.name },
    };
  });
}
