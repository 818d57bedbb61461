// The names and looks of the functions of the desk's keys.
import { ConsoleKeyCode as Key, ConsoleFunctionType as Type } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { MessageId } from '../../foundation/messages/lookup';
import type { KeyButton } from '../../foundation/types/deskKeys';

/**
 * What the desk knows of one function, apart from its mode, which is the key of the map. The lists
 * for single models hold the same objects as the full table, so a change to one definition would
 * show in all of them.
 */
export interface KeyDefinition {
  /** The text on the key. It is empty for keys that show objects. */
  title: MessageId | '';
  /** The group of functions in which the key is offered. */
  functionType: Type;
  /**
   * The kind of object that the key shows, or custom for a key that carries out a function. The
   * selection by model goes by this field: it drops custom entries alone.
   */
  areaType: CommandCategory;
  /**
   * Empty for keys that show objects and for functions whose row names no icon.
   */
  icon: string;
  /** Whether the key shows its icon and a short text together. */
  isMixText?: boolean;
  /** Whether no other function can be laid on a key that has this one. */
  unsupportChange?: boolean;
}

/** The functions in ascending order of their modes. Lists that are made of them keep this order. */
export type KeyDefinitions = ReadonlyMap<Key, KeyDefinition>;

/**
 * The short form in which a function is written down below. Group and area are left out, since the
 * group is the property under which the row stands and the area is custom for all rows.
 */
type Row = [mode: Key, title: MessageId | '', icon?: string];

/**
 * Mode, group and area of the keys that show objects. They need no title or icon here, and as
 * their area is not custom, every model keeps them without naming them in its list.
 */
const OBJECT_KEYS: [Key, Type, CommandCategory][] = [
  [Key.screen, Type.screen, CommandCategory.screen],
  [Key.layer, Type.layer, CommandCategory.layer],
  [Key.input, Type.input, CommandCategory.input],
  [Key.preset, Type.preset, CommandCategory.preset],
  [Key.device, Type.device, CommandCategory.device],
];

/**
 * The icon that the table gives the key at first. It is replaced on a single key afterwards, so
 * the table itself stays the same for both brands.
 */
const CTRL_ICON = 'icon-Ctrl_Tintaro';
const SECOND_BRAND_CTRL_ICON = 'icon-Ctrl_brix';

/**
 * The functions by group. The order of rows and groups has no effect on the finished table, which
 * is sorted by mode. A mode may stand here just once and must not be one of the object keys: a map
 * keeps one entry for each mode, so a second row would silently displace the first.
 */
