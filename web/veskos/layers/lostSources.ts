// A lost source is one whose input has no signal. A layer that shows it shows nothing, so the page marks it.
import { isEqual } from '../../common/isEqual';
import { rateLimit } from '../../common/rateLimit';
import { isSignalLost } from '../device/connectors/interfaceState';
import { withOriginSignal } from '../device/connectors/withOriginSignal';
import { deviceManager } from '../device/core/DeviceManager';
import { findSourceInterface } from '../device/sources/findSourceInterface';
import { isWholeInput } from '../device/sources/sourceKinds';
import { getSourceName } from '../device/sources/sourceName';
import { LayerTypeBit, RegionFlag } from '../foundation/enums/deviceData';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { createAtom } from '../foundation/stores/atom';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceLayerList } from '../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../foundation/types/layer';
import { stopAll } from '../foundation/utils/stopAll';
import type { EditorLayer } from './editorTypes';
import { listShownSources } from './lookups/shownSources';

/**
 * The names of the lost sources that are on air, by the serial number of the device whose layers show them.
 * @owner stores
 */
export const lostSourcesOnAirAtom = createAtom<Readonly<Record<string, readonly string[]>>>('lost-sources-on-air', {});

/** Says whether a source of this device is lost. One whose input the page does not know is not. */
export function isSourceLost(sn: string, { sourceId, sourceType }: SourceReference): boolean {
  if (sourceType !== LayerSourceType.crop && !isWholeInput(sourceType)) return false;
  const input = findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn));
  return input !== undefined && isSignalLost(withOriginSignal(input).state);
}

/** Says whether the wall shows nothing of a layer, because its source is lost. */
export const isLayerLost = ({ sn, source }: Pick<EditorLayer, 'sn' | 'source'>) =>
  Boolean(source?.general) && isSourceLost(sn, source.general);

/** Keeps `lostSourcesOnAirAtom` true. Gives the function that ends this. */
export function followLostSources(): () => void {
  const changed = new Set<string>();
  const update = rateLimit(() => {
    const lost = { ...lostSourcesOnAirAtom.get() };
    for (const sn of changed) {
      const names = listLostOnAir(sn);
      if (names.length > 0) lost[sn] = names;
      else delete lost[sn];
    }
    changed.clear();
    if (!isEqual(lost, lostSourcesOnAirAtom.get())) lostSourcesOnAirAtom.set(lost);
  });
  function updateOne(sn: string): void {
    changed.add(sn);
    update();
  }
  /** An input may be shared with other devices, so a change of the inputs of one can concern them all. */
  function updateAll(): void {
    for (const sn of deviceManager.getDeviceSNList()) changed.add(sn);
    update();
  }
  updateAll();
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.layerList, updateOne),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, updateAll),
    deviceManager.watchSection(DeviceStoreKey.liveBkgSourceList, updateOne),
    update.cancel,
    () => lostSourcesOnAirAtom.set({}),
  );
}

function listLostOnAir(sn: string): string[] {
  const names = readDeviceLayerList(sn)
    .filter(isOnAir)
    .flatMap(({ source }) => listShownSources({ sn, source }))
    .filter((source) => isSourceLost(sn, source))
    .map(
      ({ sourceId, sourceType, sourceName }) =>
        sourceName || getSourceName(readDeviceInterfaceList(sn), sourceId, sourceType),
    );
  return [...new Set(names)];
}

/** Whether a layer is on air. A window of the multiviewer is not. */
const isOnAir = ({ enable, layerIdObj }: LayerRecord) =>
  enable !== OnOff.off && layerIdObj.sceneType === RegionFlag.PGM && layerIdObj.type !== LayerTypeBit.mvr;
