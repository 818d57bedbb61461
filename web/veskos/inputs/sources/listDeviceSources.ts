import { sortInterfacesBySavedOrder } from '../../api/stores/deviceLookup';
import { describeSignal } from '../../device/connectors/describeSignal';
import { getDeviceInputList, getLinkedInterfaces, isLinked } from '../../device/connectors/deviceInputs';
import { readSilkscreenKeyOrder } from '../../device/connectors/silkscreenKeys';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { cropSize } from '../../device/geometry/cropSize';
import { getSizeOrDefault } from '../../device/geometry/sourceLayerSize';
import { toInputSourceItem } from '../../device/sources/sourceItems';
import { InterfaceType } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { FRAME_SERIES_MODEL_LISTS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LibrarySource } from './librarySource';
import { type InputListMode, sortInputInterfaces } from './sortInputInterfaces';

const isMerged = ({ auxiliaryInfo }: InterfaceRecord) =>
  auxiliaryInfo.connectorInfo.type === InterfaceType.MosaicSource;

/** The device's own inputs, its merged sources, then those that others share with it. Crops follow their input. */
export function listDeviceSources(device: DeviceRecord, mode: InputListMode): LibrarySource[] {
  const own = inDisplayOrder(getDeviceInputList(device).data, device);
  return [
    own.filter((input) => !isMerged(input)),
    own.filter(isMerged),
    getLinkedInterfaces(device.sn).map(withOriginSignal),
  ]
    .flatMap((run) => sortInputInterfaces(run, mode))
    .flatMap((input) => withCrops({ ...input, sn: device.sn }));
}

const inDisplayOrder = (inputs: InterfaceRecord[], { sn, modelId }: DeviceRecord) =>
  FRAME_SERIES_MODEL_LISTS.some((models) => models.includes(modelId))
    ? sortInterfacesBySavedOrder(inputs, readSilkscreenKeyOrder(readDeviceXml(sn)))
    : inputs;

function withCrops(input: InterfaceRecord): LibrarySource[] {
  const item = toInputSourceItem([input]);
  if (!item) return [];
  const { alias } = input.auxiliaryInfo;
  const whole: LibrarySource = {
    ...item,
    sourceType: isMerged(input) ? LayerSourceType.splice : item.sourceType,
    name: item.name || alias,
    threeDInfo: input.threeD,
    alias,
    signal: describeSignal(input),
    isShared: isLinked(input),
  };
  const crops = (input.crops ?? []).map(({ cropId, name, crop }) => ({
    ...whole,
    sourceType: LayerSourceType.crop,
    sourceId: cropId,
    name,
    ...cropSize(getSizeOrDefault(whole), crop, 0),
  }));
  return [whole, ...crops];
}
