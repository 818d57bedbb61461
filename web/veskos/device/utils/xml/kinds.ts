import { subcardCategoryByModel } from './cardCategories';
import { type ConfigMap, valueAt, type XmlElement, type XmlValue } from './xmlValue';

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

const LOCATIONS = {
  subcard: {
    folder: (type) => `subcard/${subcardCategoryByModel.get(Number(type)) ?? ''}`,
    section: (root) => valueAt(root, 'Subcards.Subcard'),
  },
  // The documents of connectors, among which the table of resolutions lies.
  connector: {
    folder: () => 'connector',
    section: (root) =>
      'ResolutionRatios' in root
        ? valueAt(root, 'ResolutionRatios.CapacityMode')
        : (valueAt(root, 'Connectors.Connector') ?? root),
  },
  preset_param: at('device', 'root.node'),
  feature: at('device', 'Device'),
  layer: at('device', 'Device.Layers.Layer'),
  screen: at('device', 'Device.Screens.Screen'),
  slot: at('device', 'Device.Slots'),
  echovideo: at('device', 'Device.EchoVideos'),
  network: at('public', 'Device.Networks'),
  time: at('public', 'Device'),
  timeCode: at('public', 'Device'),
  light: at('public', 'Device.Lights'),
} satisfies Record<string, KindLocation>;

export type XmlKind = keyof typeof LOCATIONS;

/** Finds the section that a document of a description holds. Most kinds have only one document, named after them. */
export function findSection(map: ConfigMap | null | undefined, kind: XmlKind, name: string = kind): XmlValue {
  const { folder, section } = LOCATIONS[kind];
  const root = map?.[`${CONFIG_ROOT}/${folder(name)}/${name}.xml`];
  return root && section(root);
}
