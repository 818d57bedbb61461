// Facts that all pages of the desk share.
import { CONFIG_LIMIT_MESSAGE } from '../api/contract/desk/keyConfigs';
import { ConsoleFunctionType, ConsoleKeyCode } from '../foundation/enums/desk';
import { ConsoleDeviceModel, ConsoleType } from '../foundation/enums/deskConfig';
import { KeyStateCode } from '../foundation/enums/deskKeys';
import { CommandCategory } from '../foundation/enums/keyArea';
import { LayerSourceType as Source, LayerSourceTabLabel as Tab } from '../foundation/enums/source';
import type { MessageId } from '../foundation/messages/lookup';
import { AREA_OF_SOURCE_TAB } from '../sync/payload/additionInfos';
import { SIGNAL_TAB_SOURCE_TYPES } from '../sync/payload/inputRecords';

const KEY_SIZE = 60;
const KEY_GAP = 16;
const ROW_GAP = 22;
const AREA_GAP = 14;
const BAR_HEIGHT = 29.5;
const BAR_INSET = 5;
const ROW_WIDTH = 8 * KEY_SIZE + 7 * KEY_GAP;
const BAR_WIDTH = ROW_WIDTH / 2 + BAR_INSET;
const AREA_HEIGHT = 2 * KEY_SIZE + ROW_GAP;

/** The measures of the panel, in pixels. An area of business objects has two rows of eight keys. */
export const CONSOLE_CONSTANTS = {
  KEY_SIZE,
  KEY_GAP,
  ROW_GAP,
  /** The gap between the rows of a function area, and between an area and its title bar. */
  AREA_GAP,
  BAR_HEIGHT,
  BAR_INSET,
  ROW_WIDTH,
  BAR_WIDTH,
  /** The title bar of two joined areas is as wide as a row. */
  MIX_BAR_WIDTH: 2 * (BAR_WIDTH - BAR_INSET),
  AREA_HEIGHT,
  COLUMN_STEP: ROW_WIDTH + KEY_SIZE + AREA_GAP,
  /** The distance from the top of an odd area to that of its partner, with the strip of their titles in between. */
  PARTNER_STEP: AREA_HEIGHT + 2 * AREA_GAP + BAR_HEIGHT,
  /** The gap between two pairs of areas. */
  PAIR_GAP: 100,
} as const;

/** The name of each model, and the ending of its configuration files. */
const MODELS: Record<ConsoleType, [name: string, extension: string]> = {
  [ConsoleType.orlan]: ['Orlan', '.Orlan Profile'],
  [ConsoleType.orlanpro]: ['Orlan Pro', '.Orlan Pro Profile'],
  [ConsoleType.orlanmini]: ['Orlan MINI', '.Orlan Mini Profile'],
  [ConsoleType.skelda]: ['Skelda', '.Skelda Profile'],
  [ConsoleType.skeldapro]: ['Skelda Pro', '.Skelda Pro Profile'],
  [ConsoleType.pc]: ['PC', '.PC'],
};

export const CONSOLE_TYPE_DISPLAY_NAMES = mapModels((type) => [type, MODELS[type][0]]);
export const CONSOLE_MODEL_DISPLAY_NAMES = mapModels((type) => [ConsoleDeviceModel[type], MODELS[type][0]]);
export const PROFILE_FILE_EXTENSIONS = mapModels((type) => [ConsoleDeviceModel[type], MODELS[type][1]]);

function mapModels<Key extends ConsoleType | ConsoleDeviceModel>(toEntry: (type: ConsoleType) => [Key, string]) {
  return Object.fromEntries(Object.values(ConsoleType).map(toEntry)) as Readonly<Record<Key, string>>;
}

type AreaTable<Value> = Readonly<Partial<Record<CommandCategory, Value>>>;

/** The areas of sources other than inputs, as a configuration may name them. */
const INPUT_KINDS = [
  ...[CommandCategory.screenPgm, CommandCategory.screenPvw, CommandCategory.galleryBkg, CommandCategory.logo],
  ...[CommandCategory.bkg, CommandCategory.captureSource, CommandCategory.stitchSource, CommandCategory.linkSource],
];

/** Every type of area that shows sources. */
export const SOURCE_AREA_TYPES: readonly (CommandCategory | undefined)[] = [CommandCategory.input, ...INPUT_KINDS];

const forInputKinds = <Value>(value: Value): AreaTable<Value> =>
  Object.fromEntries(INPUT_KINDS.map((type) => [type, value]));

/** The `type` that the keys of an area have. */
export const AREA_KEY_TYPES: AreaTable<string> = {
  [CommandCategory.screen]: 'screen',
  [CommandCategory.input]: 'input',
  [CommandCategory.layer]: 'layer',
  [CommandCategory.preset]: 'preset',
  [CommandCategory.custom]: 'custom',
  [CommandCategory.companion]: 'companion',
  ...forInputKinds('input'),
};

