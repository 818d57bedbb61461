import { sortInterfacesBySavedOrder } from '../../api/stores/deviceLookup';
import { describeSignal } from '../../device/connectors/describeSignal';
import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { isLinked } from '../../device/connectors/inputGroups';
import { readSilkscreenKeyOrder } from '../../device/connectors/silkscreenKeys';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { cropSize } from '../../device/geometry/cropSize';
import { getSizeOrDefault } from '../../device/geometry/sourceLayerSize';
import { getRoleOnAir } from '../../device/sources/backupPairRules';
import { isSameSource } from '../../device/sources/layerSource';
import {
  attachSourceBackupData,
  type BackupData,
  type InterfaceWithBackup,
} from '../../device/sources/sourceBackupData';
import { toInputSourceItem } from '../../device/sources/sourceItems';
import { getInterfaceSlotLabel } from '../../device/timing/connectorLabel';
import { InterfaceType } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { getSourceBackup, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { FRAME_SERIES_MODEL_LISTS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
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
    .flatMap((input) => withBackups(device.sn, { ...input, sn: device.sn }))
    .flatMap(withCrops);
}

function withBackups(sn: string, input: InterfaceRecord): InterfaceWithBackup[] {
  const setting = getSourceBackup(sn);
  return setting?.enable === OnOff.on ? attachSourceBackupData([input], setting.backup) : [input];
}

/**
 * Says which source of a backup pair is shown, for the main source of the pair alone. A crop has the data of its pair
 * also when it is the backup there, and may have the same id as the input that it backs up.
 */
const findRoleOnAir = (data: BackupData | undefined, source: SourceReference) =>
  data && isSameSource(source, { sourceId: data.primarySourceId, sourceType: data.primarySourceType })
    ? getRoleOnAir(data)
    : undefined;

const inDisplayOrder = (inputs: InterfaceRecord[], { sn, modelId }: DeviceRecord) =>
  FRAME_SERIES_MODEL_LISTS.some((models) => models.includes(modelId))
    ? sortInterfacesBySavedOrder(inputs, readSilkscreenKeyOrder(readDeviceXml(sn)))
    : inputs;

function withCrops(input: InterfaceWithBackup): LibrarySource[] {
  const item = toInputSourceItem([input]);
  if (!item) return [];
  const alias = input.auxiliaryInfo.alias || getInterfaceSlotLabel(input.sn, input.interfaceId);
  const whole: LibrarySource = {
    ...item,
    sourceType: isMerged(input) ? LayerSourceType.splice : item.sourceType,
    name: item.name || alias,
    threeDInfo: input.threeD,
    alias,
    signal: describeSignal(input),
    isShared: isLinked(input),
    roleOnAir: findRoleOnAir(input.backupData, { sourceId: input.interfaceId, sourceType: LayerSourceType.input }),
  };
  const crops = (input.crops ?? []).map(({ cropId, name, crop, backupData }) => ({
    ...whole,
    sourceType: LayerSourceType.crop,
    sourceId: cropId,
    name,
    roleOnAir: findRoleOnAir(backupData, { sourceId: cropId, sourceType: LayerSourceType.crop }),
    ...cropSize(getSizeOrDefault(whole), crop, 0),
  }));
  return [whole, ...crops];
}
