// Finds out which colours a connector can be set to. The card says so for each capacity of the connector. Where it says
// nothing, the description of the connector type counts, by the interfaces that the setting is for.

import { ColorSpace } from '../../foundation/enums/colour';
import { LayerMode } from '../../foundation/enums/device';
import { InterfaceCategory } from '../../foundation/enums/interface';
import type { ScreenType } from '../../foundation/enums/screen';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import {
  COLOR_DEPTH_OPTIONS,
  COLOR_GAMUT_OPTIONS,
  COLOR_RANGE_OPTIONS,
  COLOR_SPACE_OPTIONS,
  type ColourOption,
  DYNAMIC_RANGE_OPTIONS,
} from '../../foundation/tables/colourOptions';
import type { SubcardConnector, SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { Description, DeviceXmlReader } from '../utils/xml/readers';

export type ColourField = 'colorSpace' | 'colorDepth' | 'colorRange' | 'dynamicRange' | 'colorGamut';

/** The things for which a colour can be set. */
export type ColorOptionTarget = 'input' | 'output' | 'screen' | 'auxScreen';

export interface ColourFieldState {
  options: readonly ColourOption[];
  isSupport: boolean;
  isEditable: boolean;
}

export const COLOR_TARGET_TYPE_MASKS: Readonly<Record<ColorOptionTarget, InterfaceCategory>> = {
  input: InterfaceCategory.Input,
  output: InterfaceCategory.Output,
  screen: InterfaceCategory.Output,
  auxScreen: InterfaceCategory.AUX,
};

/** Finds the connector of an interface on its card. After cards were exchanged, its place counts and not its id. */
export function findConnectorOfInterface(
  { sn, interfaceId }: { sn: string; interfaceId: number },
  subcards: readonly SubcardRecord[],
  interfaces: readonly InterfaceRecord[],
): { modelId: number; conn: SubcardConnector } | undefined {
  const record = interfaces.find((one) => one.sn === sn && one.interfaceId === interfaceId);
  const slotId = record?.interfaceIdObj?.slotId ?? record?.slotId;
  const place = record?.interfaceIdObj?.connectorId;
  const all = subcards.flatMap((card) => (card.connectors ?? []).map((conn) => ({ card, conn })));
  const found =
    (place === undefined ? undefined : all.find(({ card, conn }) => card.slotId === slotId && conn.index === place)) ??
    all.find(({ conn }) => conn.interfaceId === interfaceId);
  if (!found) return undefined;
  const { card, conn } = found;
  return { modelId: card.modelId, conn: { ...conn, auxiliaryInfo: conn.auxiliaryInfo ?? record?.auxiliaryInfo } };
}

/** Joins flags: a setting must be supported as a whole and for the interface. Without any flag it is not. */
const combineSupportFlags = (...flags: (number | undefined)[]) =>
  flags.some(Boolean) && flags.every((flag) => flag !== 0);

/** Where a field is described: in a list of the connector type, and in an element of its entries and of cards. */
const PLACES: Readonly<
  Record<ColourField, { all: string; list: string; entry: string; onCard?: string; catalogue: readonly ColourOption[] }>
> = {
  colorSpace: {
    all: 'ColorSpaces',
    list: 'ColorSpaces.Interface',
    entry: 'ColorSpace.ColorSpace',
    onCard: 'ColorSpace',
    catalogue: COLOR_SPACE_OPTIONS,
  },
  colorDepth: {
    all: 'ColorDepths',
    list: 'ColorDepths.Interface',
    entry: 'ColorDepth',
    onCard: 'ColorDepth',
    catalogue: COLOR_DEPTH_OPTIONS,
  },
  colorRange: {
    all: 'ColorRanges',
    list: 'ColorRanges.Interface',
    entry: 'ColorRange',
    catalogue: COLOR_RANGE_OPTIONS,
  },
  dynamicRange: {
    all: 'DynamicRange',
    list: 'DynamicRange.Interface',
    entry: 'DynamicRange',
    onCard: 'DynamicRange',
    catalogue: DYNAMIC_RANGE_OPTIONS,
  },
  colorGamut: {
    all: 'ColorGamut',
    list: 'ColorGamuts.Interface',
    entry: 'ColorGamut',
    onCard: 'ColorGamut',
    catalogue: COLOR_GAMUT_OPTIONS,
  },
};

/** Gives the choices for a row. A colour that cannot be changed is shown all the same, so it needs its name. */
export const listColourOptions = (field: ColourField, state: ColourFieldState | undefined): readonly ColourOption[] =>
  state?.isEditable ? state.options : PLACES[field].catalogue;

/** Gives what a field can be set to on a connector. Gives nothing while the device is not described. */
export function getColourFieldState(
  field: ColourField,
  interfaceKey: { sn: string; interfaceId: number },
  target: ColorOptionTarget,
): ColourFieldState | undefined {
  const { sn } = interfaceKey;
  const description = readDeviceXml(sn);
  const found = findConnectorOfInterface(interfaceKey, readDeviceSubcardList(sn), readDeviceInterfaceList(sn));
  const info = found?.conn.auxiliaryInfo?.connectorInfo;
  if (!description || !found || !info) return undefined;

  const { all, list, entry, onCard, catalogue } = PLACES[field];
  const connector = description.connector(info.type);
  const mask = COLOR_TARGET_TYPE_MASKS[target];
  const ofInterface = connector
    ?.list(list)
    .find((one) => ((one.number('Type') ?? 0) & mask) === mask)
    ?.child(entry);
  const card = description
    .subcard(found.modelId)
    ?.find('Connectors.DeviceMode', readDeviceBaseInfo(sn)?.mode?.workMode)
    ?.find('Capacitys.Capacity', info.capacity)
    ?.find('Connector', info.type, 'Type');
  // The gamuts are described twice, by an element for the whole and by one with their list. Either may forbid them.
  const ofConnector = [ofInterface, ...[list.replace(/\..*/, ''), all].map((name) => connector?.child(name))];
  // The dynamic range of a screen does not depend on the card.
  const isOfScreen = target === 'screen' || target === 'auxScreen';
  const ofCard = onCard && !(field === 'dynamicRange' && isOfScreen) ? card?.child(onCard) : undefined;
  const editable = field === 'dynamicRange' ? card?.number('ColorRange.Editable') : ofCard?.number('Editable');

  const values =
    ofCard?.supports() && field !== 'dynamicRange'
      ? readCardValues(field, ofCard)
      : (ofInterface?.numbers('Enum') ?? []);
  const isLeftOut = (value: number) =>
    field === 'colorSpace' && target === 'auxScreen' && value === ColorSpace.YCbCr420;
  return {
    options: catalogue.filter(({ value }) => values.includes(value) && !isLeftOut(value)),
    isSupport:
      (ofCard ? ofCard.supports() : combineSupportFlags(...ofConnector.map((one) => one?.number('Support')))) &&
      isInLayerMode(field, description, readDeviceBaseInfo(sn)?.layerMode, target),
    isEditable: Boolean(
      editable ?? ofConnector.map((one) => one?.number('Editable')).find((flag) => flag !== undefined) ?? 1,
    ),
  };
}

const REFERENCES = {
  colorSpace: 'ColorSpaces.PresetColorSpace',
  colorDepth: 'ColorDepths.PresetColorDepth',
  dynamicRange: 'DynamicRange.PresetDynamicRange',
  colorGamut: 'ColorGamut.PresetColorGamut',
} as const satisfies Partial<Record<ColourField, string>>;

/** Gives what a screen lets its outputs have, or nothing for a type of screen whose outputs go by their own card. */
export function getScreenTypeColorOptions(
  field: keyof typeof REFERENCES,
  type: ScreenType,
  description: Description,
): ColourFieldState | undefined {
  const all = description?.screen(type)?.child('Features.Mosaic.RefOutputPara');
  if (!all) return undefined;
  const [element = ''] = REFERENCES[field].split('.');
  const values = all.numbers(`${REFERENCES[field]}.Enum`);
  return {
    options: PLACES[field].catalogue.filter(({ value }) => values.includes(value)),
    isSupport: Boolean(all.number(`${element}.Support`)),
    isEditable: Boolean(all.number(`${element}.Editable`)),
  };
}

/** Whether the layer mode of a device has HDR pictures. Without these, what comes with them has no use. */
function isInLayerMode(
  field: ColourField,
  description: Description,
  layerMode: LayerMode | undefined,
  target: ColorOptionTarget,
): boolean {
  const modes = description?.feature()?.child('Features.DynamicRangConversion.LayerModes');
  if ((field !== 'dynamicRange' && field !== 'colorGamut') || !modes?.supports()) return true;
  const mode = modes.find('LayerMode', layerMode);
  if (!mode) return field === 'colorGamut';
  const isSent = target === 'output' || target === 'screen';
  return Boolean(mode.number('HDRSupport')) || (isSent && layerMode === LayerMode.fourMainAndFourPip);
}

/** A depth that the card supports but does not let anyone change offers nothing. */
function readCardValues(field: ColourField, ofCard: DeviceXmlReader): number[] {
  if (field === 'colorSpace') return ofCard.numbers('ColorSpace.Enum');
  return field === 'colorDepth' && !ofCard.number('Editable') ? [] : ofCard.numbers('Enum');
}
