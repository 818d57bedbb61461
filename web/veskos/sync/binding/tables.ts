import { DeviceReportTag } from '../../foundation/enums/reportTags';

export { MIDI_FUNCTION_TABLE, type MidiFunctionDef } from './midiFunctions';

/** The reports that change what the desk's keys show. */
export const DATA_CHANGE_WS_TAGS = [
  DeviceReportTag.createNormalScreenTag,
  DeviceReportTag.screenMosaicTag,
  DeviceReportTag.createSuperScreenTag,
  DeviceReportTag.updateNormalScreenNameDataTag,
  DeviceReportTag.updateSuperScreenNameTag,
  DeviceReportTag.deleteSuperScreenTag,
  DeviceReportTag.deleteNormalScreenTag,
  DeviceReportTag.screenFreezeTag,
  DeviceReportTag.screenFtbTag,
  DeviceReportTag.screenPgmEditTag,
  DeviceReportTag.screenSelectTag,
  DeviceReportTag.createLayerTag,
  DeviceReportTag.renameLayerTag,
  DeviceReportTag.deleteLayerTag,
  DeviceReportTag.secondCreateLayerTag,
  DeviceReportTag.selectBkgLayerTag,
  DeviceReportTag.sceneCreateTag,
  DeviceReportTag.sceneDeleteTag,
  DeviceReportTag.sceneRenameTag,
  DeviceReportTag.sceneOnScreenDisplayTag,
  DeviceReportTag.scenePlayTag,
  DeviceReportTag.renameDeviceTag,
  DeviceReportTag.renameInputSourceTag,
  DeviceReportTag.interfaceTag,
  DeviceReportTag.sourceBackupTag,
  DeviceReportTag.deleteLinkSourceTag,
  DeviceReportTag.layerSourceTag,
  DeviceReportTag.pictureChangeNameTag,
  DeviceReportTag.pictureDeleteTag,
  DeviceReportTag.pictureImportTag,
  DeviceReportTag.interfaceCropTag,
  DeviceReportTag.interfaceCropDeleteTag,
  DeviceReportTag.vexhubLayerCutTag,
] as const;

export type DataChangeReportTag = (typeof DATA_CHANGE_WS_TAGS)[number];

const dataChangeReportTags: ReadonlySet<unknown> = new Set(DATA_CHANGE_WS_TAGS);

export const isDataChangeReportTag = (tag: unknown): tag is DataChangeReportTag => dataChangeReportTags.has(tag);

/** The region into which presets are loaded, with the numbers of `RegionFlag`. */
export enum LoadToState {
  PGM = 2,
  PVW = 4,
}
