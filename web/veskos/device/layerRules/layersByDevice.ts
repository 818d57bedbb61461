import type { LayerOnScreen } from './layerLookup';

/** Lists the devices that have these layers, by serial number and in the order in which they first appear. */
export const uniqueLayerSns = (layers: readonly { sn: string }[]) => [...new Set(layers.map(({ sn }) => sn))];

/** Lists the screens on which layers lie. */
export const uniqueLayerScreens = (layers: readonly LayerOnScreen[]) => [
  ...new Set(layers.map(({ layerIdObj }) => layerIdObj.screenGuid)),
];

export const groupByDevice = <Item extends { sn: string }>(items: readonly Item[]): [sn: string, items: Item[]][] =>
  uniqueLayerSns(items).map((sn) => [sn, items.filter((item) => item.sn === sn)]);
