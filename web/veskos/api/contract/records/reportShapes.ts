// What the bodies of the reports look like. A report of whole records names their shape here, and a report that carries
// only some fields of a record is read as a part of it.

import { isRecord } from '../../../../common/isRecord';
import { DeviceReportTag as Tag } from '../../../foundation/enums/reportTags';
import { CAMERA, CAMERA_STATUS, ETHERNET } from './consoleShapes';
import { CONSOLE_READING } from './consoleTestShapes';
import { CENTRAL_COMMAND, DEVICE, GENLOCK_INFO, LINK_STATUS, SERIAL_PORT } from './deviceShapes';
import {
  CROP_SOURCE,
  FAILED_BACKUP_SWITCH,
  FILE_STATE,
  INTERFACE,
  LIVE_BKG,
  SOURCE_BACKUP,
  SOURCE_GROUP,
} from './interfaceShapes';
import { LAYER, REPORTED_SCREEN_RESOURCES } from './layerShapes';
import { CREATED_PRESET } from './presetShapes';
import { MULTI_CARD } from './scheduleShapes';
import { SCREEN_SHARE, SUPER_SCREEN } from './screenShapes';
import { choiceOf, ID, KEY_TEXT, oneOrManyOf, optional, partOf, type Shape, shapeOf, UNUSABLE } from './shape';
import { DOCUMENT_CHANGE, LIVE_TIMECODE, PICTURE_POLLING, TIMECODE } from './smartScreenShapes';

const LAYERS = shapeOf<object[]>([LAYER]);
const LAYER_IDS = shapeOf<object[]>([{ layerId: ID }]);
/** Some devices send a lone entry without a list around it. */
const SCREEN_CHANGES = shapeOf<object[]>([partOf(SCREEN_SHARE)]);

/**
 * The list of interfaces comes with whole records, or with the fields that have changed. Only a whole record describes
 * its connector.
 */
const INTERFACE_ENTRY = choiceOf<object>((entry) =>
  isRecord(entry) && isRecord(entry.auxiliaryInfo) && entry.auxiliaryInfo.connectorInfo ? INTERFACE : partOf(INTERFACE),
);

/** The list of screens may come with the changed fields only, too. A whole record says what the screen is and its name. */
const SCREEN_ENTRY = choiceOf<object>((entry) =>
  isRecord(entry) && entry.screenIdObj && entry.general ? SCREEN_SHARE : partOf(SCREEN_SHARE),
);

const BY_TAG: Partial<Record<Tag, Shape>> = {
  [Tag.deviceBaseInfoTag]: DEVICE,
  [Tag.genlockTag]: GENLOCK_INFO,
  [Tag.deviceLinkRelationTag]: shapeOf<object[]>([LINK_STATUS]),

  [Tag.signalStatusTag]: shapeOf<object[]>([CAMERA_STATUS]),
  [Tag.signalAddTag]: shapeOf<object[]>([CAMERA]),
  [Tag.signalUpdateTag]: CAMERA,
  [Tag.consoleNetworkTag]: shapeOf<object>({ ethernet: ETHERNET }),
  [Tag.mediaStateTag]: shapeOf<object>({ mediaState: 0 }),

  [Tag.productionProtocolTag]: CONSOLE_READING,

  [Tag.picturePollingTag]: PICTURE_POLLING,
  [Tag.fileListChangeTag]: DOCUMENT_CHANGE,
  [Tag.timecodeSettingTag]: TIMECODE,
  [Tag.timecodeTag]: LIVE_TIMECODE,

  [Tag.serialPortTag]: shapeOf<object[]>([SERIAL_PORT]),
  [Tag.serialCommandCreateTag]: shapeOf<object[]>([CENTRAL_COMMAND]),

  [Tag.multiCardTag]: shapeOf<object[]>([MULTI_CARD]),
  [Tag.interfaceTag]: shapeOf<object[]>([INTERFACE_ENTRY]),
  [Tag.interfaceFileStateTag]: oneOrManyOf<object>(FILE_STATE),
  [Tag.interfaceCropTag]: shapeOf<object[]>([CROP_SOURCE]),
  [Tag.liveBkgListTag]: shapeOf<object[]>([LIVE_BKG]),
  [Tag.liveBkgCreateTag]: shapeOf<object[]>([LIVE_BKG]),
  [Tag.liveBkgEditTag]: shapeOf<object[]>([LIVE_BKG]),
  [Tag.sourceGroupCreateTag]: shapeOf<object[]>([SOURCE_GROUP]),
  [Tag.sourceGroupEditTag]: shapeOf<object[]>([SOURCE_GROUP]),
  [Tag.sourceBackupTag]: shapeOf<object>({ sourceBackup: { ...SOURCE_BACKUP, absent: UNUSABLE } }),
  [Tag.hotBackupMutexTag]: shapeOf<object>({ nodeInfo: { sn: KEY_TEXT }, switchInfo: [FAILED_BACKUP_SWITCH] }),

  [Tag.screenListTag]: shapeOf<object[]>([SCREEN_ENTRY]),
  [Tag.createNormalScreenTag]: oneOrManyOf<object>(SCREEN_SHARE),
  [Tag.createSuperScreenTag]: SUPER_SCREEN,
  [Tag.updateNormalScreenNameDataTag]: SCREEN_CHANGES,
  [Tag.deleteNormalScreenTag]: SCREEN_CHANGES,
  [Tag.screenMosaicTag]: SCREEN_CHANGES,
  [Tag.screenFreezeTag]: SCREEN_CHANGES,
  [Tag.screenFtbTag]: SCREEN_CHANGES,
  [Tag.screenPgmEditTag]: SCREEN_CHANGES,
  [Tag.screenSelectTag]: SCREEN_CHANGES,
  [Tag.screenResourceTag]: shapeOf<object[]>([REPORTED_SCREEN_RESOURCES]),

  [Tag.layerListTag]: shapeOf<object>({ list: LAYERS }),
  [Tag.createLayerTag]: LAYERS,
  [Tag.secondCreateLayerTag]: LAYERS,
  [Tag.scenePlayTag]: shapeOf<object>({ deleteLayers: LAYER_IDS, createLayers: LAYERS }),

  [Tag.sceneCreateTag]: CREATED_PRESET,
  // A preset that has left the screens may come without its region, because that is 0 then.
  [Tag.sceneOnScreenDisplayTag]: shapeOf<object>({
    // An entry that names its preset otherwise stays, so that its handler reads the marks from the device.
    list: [{ serial: optional<number>(0), currentRegion: 0 }],
  }),
};

/** By topic, which is the first byte of a tag. */
const BY_TOPIC: Partial<Record<number, Shape>> = {
  [Tag.interfaceTag >> 16]: oneOrManyOf<object>(partOf(INTERFACE)),
  [Tag.screenListTag >> 16]: oneOrManyOf<object>(partOf(SCREEN_SHARE)),
  [Tag.layerListTag >> 16]: oneOrManyOf<object>(partOf(LAYER)),
};

/** An unreadable body must not pass for an empty list, which would take everything off the page. */
export function getReportShape(tag: number): Shape | undefined {
  const shape = BY_TAG[tag as Tag] ?? BY_TOPIC[tag >> 16];
  return shape && { ...shape, absent: UNUSABLE };
}
