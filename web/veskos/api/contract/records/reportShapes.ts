// The shapes of report bodies. A report of whole records names their shape here. One that carries only some fields of a
// record is read as a part of it.

import { isRecord } from '../../../../common/isRecord';
import { DeviceReportTag as Tag } from '../../../foundation/enums/reportTags';
import { CURSOR, RECTANGLE, RGB } from './commonShapes';
import { CAMERA, CAMERA_STATUS, ETHERNET } from './consoleShapes';
import { CONSOLE_READING } from './consoleTestShapes';
import { KEY_STATE, LEVER_POSITION } from './deskShapes';
import {
  CARD_CLOCKS,
  CENTRAL_COMMAND,
  DEVICE,
  ECHO_ENTRY,
  GENLOCK_INFO,
  LINK_STATUS,
  NETWORK_PORT_LINK,
  POWER_SUPPLY,
  SELF_CHECK_PARTS,
  SERIAL_PORT,
  SUBCARD_STATE,
  UNIFORM_CONTROL,
  VPU_RELATION,
} from './deviceShapes';
import {
  CROP_SOURCE,
  FAILED_BACKUP_SWITCH,
  FILE_STATE,
  HDR_CONFIG,
  INTERFACE,
  LIVE_BKG,
  MAC_MOSAIC,
  SOURCE_BACKUP,
  SOURCE_GROUP,
} from './interfaceShapes';
import { LAYER, REPORTED_SCREEN_RESOURCES } from './layerShapes';
import { MEDIA_SERVER_CHANGE } from './peripheralShapes';
import { PICTURE_PROGRESS } from './pictureShapes';
import { CREATED_PRESET } from './presetShapes';
import { MULTI_CARD } from './scheduleShapes';
import { BLENDED_OUTPUT, SCREEN_SHARE, SUPER_SCREEN } from './screenShapes';
import {
  choiceOf,
  ID,
  KEY_TEXT,
  oneOrManyOf,
  optional,
  partOf,
  required,
  type Shape,
  shapeOf,
  UNUSABLE,
} from './shape';
import { DOCUMENT_CHANGE, LIVE_TIMECODE, PICTURE_POLLING, TIMECODE } from './smartScreenShapes';
import { LAYER_MODE_PROGRESS, LOG_EXPORT_PROGRESS, PROJECT_IMPORT_PROGRESS, UPGRADE_PROGRESS } from './taskShapes';
import { MONITOR_ALARM, PLACED_CABINET } from './wallShapes';

const LAYERS = shapeOf([LAYER]);
const LAYER_IDS = shapeOf([{ layerId: ID }]);
const INTERFACE_CHANGE = partOf(INTERFACE);
const SCREEN_CHANGE = partOf(SCREEN_SHARE);
/** Some devices send a lone entry without a list around it. */
const SCREEN_CHANGES = shapeOf([SCREEN_CHANGE]);

/**
 * An entry in the list of interfaces: a whole record, or the fields that have changed. Only a whole record describes
 * its connector.
 */
const INTERFACE_ENTRY = choiceOf<object>((entry) =>
  isRecord(entry) && isRecord(entry.auxiliaryInfo) && entry.auxiliaryInfo.connectorInfo ? INTERFACE : INTERFACE_CHANGE,
);

/** An entry in the list of screens, whole or with the changed fields. A whole one has identity and name. */
const SCREEN_ENTRY = choiceOf<object>((entry) =>
  isRecord(entry) && entry.screenIdObj && entry.general ? SCREEN_SHARE : SCREEN_CHANGE,
);

const VPU_RELATIONS = shapeOf({ relations: [VPU_RELATION] });

/** A switch of cabinets. Without ids it is about all cabinets of the device. */
const CABINET_SWITCH = shapeOf({ cabinetIDs: [ID], enable: 0 });

/** A setting of a card, reported by itself. A card in the first slot may leave out its slot. */
const ofCard = (setting: Record<string, number>) => oneOrManyOf({ slotId: 0, modelId: ID, ...setting });

/** A setting of a connector, reported by itself. */
const ofInterface = (setting: object) => oneOrManyOf(shapeOf({ interfaceId: ID, ...setting }));

