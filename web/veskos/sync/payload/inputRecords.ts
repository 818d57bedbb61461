/*
 * Turns interfaces, crops, pictures and programme screens into the one kind of record that the
 * desk shows as a source. All of them start from the same defaults, and each converter then
 * spreads its own fields over these. Crops are built from the finished record of their interface,
 * so that type, signal and overload agree. The two predicates tell crops from interfaces again
 * later, when only the records are left.
 */
import { isLinked } from '../../device/connectors/inputGroups';
import { SignalState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType, LINKED_SOURCE_TYPE, PictureType } from '../../foundation/enums/source';
import { SIGNAL_PRESENT_STATES } from '../../foundation/tables/interfaceIcons';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { PictureRecord } from '../../foundation/types/picture';
import type { CropSourceRecord } from '../../foundation/types/source';
import { toOnOff } from '../../foundation/utils/toOnOff';

/** The types of the records that each tab shows. */
export const SIGNAL_TAB_SOURCE_TYPES: Partial<Record<LayerSourceTabLabel, readonly LayerSourceType[]>> = {
  [LayerSourceTabLabel.InputSource]: [LayerSourceType.input, LayerSourceType.crop, LINKED_SOURCE_TYPE],
  [LayerSourceTabLabel.Screen]: [LayerSourceType.PGM],
  [LayerSourceTabLabel.Gallery]: [LayerSourceType.BKG],
  [LayerSourceTabLabel.Bkg]: [LayerSourceType.bkgPicture],
  [LayerSourceTabLabel.LogoPicture]: [LayerSourceType.Logo],
};

export const PICTURE_TABS: readonly LayerSourceTabLabel[] = [
  LayerSourceTabLabel.Gallery,
  LayerSourceTabLabel.Bkg,
  LayerSourceTabLabel.LogoPicture,
];

export type PanelPicture = Pick<PictureRecord, 'pictureId' | 'pictureObj'> & { general: { name: string } };

/** Crops and interfaces are numbered apart, and the linked ones of both have the same type. */
export const isCropRecord = ({ type, parentId }: PanelInputRecord) =>
  type === LayerSourceType.crop || (type === LINKED_SOURCE_TYPE && parentId !== undefined);

/**
 * A linked record counts as an interface only while it has no `parentId`.
 */
export const isInterfaceRecord = (record: PanelInputRecord) =>
  (record.type === LayerSourceType.input || record.type === LINKED_SOURCE_TYPE) && !isCropRecord(record);

const toSignalFields = (state: SignalState) => ({
  signal: toOnOff(SIGNAL_PRESENT_STATES.includes(state)),
  overload: toOnOff(state === SignalState.superLoad),
});

/** Each interface with its crops behind it. The backup flags are set later. */
export const toPanelInputRecords = (sn: string, interfaces: readonly InterfaceRecord[]): PanelInputRecord[] =>
  interfaces.flatMap((input) => {
    // Built first, because the crops take over its type, signal and id.
    const record = toInterfaceRecord(sn, input);
    return [record, ...(input.crops ?? []).map((crop) => toCropRecord(sn, crop, record))];
  });

function toInterfaceRecord(sn: string, input: InterfaceRecord & { index?: number }): PanelInputRecord {
  // The order of the spreads matters: the real signal fields have to come after the defaults,
  // which say that a signal is present.
  return {
    ...newSource(sn, input.interfaceId, input.general.name),
    type: isLinked(input) ? LINKED_SOURCE_TYPE : LayerSourceType.input,
    ...toSignalFields(input.state),
    hasBackup: OnOff.off,
    isBackup: OnOff.off,
    slotId: input.slotId ?? input.interfaceIdObj?.slotId,
    sortNum: input.index ?? input.interfaceIdObj?.connectorId,
    linkInfo: input.linkInfo,
  };
}

function toCropRecord(
  sn: string,
  { cropId, name }: Pick<CropSourceRecord, 'cropId' | 'name'>,
  parent: PanelInputRecord | undefined,
): PanelInputRecord {
  // A linked crop has the same type as its interface, so `parentId` is all that marks it as a
  // crop. Without a parent the crop counts as having no signal.
  return {
    ...newSource(sn, cropId, name),
    type: parent?.type === LINKED_SOURCE_TYPE ? LINKED_SOURCE_TYPE : LayerSourceType.crop,
    signal: parent?.signal ?? OnOff.off,
    overload: parent?.overload ?? OnOff.off,
    hasBackup: OnOff.off,
    isBackup: OnOff.off,
    parentId: parent?.id,
  };
}

/** The pictures that a tab shows: logos on the logo tab, and background pictures on the other two. */
export function toPanelPictureRecords(
  sn: string,
  pictures: readonly PanelPicture[],
  tab: LayerSourceTabLabel,
): PanelInputRecord[] {
  // Tabs that show no pictures end up with `undefined` and thus an empty list, although they may
  // have source types of their own.
  const type = PICTURE_TABS.includes(tab) ? SIGNAL_TAB_SOURCE_TYPES[tab]?.[0] : undefined;
  if (type === undefined) return [];
  const pictureType = type === LayerSourceType.Logo ? PictureType.LOGO : PictureType.BKG;
  // The gallery and the background tab list the same pictures, but under different source types.
  return pictures
    .filter(({ pictureObj }) => pictureObj.type === pictureType)
    .map(({ pictureId, general }) => ({ ...newSource(sn, pictureId, general.name), type, pictureType }));
}

export function toProgrammeSourceRecord(sn: string, screenId: number, name: string): PanelInputRecord {
  // Takes `originId` out of the defaults, as a programme source is sent without it.
  const { originId: _, ...source } = newSource(sn, screenId, name);
  return { ...source, type: LayerSourceType.PGM, keyPosition: [] };
}

/**
 * Pictures and screens keep these signal values, so they always count as present. Each call makes
 * a new `index` list, which no two records share.
 */
const newSource = (sn: string, id: number, name: string) => ({
  id,
  name,
  signal: OnOff.on,
  overload: OnOff.off,
  index: [],
  deviceSn: sn,
  originId: sn,
});
