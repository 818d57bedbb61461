import { subcardCategoryByModel } from './cardCategories';
import { valueAt, type XmlElement, type XmlValue } from './xmlValue';

interface KindLocation {
  folder(type: string): string;
  /** The element of the document that readers start from. */
  section(root: XmlElement): XmlValue;
}

export const CONFIG_ROOT = 'deviceconfig';

const at = (folder: string, path: string): KindLocation => ({
  folder: () => folder,
  section: (root) => valueAt(root, path),
});

const resolution = at('resolution', 'ResolutionRatios.CapacityMode');

export const xmlKindLocations = {
  subcard: {
    folder: (type) => `subcard/${subcardCategoryByModel.get(Number(type)) ?? ''}`,
    section: (root) => valueAt(root, 'Subcards.Subcard'),
  },
  // The documents of connectors, among which the table of resolutions lies.
  connector: {
    folder: () => 'connector',
    section: (root) =>
      'ResolutionRatios' in root ? resolution.section(root) : (valueAt(root, 'Connectors.Connector') ?? root),
  },
  resolution,
  preset_param: at('device', 'root.node'),
  feature: at('device', 'Device'),
  layer: at('device', 'Device.Layers.Layer'),
  screen: at('device', 'Device.Screens.Screen'),
  slot: at('device', 'Device.Slots'),
  slotAll: at('device', 'Device'),
  crosscard: at('device', 'Device'),
  cabinet: at('cabinet', 'Device.Cabinet'),
  internalSource: at('device', 'Connector'),
  echoVideo: at('device', 'Device.EchoVideos'),
  key: at('public', 'Device.Keyboard'),
  vexhubFeature: at('public', 'Device'),
  vexhubScreen: at('public', 'Device.Screens'),
  monitor: at('public', 'Device.Monitors'),
  network: at('public', 'Device.Networks'),
  time: at('public', 'Device'),
  timeCode: at('public', 'Device'),
  light: at('public', 'Device.Lights'),
} satisfies Record<string, KindLocation>;

export type XmlKind = keyof typeof xmlKindLocations;
