import { subcardCategoryByModel } from './cardCategories';
import { type ConfigMap, valueAt, type XmlElement, type XmlValue } from './xmlValue';

interface KindLocation {
  folder(type: string): string;
  /** The element of the document that readers start from. */
  section(root: XmlElement): XmlValue;
  /** The only document of its kind, where that is not named after the kind. */
  document?: string;
}

export const CONFIG_ROOT = 'deviceconfig';

const at = (folder: string, path: string, document?: string): KindLocation => ({
  folder: () => folder,
  section: (root) => valueAt(root, path),
  document,
});

const resolution = at('resolution', 'ResolutionRatios.CapacityMode');

const LOCATIONS = {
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
  slotAll: at('device', 'Device', 'slot'),
  crosscard: at('device', 'Device'),
  cabinet: at('cabinet', 'Device.Cabinet'),
  internalSource: at('device', 'Connector', 'internalsource'),
  echoVideo: at('device', 'Device.EchoVideos', 'echovideo'),
  key: at('public', 'Device.Keyboard'),
  vexhubFeature: at('public', 'Device'),
  vexhubScreen: at('public', 'Device.Screens'),
  monitor: at('public', 'Device.Monitors'),
  network: at('public', 'Device.Networks'),
  time: at('public', 'Device'),
  timeCode: at('public', 'Device'),
  light: at('public', 'Device.Lights'),
} satisfies Record<string, KindLocation>;

export type XmlKind = keyof typeof LOCATIONS;

/** Finds the section that a document of a description holds. Most kinds have only one document, which needs no name. */
export function findSection(map: ConfigMap | null | undefined, kind: XmlKind, name?: string): XmlValue {
  const { folder, section, document = kind }: KindLocation = LOCATIONS[kind];
  const file = name ?? document;
  const root = map?.[`${CONFIG_ROOT}/${folder(file)}/${file}.xml`];
  return root && section(root);
}

const CONNECTOR_DOCUMENT = new RegExp(`^${CONFIG_ROOT}/connector/(\\S+)\\.xml$`);

/** Lists the types of connectors that a description has a document for. */
export const getAllConnectorTypes = (map: ConfigMap | null | undefined): string[] =>
  Object.keys(map ?? {}).flatMap((path) => CONNECTOR_DOCUMENT.exec(path)?.[1] ?? []);