const FUNCTION_KEYS: Partial<Record<Type, Row[]>> = {
  [Type.system]: [
    [Key.pageUp, 'func-name-page-up', 'icon-up'],
    [Key.pageDown, 'func-name-page-down', 'icon-down'],
    [Key.ftb, 'func-name-other-ftb'],
    [Key.frz, 'func-name-other-frz'],
    [Key.matchPGM, 'func-name-match-pgm'],
    [Key.pgmEdit, 'func-name-pgm-edit'],
    [Key.ctrl, 'func-name-ctrl', CTRL_ICON],
    [Key.mvr, 'func-name-mvr'],
    [Key.media, 'func-name-media'],
    [Key.lockTbar, 'func-name-other-lock-tbar'],
    [Key.lockpanel, 'func-name-lock-panel'],
    [Key.save, 'func-name-device-save'],
    [Key.del, 'func-name-del'],
    [Key.swap, 'func-name-other-swp'],
    [Key.time, 'func-name-other-time'],
    [Key.cut, 'func-name-other-cut'],
    [Key.take, 'func-name-other-take'],
    [Key.multipleOperations, 'func-name-multi-oper'],
    [Key.layerEffectTimeQuickAdd, 'func-name-effect-continue-increase'],
    [Key.layerEffectTimeQuickMinus, 'func-name-effect-continue-decrease'],
    [Key.layerEffectTimeAdd, 'func-name-effect-time-increase'],
    [Key.layerEffectTimeMinus, 'func-name-effect-time-decrease'],
    [Key.effectSwitch, 'func-name-effect-time-switch'],
    [Key.presetLoadNext, 'func-name-preset-load-next'],
    [Key.deviceSwitch, 'func-name-device-switch', 'icon-xiangxiajiantou'],
    [Key.inputSwitch, 'func-name-input-switch', 'icon-xiangxiajiantou'],
    [Key.sourceBackup, 'func-name-source-backup'],
    [Key.companionPlugin, 'func-name-companion-switch'],
    [Key.loadToPgm, 'func-name-load-to-pgm'],
    [Key.SELLAYOUT1, 'func-name-sel-layout-1'],
    [Key.SELLAYOUT2, 'func-name-sel-layout-2'],
    [Key.SELLAYOUT3, 'func-name-sel-layout-3'],
    [Key.SELLAYOUT4, 'func-name-sel-layout-4'],
    [Key.SELLAYOUT5, 'func-name-sel-layout-5'],
    [Key.SELLAYOUT6, 'func-name-sel-layout-6'],
    [Key.SELLAYOUT7, 'func-name-sel-layout-7'],
    [Key.SELLAYOUT8, 'func-name-sel-layout-8'],
  ],
  [Type.layerEdit]: [
    [Key.layerFullScreen, 'func-name-layer-full-screen', 'icon-quanpingpuman'],
    [Key.dsk, 'func-name-layer-dsk'],
    [Key.layerUp, 'func-name-layer-top', 'icon-zhiding'],
    [Key.layerDown, 'func-name-layer-bottom', 'icon-zhidi'],
    [Key.layerCopy, 'func-name-layer-copy', 'icon-fuzhi'],
    [Key.layerMirror, 'func-name-layer-image', 'icon-zuoyoujingxiang'],
  ],
  [Type.PTZControl]: [
    [Key.savePresetPosition, 'func-name-ptz-savePresetPositon'],
    [Key.ptzPreset1, 'func-name-ptz-ptzPreset1'],
    [Key.ptzPreset2, 'func-name-ptz-ptzPreset2'],
    [Key.up, 'func-name-ptz-ptzUp', 'icon-a-Property146pxProperty2yuntaijiantou_shang'],
    [Key.down, 'func-name-ptz-ptzDown', 'icon-a-Property146pxProperty2yuntaijiantou_xia'],
    [Key.left, 'func-name-ptz-ptzLeft', 'icon-a-Property146pxProperty2yuntaijiantou_zuo'],
    [Key.right, 'func-name-ptz-ptzRight', 'icon-a-Property146pxProperty2yuntaijiantou_you'],
  ],
  [Type.time]: [
    [Key.putTimeCodeSource, 'func-name-put-time-code-source'],
    [Key.putTimeCodeFPS, 'func-name-time-code-put-fps'],
    [Key.startTimeCode, 'func-name-time-start-stop', 'icon-zanting'],
    [Key.resetTimeCode, 'func-name-time-start-newTime', 'icon-zhongtoukaishi'],
  ],
  [Type.number]: [
    [Key.num0, 'func-name-number0'],
    [Key.num1, 'func-name-number1'],
    [Key.num2, 'func-name-number2'],
    [Key.num3, 'func-name-number3'],
    [Key.num4, 'func-name-number4'],
    [Key.num5, 'func-name-number5'],
    [Key.num6, 'func-name-number6'],
    [Key.num7, 'func-name-number7'],
    [Key.num8, 'func-name-number8'],
    [Key.num9, 'func-name-number9'],
    [Key.spot, 'func-name-point'],
    [Key.back, 'func-name-btn-back'],
    [Key.add, 'func-name-oper-add'],
    [Key.sub, 'func-name-oper-cut'],
    [Key.enter, 'func-name-btn-enter'],
  ],
  [Type.cueEdit]: [
    [Key.cuePlay, 'func-name-cue-play', 'icon-zanting'],
    [Key.cueStartNew, 'func-name-cue-start-new', 'icon-zhongtoukaishi'],
    [Key.cueStop, 'func-name-cue-stop', 'icon-tingzhi'],
    [Key.cuePrevious, 'func-name-cue-previous', 'icon-shangyige'],
    [Key.cueNext, 'func-name-cue-next', 'icon-xiayige'],
  ],
  [Type.dorazi]: [
    [Key.doraziShowPic, 'func-name-wisdom-show-pic'],
    [Key.doraziDeviceMonitor, 'func-name-wisdom-device-monitor'],
    [Key.doraziShowVideo, 'func-name-wisdom-show-video'],
    [Key.doraziShowTme, 'func-name-wisdom-show-time'],
    [Key.doraziShowNext, 'func-name-wisdom-next'],
    [Key.doraziEnlargeImg, 'func-name-wisdom-enlarge-img'],
    [Key.doraziShrinkImg, 'func-name-wisdom-shrink-img'],
    [Key.doraziShowMain, 'func-name-main-screen'],
  ],
};

/**
 * Kept as one list because two places need the same eight keys: those whose function is fixed, and
 * those that the small console offers.
 */
const LAYOUT_KEYS = [
  ...[Key.SELLAYOUT1, Key.SELLAYOUT2, Key.SELLAYOUT3, Key.SELLAYOUT4],
  ...[Key.SELLAYOUT5, Key.SELLAYOUT6, Key.SELLAYOUT7, Key.SELLAYOUT8],
];

/**
 * These four have an icon in their rows, which the short text then accompanies.
 */
const MIXED_TEXT_KEYS = [Key.pageUp, Key.pageDown, Key.deviceSwitch, Key.inputSwitch];
/**
 * Every function of these groups is fixed, so a row that is added to one of them becomes fixed
 * without further change. They hold 5, 8 and 15 functions, which makes 28.
 */
const FIXED_GROUPS = [Type.cueEdit, Type.dorazi, Type.number];
/**
 * Single functions that are fixed although the rest of their group is not, such as dsk among the
 * layer functions. There are 19 of them, none in the groups above, so 47 functions are fixed in
 * all.
 */
