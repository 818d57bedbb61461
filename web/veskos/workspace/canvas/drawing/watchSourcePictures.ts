import { deviceManager } from '../../../device/core/DeviceManager';
import { pictureRevisionAtom } from '../../../device/pictures/devicePictures';
import { pictureImportsAtom } from '../../../device/pictures/pictureAddress';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { stopAll } from '../../../foundation/utils/stopAll';
import { liveStreamsAtom } from '../../../inputs/live/livePictures';
import { echoObstaclesAtom } from '../../../inputs/live/VideoEchoManager';

/** Calls back when a palette may find other pictures for the same sources. Gives the function that ends it. */
export const watchSourcePictures = (onChange: () => void): (() => void) =>
  stopAll(
    ...[liveStreamsAtom, echoObstaclesAtom, pictureRevisionAtom, pictureImportsAtom].map((each) =>
      each.subscribe(onChange),
    ),
    deviceManager.watchSection(DeviceStoreKey.pictureList, onChange),
  );
