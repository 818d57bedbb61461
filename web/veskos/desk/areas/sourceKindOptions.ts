/*
 * Turns what is known of a device into label and value pairs for a choice of source kind.
 * InputSource is offered for every device, the others only when their condition holds.
 */
import { holdsPictures } from '../../device/sources/sourceTabs';
import { DeviceSort } from '../../foundation/enums/device';
import { PictureType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { DeviceKeyItem } from '../keys/businessItems';

/**
 * Everything is optional: a missing flag counts as not supported, and without an id no logo
 * pictures are looked up.
 */
type DeviceChoice = Partial<Pick<DeviceKeyItem, 'id' | 'sort' | 'picturesSupport' | 'bkgSupport'>>;

/** Lists the kinds of sources that can be chosen for a device. */
export async function listSourceKindOptions(formatMessage: FormatMessage, device: DeviceChoice) {
  const offered = [
    [Tab.InputSource, true],
    [Tab.Screen, device.sort === DeviceSort.videoSwitch],
    [Tab.Gallery, device.picturesSupport],
    [Tab.Bkg, device.bkgSupport],
    [Tab.LogoPicture, device.id !== undefined && holdsPictures(device.id, PictureType.LOGO)],
  ] as const;
  // The kind itself serves as the message id of its label.
  return offered.flatMap(([value, isOffered]) => (isOffered ? { label: formatMessage({ id: value }), value } : []));
}