const BY_TAG: Partial<Record<Tag, Shape>> = {
  [Tag.deviceBaseInfoTag]: DEVICE,
  [Tag.genlockTag]: GENLOCK_INFO,
  [Tag.smallDeviceListTag]: shapeOf([{ SN: KEY_TEXT, modelId: 0, online: false, deviceName: '', ip: '' }]),
  [Tag.deviceLinkRelationTag]: shapeOf([LINK_STATUS]),
  [Tag.uniformControlTag]: shapeOf([UNIFORM_CONTROL]),
  [Tag.networkPortLinkTag]: shapeOf([NETWORK_PORT_LINK]),
  [Tag.usbLinkTag]: shapeOf([{ usbIdObj: { slotId: 0, connectorId: 0, type: 0 }, linkState: 0 }]),
  [Tag.powerSupplyTag]: shapeOf({ powers: [POWER_SUPPLY] }),
  // What the report says of the whole check may be missing, and then stays as it was.
  [Tag.selfCheckTag]: shapeOf({ parts: SELF_CHECK_PARTS }),
  // An entry that cannot be read stays as it came. A shorter list would end streams that still play.
  [Tag.videoEchoLayoutTag]: partOf([ECHO_ENTRY]),
  [Tag.videoEchoStatusTag]: shapeOf({ status: 0 }),
  [Tag.vpuRelationTag]: VPU_RELATIONS,
  [Tag.secondVpuRelationTag]: VPU_RELATIONS,
  [Tag.thermalAlarmTag]: shapeOf({ fanDiagAlarmList: [{ alarm: 0 }], dustEnvDiagAlarm: 0 }),

  [Tag.upgradeProgressTag]: UPGRADE_PROGRESS,
  [Tag.layerModeSwitchTag]: LAYER_MODE_PROGRESS,
  [Tag.logExportProgressTag]: LOG_EXPORT_PROGRESS,
  [Tag.projectImportProgressTag]: PROJECT_IMPORT_PROGRESS,
  [Tag.factoryResetProgressTag]: shapeOf({ status: 0 }),

  [Tag.cabinetIndicatorLightTag]: CABINET_SWITCH,
  [Tag.cabinetSlowStartTag]: CABINET_SWITCH,
  [Tag.cabinetPrestoreImageTag]: shapeOf({ cabinetIDs: [ID], prestoreImageType: 0 }),
  [Tag.cabinetBrightnessTag]: shapeOf({ cabinetIDs: [ID], brightness: { ratio: 0, ratioScale: 0, nit: 0 } }),
  [Tag.cabinetGammaTag]: shapeOf({ cabinetIDs: [ID], gamma: { gammaValue: 0, gammaValueScale: 0 } }),
  [Tag.cabinetDisplayModeTag]: shapeOf({ cabinetIDs: [ID], mode: 0 }),
  [Tag.cabinetAlarmTag]: shapeOf([MONITOR_ALARM]),
  [Tag.cabinetMoveTag]: shapeOf([{ canvasID: ID, topologyList: [PLACED_CABINET] }]),
  [Tag.canvasCabinetRectTag]: shapeOf([
    { canvasId: ID, realCabinetRect: { width: 0, height: 0 }, correctCabinetRect: RECTANGLE },
  ]),
  [Tag.subScreenWindowTag]: shapeOf([{ id: ID, window: RECTANGLE }]),

  [Tag.signalStatusTag]: shapeOf([CAMERA_STATUS]),
  [Tag.signalAddTag]: shapeOf([CAMERA]),
  [Tag.signalUpdateTag]: CAMERA,
  [Tag.consoleNetworkTag]: shapeOf({ ethernet: ETHERNET }),
  [Tag.mediaStateTag]: shapeOf({ mediaState: 0 }),

  [Tag.mediaServerTag]: shapeOf([MEDIA_SERVER_CHANGE]),

  [Tag.keysStateTag]: shapeOf([KEY_STATE]),
  // A lever reports zeros at the end of its travel, and on its way down.
  [Tag.tBarPositionTag]: LEVER_POSITION,
  [Tag.knobMoveTag]: shapeOf({ unique: KEY_TEXT, type: 0, value: 0 }),

  [Tag.sharedConfigTag]: shapeOf({ targetIP: '', sourceIP: '', statue: 0, fileInfos: [{ configName: '' }] }),
  [Tag.productionProtocolTag]: CONSOLE_READING,

  [Tag.picturePollingTag]: PICTURE_POLLING,
  [Tag.fileListChangeTag]: DOCUMENT_CHANGE,
  [Tag.timecodeSettingTag]: TIMECODE,
  [Tag.timecodeTag]: LIVE_TIMECODE,

  [Tag.serialPortTag]: shapeOf([SERIAL_PORT]),
  [Tag.serialCommandCreateTag]: shapeOf([CENTRAL_COMMAND]),

  [Tag.multiCardTag]: shapeOf([MULTI_CARD]),
  [Tag.subcardNmosTag]: ofCard({ controlInterface: 0, registerMode: 0 }),
  [Tag.subcardFecTag]: ofCard({ fecEnable: 0 }),
  [Tag.subcardIgmpTag]: ofCard({ igmpVersion: 0 }),
  [Tag.subcardStatusTag]: oneOrManyOf(SUBCARD_STATE),
  [Tag.subcardPtpTag]: CARD_CLOCKS,

  [Tag.interfaceTag]: shapeOf([INTERFACE_ENTRY]),
  [Tag.interfaceFileStateTag]: oneOrManyOf(FILE_STATE),
  [Tag.interfaceMosaicTag]: MAC_MOSAIC,
  [Tag.interfaceDpDriverTag]: shapeOf({ interfaceId: ID, mode: 0, preEmphasisLevel: 0 }),
  [Tag.interfaceHdmiModeTag]: shapeOf({ interfaceId: ID, mode: 0 }),
  [Tag.interfaceCompatibilityModeTag]: ofInterface({ compatibilityMode: 0 }),
  // The name is missing when the file is gone.
  [Tag.interfaceSdpFileTag]: ofInterface({ sdpFileName: '' }),
  [Tag.interfaceAudioEnableTag]: ofInterface({ audio: { audioEnable: 0 } }),
  [Tag.danteChannelLabelTag]: ofInterface({ channelId: 0, channelType: 0, channelLabel: '' }),
  [Tag.interfaceThreeDTag]: oneOrManyOf(shapeOf({ interfaceId: ID, threeD: { sourceFormat: 0 } })),
  [Tag.interfaceCutoutCursorTag]: ofInterface({ cursor: CURSOR }),
  [Tag.interfaceHdrConfigTag]: oneOrManyOf(HDR_CONFIG),
  // Both switches of the channel, of which one that is off may be missing.
  [Tag.audioChannelSwitchTag]: oneOrManyOf(
    shapeOf({ interfaceId: ID, channelIndex: 0, channelType: 0, isMute: 0, testAudioEnable: 0 }),
  ),
  [Tag.interfaceCropTag]: shapeOf([CROP_SOURCE]),
  [Tag.liveBkgListTag]: shapeOf([LIVE_BKG]),
  [Tag.liveBkgCreateTag]: shapeOf([LIVE_BKG]),
  [Tag.liveBkgEditTag]: shapeOf([LIVE_BKG]),
  [Tag.sourceGroupCreateTag]: shapeOf([SOURCE_GROUP]),
  [Tag.sourceGroupEditTag]: shapeOf([SOURCE_GROUP]),
  [Tag.sourceBackupTag]: shapeOf({ sourceBackup: required(SOURCE_BACKUP) }),
  [Tag.hotBackupMutexTag]: shapeOf({ nodeInfo: { sn: KEY_TEXT }, switchInfo: [FAILED_BACKUP_SWITCH] }),

  [Tag.screenListTag]: shapeOf([SCREEN_ENTRY]),
  [Tag.createNormalScreenTag]: oneOrManyOf(SCREEN_SHARE),
  [Tag.createSuperScreenTag]: SUPER_SCREEN,
  [Tag.updateNormalScreenNameDataTag]: SCREEN_CHANGES,
  [Tag.deleteNormalScreenTag]: SCREEN_CHANGES,
  [Tag.screenMosaicTag]: SCREEN_CHANGES,
  [Tag.screenFeatherTag]: oneOrManyOf(shapeOf({ outputs: [BLENDED_OUTPUT] })),
  [Tag.screenEdgeFusionFlagTag]: oneOrManyOf(partOf({ color: RGB })),
  [Tag.screenFreezeTag]: SCREEN_CHANGES,
  [Tag.screenFtbTag]: SCREEN_CHANGES,
  [Tag.screenPgmEditTag]: SCREEN_CHANGES,
  [Tag.screenSelectTag]: SCREEN_CHANGES,
  [Tag.screenRelayModeTag]: oneOrManyOf({ screenId: ID, mode: 0 }),
  [Tag.screenStartDelayTag]: oneOrManyOf({ screenId: ID, startDelayTime: 0 }),
  [Tag.screenResourceTag]: shapeOf([REPORTED_SCREEN_RESOURCES]),

  [Tag.layerListTag]: shapeOf({ list: LAYERS }),
  [Tag.createLayerTag]: LAYERS,
  [Tag.secondCreateLayerTag]: LAYERS,
  [Tag.scenePlayTag]: shapeOf({ deleteLayers: LAYER_IDS, createLayers: LAYERS }),

  [Tag.pictureProgressTag]: PICTURE_PROGRESS,
  [Tag.snapshotProgressTag]: PICTURE_PROGRESS,

  [Tag.sceneCreateTag]: CREATED_PRESET,
  // A cut is the type 0.
  [Tag.switchEffectTag]: shapeOf({ presetEffect: required({ type: 0, time: 0 }) }),
  // The region may be missing for a preset that has left the screens, because it is 0 then.
  [Tag.sceneOnScreenDisplayTag]: shapeOf({
    // An entry that names its preset in another way stays, so that its handler reads the marks from the device.
    list: [{ serial: optional(0), currentRegion: 0 }],
  }),
};

/** The shapes for whole topics. A topic is the first byte of a tag. */
const BY_TOPIC: Partial<Record<number, Shape>> = {
  [Tag.interfaceTag >> 16]: oneOrManyOf(partOf(INTERFACE)),
  [Tag.screenListTag >> 16]: oneOrManyOf(partOf(SCREEN_SHARE)),
  [Tag.layerListTag >> 16]: oneOrManyOf(partOf(LAYER)),
};

/**
 * The shape of a report's body, if it has one. An unreadable body must not pass for an empty list, which would take
 * everything off the page.
 */
export function getReportShape(tag: number): Shape | undefined {
  const shape = BY_TAG[tag as Tag] ?? BY_TOPIC[tag >> 16];
  return shape && { ...shape, absent: UNUSABLE };
}
