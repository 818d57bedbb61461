/** Identifies a layer, an interface or a screen. These are numbered per device, so the id alone is not enough. */
export interface DeviceKey<Id extends number | string = number> {
  sn: string;
  id: Id;
}

/** A record of a device together with the device's serial number. */
export type OnDevice<Item> = Item & { sn: string };