const FIXED_KEYS = [
  ...[Key.layerEffectTimeQuickAdd, Key.layerEffectTimeQuickMinus, Key.layerEffectTimeAdd, Key.layerEffectTimeMinus],
  ...[Key.effectSwitch, Key.presetLoadNext, Key.multipleOperations, Key.dsk],
  ...[Key.deviceSwitch, Key.inputSwitch, Key.companionPlugin, ...LAYOUT_KEYS],
];

/** The functions of keys, by mode. A few modes have none: such a key shows nothing. */
export const keyDefinitionTable: KeyDefinitions = new Map(
  [...listObjectKeys(), ...listFunctionKeys()].sort(([a], [b]) => a - b),
);

/**
 * The table above calls this function and the next while the module loads. That works because
 * function declarations are hoisted, but the constants they read are not: these have to stay above
 * the table, or loading would throw.
 */
function listObjectKeys(): [Key, KeyDefinition][] {
  return OBJECT_KEYS.map(([mode, functionType, areaType]) => [mode, { title: '', functionType, areaType, icon: '' }]);
}

/**
 * Turns the rows of each group into pairs for the map. The two marks are spread in only where they
 * apply, so elsewhere the field is absent and not false. For example, pageUp gets isMixText alone,
 * num0 gets unsupportChange alone with an empty icon, and deviceSwitch gets both.
 */
function listFunctionKeys(): [Key, KeyDefinition][] {
  // Object.entries types its keys as plain strings, so the cast restores the group type.
  return (Object.entries(FUNCTION_KEYS) as [Type, Row[]][]).flatMap(([functionType, rows]) =>
    rows.map(([mode, title, icon = '']): [Key, KeyDefinition] => [
      mode,
      {
        title,
        functionType,
        areaType: CommandCategory.custom,
        icon,
        ...(MIXED_TEXT_KEYS.includes(mode) && { isMixText: true }),
        ...((FIXED_GROUPS.includes(functionType) || FIXED_KEYS.includes(mode)) && { unsupportChange: true }),
      },
    ]),
  );
}

/** The functions that a model offers for its function keys. A model without a list offers all. */
export const consoleKeyModesByModel: Readonly<Partial<Record<ConsoleDeviceModel, readonly Key[]>>> = {
  [ConsoleDeviceModel.orlanmini]: [
    ...[Key.ftb, Key.frz, Key.matchPGM, Key.pgmEdit, Key.ctrl, Key.lockTbar, Key.lockpanel, Key.save, Key.del],
    ...[Key.swap, Key.cut, Key.take, Key.sourceBackup, Key.layerFullScreen, Key.layerUp, Key.layerDown],
    ...[Key.layerCopy, Key.layerMirror, ...LAYOUT_KEYS],
  ],
  [ConsoleDeviceModel.orlan]: [],
  [ConsoleDeviceModel.orlanpro]: [],
  [ConsoleDeviceModel.skelda]: [],
  [ConsoleDeviceModel.skeldapro]: [],
  [ConsoleDeviceModel.pc]: [],
};

/**
 * Gives the functions that can be laid on the keys of a model, still in ascending order, since
 * filtering keeps the order of the table. For the small console these are 26 listed functions and
 * the five object keys, 31 together.
 */
export function getKeyDefinitionsForModel(model: ConsoleDeviceModel | undefined): KeyDefinitions {
  const modes = model && consoleKeyModesByModel[model];
  // An empty list means no restriction, the same as a missing one. The caller then gets the shared
  // table itself and not a copy, so it must not be changed.
  if (!modes?.length) return keyDefinitionTable;
  return new Map(
    [...keyDefinitionTable].filter(
      ([mode, { areaType }]) => areaType !== CommandCategory.custom || modes.includes(mode),
    ),
  );
}

/** Gives the model under which the service files the configurations of a desk. */
export const getDeviceModel = (consoleType: ConsoleType | undefined): ConsoleDeviceModel =>
  ConsoleDeviceModel[consoleType ?? ConsoleType.orlan];

/** Gives the SHIFT key the sign that it has on the second brand's desks. */
export function applyCtrlKeyIcon(key: Pick<KeyButton, 'keyMode' | 'icon'>, consoleType: ConsoleType | undefined): void {
  // An unknown type counts as the first brand.
  const isSecondBrand = consoleType === ConsoleType.skelda || consoleType === ConsoleType.skeldapro;
  // Writes into the key that is passed in. For any other key or desk nothing is written, so the
  // key has to carry its icon from the table already.
  if (key.keyMode === Key.ctrl && isSecondBrand) key.icon = SECOND_BRAND_CTRL_ICON;
}

/** Whether a key turns the page of its area. */
export const isPageKeyMode = (mode: Key | undefined): boolean => mode === Key.pageUp || mode === Key.pageDown;

/** Whether a key changes what its area shows. */
export const isSwitchKeyMode = (mode: Key | undefined): boolean =>
  mode === Key.deviceSwitch || mode === Key.inputSwitch || mode === Key.businessTypeChange;

/** The fields of a definition that a list of functions fills in itself. It copies all others. */
export const KEY_FUNCTION_OWN_FIELDS: readonly string[] = ['functionType', 'title'];
