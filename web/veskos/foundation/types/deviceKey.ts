/** Layers, interfaces and screens are numbered per device, so an id alone names nothing. */
export interface DeviceKey<Id extends number | string = number> {
  sn: string;
  id: Id;
}

/** A record of a device, taken out of that device's store. */
export type OnDevice<Item> = Item & { sn: string };
