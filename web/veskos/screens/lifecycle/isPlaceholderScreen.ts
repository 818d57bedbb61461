import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../stores/screenStore';

/** Whether a screen is an empty one. No device knows it, so no request may name it. */
export const isPlaceholderScreen = (guid: string) =>
  useScreenStore
    .getState()
    .emptyScreens.some((entry) => entry.guid === guid && !findScreenByGuid(guid, readDeviceScreenList(entry.minIpSn)));