/** The mode of the keys that show objects, by the type of these keys. */
export const AREA_KEY_MODES: Readonly<Record<string, ConsoleKeyCode | undefined>> = {
  screen: ConsoleKeyCode.screen,
  layer: ConsoleKeyCode.layer,
  input: ConsoleKeyCode.input,
  preset: ConsoleKeyCode.preset,
  companion: ConsoleKeyCode.companionPlugin,
};

/** The text on the bar of an area. */
export const AREA_TITLE_IDS: AreaTable<MessageId> = {
  [CommandCategory.screen]: 'virtual-area-screen',
  [CommandCategory.input]: 'virtual-area-input',
  [CommandCategory.layer]: 'virtual-area-layer',
  [CommandCategory.preset]: 'virtual-area-preset',
  [CommandCategory.custom]: 'virtual-area-custom',
  [CommandCategory.companion]: 'virtual-area-companion',
  ...forInputKinds<MessageId>('virtual-area-input'),
};

/** The source types that count as those of a tab. */
export const SOURCE_KIND_DETAIL_TYPES: Readonly<Partial<Record<Tab, readonly Source[]>>> = SIGNAL_TAB_SOURCE_TYPES;

/** The source types of each tab on the small console, whose gallery keys also show logos. */
export const MINI_SOURCE_KIND_DETAIL_TYPES: typeof SOURCE_KIND_DETAIL_TYPES = {
  ...SOURCE_KIND_DETAIL_TYPES,
  [Tab.Gallery]: [Source.BKG, Source.Logo],
};

/** The tab whose sources an area shows. */
export const TAB_OF_SOURCE_AREA: AreaTable<Tab> = Object.fromEntries(
  Object.entries(AREA_OF_SOURCE_TAB).map(([tab, areaType]) => [areaType, tab]),
);

/** The areas whose objects are known only by their type and device together. */
export const INPUT_AREA_TYPES: readonly (CommandCategory | undefined)[] = Object.values(AREA_OF_SOURCE_TAB);

/** The list of the desk's stores that holds the objects of an area. */
export const AREA_MODEL_KEYS: AreaTable<'screenListModel' | 'inputListModel' | 'presetListModel'> = {
  [CommandCategory.screen]: 'screenListModel',
  [CommandCategory.input]: 'inputListModel',
  [CommandCategory.preset]: 'presetListModel',
};

/** The entry that frees a control. It heads every list from which a function is chosen. */
export const NULL_BINDING_ENTRY = {
  id: ConsoleKeyCode.unbind,
  event: ConsoleKeyCode.unbind,
  keyMode: ConsoleKeyCode.unbind,
  name: 'Null',
} as const;

/** The number under which the service knows a group of functions. */
export const FUNCTION_TYPE_NUMBERS: Readonly<Partial<Record<ConsoleFunctionType, number>>> = {
  [ConsoleFunctionType.system]: 1,
  [ConsoleFunctionType.layer]: 2,
  [ConsoleFunctionType.PTZControl]: 3,
  [ConsoleFunctionType.time]: 4,
  [ConsoleFunctionType.inputParamAdjustment]: 5,
  [ConsoleFunctionType.outputParamAdjustment]: 6,
  [ConsoleFunctionType.screenParamAdjustment]: 7,
  [ConsoleFunctionType.layerParamAdjustment]: 8,
  [ConsoleFunctionType.mvrParamAdjustment]: 9,
  [ConsoleFunctionType.PTZParamAdjustment]: 10,
};

/** Stands in the lists of small consoles when there is none. */
export const VIRTUAL_ORLANMINI_DEVICE = { ip: '192.168.100.100', sn: 'virtualOrlanminiSN', isVirtual: true } as const;

/** The texts for a refusal by another console, by the service's own words. */
export const CONFIG_SHARE_ERROR_MESSAGES: Readonly<Record<string, MessageId | undefined>> = {
  'device offline': 'config-share-fail-offline',
  [CONFIG_LIMIT_MESSAGE]: 'config-share-fail-upper-limit',
  'config file has err': 'share-config-fail',
};

/** The groups of functions for knobs and faders. None of them can be laid on a key. */
export const PARAM_ADJUSTMENT_FUNCTION_TYPES: readonly ConsoleFunctionType[] = [
  ConsoleFunctionType.inputParamAdjustment,
  ConsoleFunctionType.outputParamAdjustment,
  ConsoleFunctionType.layerParamAdjustment,
  ConsoleFunctionType.screenParamAdjustment,
  ConsoleFunctionType.PTZParamAdjustment,
  ConsoleFunctionType.mvrParamAdjustment,
];

/** The states that say nothing new: a report of one leaves what is known of a key. */
export const IGNORED_KEY_STATES: readonly KeyStateCode[] = [KeyStateCode.none, KeyStateCode.unchanged];

/** The name under which the page keeps a configuration that has not been saved yet. */
export const CUSTOM_CONFIG_STORAGE_KEY = 'CUSTOM-CONFIG';
