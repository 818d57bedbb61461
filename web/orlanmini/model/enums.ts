// What the numbers in device data mean on this page. Most enumerations are the console's own. Two of them differ in one
// number, so the page takes all from here and never meets the console's by mistake.
import { LayerBorderType as ConsoleBorderType } from '../../veskos/foundation/enums/layer';

export { FileKind } from '../../veskos/api/files/fileRows';
export { DeskUseType } from '../../veskos/foundation/enums/deskConfig';
export { ModelId } from '../../veskos/foundation/enums/device';
export { ConnectorCapacity as InterfaceLinkType } from '../../veskos/foundation/enums/deviceData';
export { InterfaceCategory, InterfaceType, SignalState } from '../../veskos/foundation/enums/interface';
export { OnOff as OnOffValue } from '../../veskos/foundation/enums/screen';
export { SourceLinkMode } from '../../veskos/foundation/enums/source';
export { DeviceStoreKey as DeviceDataKey } from '../../veskos/foundation/stores/deviceStoreKey';

/** The kind of a source. The console's `LayerSourceType` has another number for live backgrounds. */
export enum SourceType {
  empty = 0,
  noSource = 1,
  input = 2,
  PGM = 3,
  PVW = 4,
  BKG = 5,
  Logo = 6,
  IPC = 7,
  crop = 8,
  splice = 9,
  IPCSplice = 10,
  internal = 11,
  internalPic = 12,
  UDisk = 13,
  pictureOSD = 14,
  textOSD = 15,
  liveBKG = 16,
}

/** What a device is busy with. The console has another number for `isCapacitySwitch`. */
export enum DeviceBusinessState {
  invalidState = -1,
  loading = 0,
  /** The device is idle, as in no other state. */
  businessFree = 1,
  underUpgrade = 2,
  theProjectFileIsBeingCreated = 3,
  inTheProjectFileApplication = 4,
  theDeviceModeIsSwitched = 5,
  theDeviceIsBeingRestoredToFactoryDefaults = 6,
  inTheCaptureOrSaveImage = 7,
  isInTheCompressedLog = 8,
  backupDataSyn = 9,
  deviceSelfChecking = 10,
  hdrDoing = 11,
  cabinetFormatting = 12,
  cabinetUpgrading = 13,
  isCaptureImage = 14,
  isTake = 15,
  isRecvCardUpgrading = 16,
  isRecvCardRefresh = 17,
  isRecvCardConfig = 18,
  isInternalSourceConvert = 19,
  isCabinetRotate = 20,
  isFix = 21,
  isCabinetParamsFixed = 22,
  isScenePresets = 23,
  isUploadImageQuality = 24,
  isOnlineCalibration = 25,
  isCorrectionCoefficient = 26,
  isCabinetConnection = 27,
  isBCPFileImport = 28,
  isBCPDelete = 29,
  isBCPExport = 30,
  isFormatBrush = 31,
  isReceiveCardRestart = 32,
  isBusy = 33,
  layerModeSwitch = 34,
  isStandby = 35,
  isCabinetSizeSetting = 38,
  isTimeConsuming = 39,
  isCapacitySwitch = 40,
  backupVerifySetting = 41,
  isDehumidification = 42,
  isCPSelfCheckException = 43,
  isApplyRestore = 44,
  isCreateRestore = 45,
}

/** The kinds of things that the operator drags onto a control of a desk. */
export enum DeskDragKind {
  /** A function, such as the width of layers, for the control to move. */
  Func = 'Func',
}

/** How the source list shows its entries: as rows of text, or as pictures. */
export enum SourceViewMode {
  list = 1,
  preview = 2,
}

export enum FollowMode {
  none = 0,
  upAndDown = 1,
  around = 2,
  leftAndRight = 3,
  follow = 4,
}

/** The border of a layer. `MIXED` stands for selected layers whose borders differ, and is never sent. */
export const LayerBorderType = { ...ConsoleBorderType, MIXED: -1 } as const;
export type LayerBorderType = ConsoleBorderType | typeof LayerBorderType.MIXED;
