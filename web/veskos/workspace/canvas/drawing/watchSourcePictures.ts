import { isEqual } from '../../../../common/isEqual';
import { deviceManager } from '../../../device/core/DeviceManager';
import { pictureRevisionAtom } from '../../../device/pictures/devicePictures';
import { pictureImportsAtom } from '../../../device/pictures/pictureAddress';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { stopAll } from '../../../foundation/utils/stopAll';
import { liveStreamsAtom } from '../../../inputs/live/livePictures';
import { echoObstaclesAtom } from '../../../inputs/live/VideoEchoManager';

const listCrops = (inputs: readonly InterfaceRecord[] = []) =>
  inputs.flatMap(({ crops = [] }) => crops.map(({ cropId, crop }) => ({ cropId, crop })));

/** Calls back when a crop shows another part of its input. The inputs themselves change with every signal. */
function watchCrops(onChange: () => void): () => void {
  const known = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, listCrops(readDeviceInterfaceList(sn))]));
  return deviceManager.watchSection(DeviceStoreKey.interfaceList, (sn, inputs) => {
    const [old, crops] = [known.get(sn) ?? [], listCrops(inputs)];
    known.set(sn, crops);
    if (!isEqual(old, crops)) onChange();
  });
}

/** Calls back when a palette may find other pictures for the same sources. Gives the function that ends it. */
export const watchSourcePictures = (onChange: () => void): (() => void) =>
  stopAll(
    ...[liveStreamsAtom, echoObstaclesAtom, pictureRevisionAtom, pictureImportsAtom].map((each) =>
      each.subscribe(onChange),
    ),
    deviceManager.watchSection(DeviceStoreKey.pictureList, onChange),
    watchCrops(onChange),
  );
