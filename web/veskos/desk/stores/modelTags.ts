import { ConsoleModelTag } from '../../foundation/enums/messages';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { KeyBusinessItem } from '../keys/businessItems';

/** A screen, device, source or preset as the desk pages list it. */
export type BusinessItem = KeyBusinessItem;

export interface TaggedUpdate {
  tag: ConsoleModelTag;
  data: unknown;
}

/** The field of a store for each tag. The messages between the windows name their data by tag. */
export const FIELD_OF_TAG: Readonly<Partial<Record<string, string>>> = {
  [ConsoleModelTag.screenTag]: 'screenListModel',
  [ConsoleModelTag.deviceTag]: 'deviceListModel',
  [ConsoleModelTag.inputTag]: 'inputListModel',
  [ConsoleModelTag.presetTag]: 'presetListModel',
  [ConsoleModelTag.engineCommonDataTag]: 'engineData',
  [ConsoleModelTag.createScreenTag]: 'createScreen',
  [ConsoleModelTag.createPresetTag]: 'createPreset',
  [ConsoleModelTag.bindingTag]: 'bindingResult',
  [ConsoleModelTag.pushProgressValueTag]: 'pushProgressValue',
  [ConsoleModelTag.inputSourceMapTag]: 'inputSourceMapModel',
  [ConsoleModelTag.miniDeviceListTag]: 'orlanminiDeviceList',
  [ConsoleModelTag.miniFeatureXmlMapTag]: 'miniFeatureXmlMap',
  [ConsoleModelTag.isInitDefaultOrlanminiTag]: 'isInitDefaultOrlanmini',
};

/** Gives what a store holds, each value under its tag. */
export const readModelByTag = (model: object): Partial<Record<ConsoleModelTag, unknown>> =>
  Object.fromEntries(Object.entries(FIELD_OF_TAG).map(([tag, field = '']) => [tag, Reflect.get(model, field)]));

/**
 * The lists of objects that both desk stores have. Those of `useConsoleConfigStore` are copies with the keys of the chosen
 * habit.
 */
export interface BusinessLists {
  deviceListModel: readonly BusinessItem[];
  /** The screens that have keys. The list of this name in the layer editor has whole records. */
  screenListModel: readonly BusinessItem[];
  inputListModel: readonly BusinessItem[];
  presetListModel: readonly BusinessItem[];
  inputSourceMapModel: Partial<Record<LayerSourceTabLabel, readonly BusinessItem[]>>;
}

export const EMPTY_LISTS = { deviceListModel: [], screenListModel: [], inputListModel: [], presetListModel: [] };

export const EMPTY_BUSINESS_LISTS: BusinessLists = {
  ...EMPTY_LISTS,
  inputSourceMapModel: {
    [LayerSourceTabLabel.InputSource]: [],
    [LayerSourceTabLabel.Bkg]: [],
    [LayerSourceTabLabel.LogoPicture]: [],
    [LayerSourceTabLabel.Gallery]: [],
    [LayerSourceTabLabel.Screen]: [],
  },
};
