/*
 * Turns device reports about interfaces into changes of the stored interface list. A handler
 * checks the report body against a valibot schema, then merges, replaces or drops the records that
 * the body names by interface id. Where a report leaves open what else has changed, readAgain has
 * the section read anew. The playing file and the driver settings can be stored in two places, so
 * their handlers write to both.
 */
import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import type { SignalState } from '../../foundation/enums/interface';
import { PlayState } from '../../foundation/enums/player';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type {
  InterfaceDriverDetail,
  InterfaceMosaic,
  InterfaceRecord,
  PlayerEntry,
  PlayerFile,
} from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { changeInterfaces, type Interfaces, setsInterfaces } from './changeInterfaces';
import { changeNamed, dropWhere, putItems, replaceAll } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, changesSection, logged, oneOrMany, readAgain, wholeRecord } from './readReport';
import type { ReportHandlers, SignedReport } from './reportBus';

/**
 * Only interfaceId is certain to be there, since a report may carry just a part of a record.
 */
type InterfaceEntry = Patch<InterfaceRecord> & { interfaceId: number };

const named = { interfaceId: id };
const record = recordOf();

const PLAYED_FILE = v.object({ index: id, name: v.string(), playState: id });

/**
 * The parts that an entry needs to count as a complete record. An entry with only an interfaceId
 * and a state fails here and is merged as a partial one. Further fields are not checked, but they
 * stay on the entry, because v.is only tests it and makes no copy.
 */
const WHOLE_INTERFACE = v.object({
  interfaceIdObj: record,
  general: record,
  auxiliaryInfo: v.object({ connectorInfo: record }),
  linkInfo: record,
  presetThumbTiming: record,
  actualThumbTiming: record,
  state: id,
  crops: v.array(record),
});

const isWhole = (entry: InterfaceEntry): entry is InterfaceRecord => v.is(WHOLE_INTERFACE, entry);

/**
 * Complete entries may take the place of stored records, while partial ones are merged into them.
 * A single partial entry makes the whole report count as partial. With 1, 2 and 3 stored, complete
 * entries for 1 to 4 replace the list. Complete entries for 1 and 2 alone are put into it, and the
 * list is read again because of 3.
 */
function handleInterfaceListTag(sn: string, entries: InterfaceEntry[]): void {
  const stored = readDeviceInterfaceList(sn);
  const isReported = ({ interfaceId }: InterfaceRecord) => entries.some((entry) => entry.interfaceId === interfaceId);
  const coversAll = (list: Interfaces) => list.every(isReported);

  // The length is tested because every is true for an empty array. An empty report would otherwise
  // count as complete and cause a needless read of a filled list.
  if (entries.length > 0 && entries.every(isWhole)) {
    changeInterfaces(sn, (list) => (coversAll(list) ? replaceAll : putItems)(list, 'interfaceId', entries));
    // Some stored interfaces are missing in the report. Only the device can say whether they are gone or just
    // unchanged.
    if (!coversAll(stored)) readAgain(sn, Key.interfaceList);
  } else {
    changeInterfaces(sn, (list) => changeNamed(list, 'interfaceId', entries, mergeReported));
    // An unknown interface cannot be built from a partial entry. With 4 stored and 4 and 5
    // reported, 1 is less than 2, so the list is read again.
    if (stored.filter(isReported).length < entries.length) readAgain(sn, Key.interfaceList);
  }
}

const NAMES = listOf({ ...named, general: v.object({ name: v.string() }) });

function handleRenameReport(sn: string, entries: v.InferOutput<typeof NAMES>): void {
  changeInterfaces(sn, (list) => changeNamed(list, 'interfaceId', entries, mergeReported));
  // The record of a screen repeats the names of its outputs, so it has to be read again.
  const outputs = readDeviceScreenList(sn).flatMap(({ mosaic }) => mosaic.outputs);
  const isRenamed = (output: { interfaceId: number }) => entries.some((one) => one.interfaceId === output.interfaceId);
  // A renamed interface that is no output of a screen costs no second read.
  if (outputs.some(isRenamed)) readAgain(sn, Key.screenList);
}

/**
 * Makes a handler for reports that set one field of the record. Only this field goes into the
 * patch, whatever else the entry holds. A field that holds a plain value instead of a record needs
 * its own schema, as compatibilityMode does.
 */
const setsField = (field: keyof InterfaceRecord, value: v.GenericSchema = record) =>
  setsInterfaces(wholeRecord<InterfaceEntry>({ ...named, [field]: value }), (entry) => ({ [field]: entry[field] }));

/**
 * An entry may tell the signal state without a file, so both users of this schema must cope with a
 * missing currentFileInfo.
 */
const FILE_STATE = wholeRecord<PlayerEntry & { state?: SignalState }>({
  ...named,
  state: v.optional(id),
  currentFileInfo: v.optional(PLAYED_FILE),
});

/** Puts the playing file into the list, where only one plays at a time. A file that is not in the list is new. */
function mergeCurrentFile(files: readonly PlayerFile[] | undefined, current: PlayerFile | undefined) {
  if (!files || !current) return undefined;
  // Every file is stopped first, even the current one, which gets its reported playState back in
  // the next step. If 1 was playing and 2 is reported as playing, 1 ends up stopped and 2 playing.
  const others = files.map((file) => ({ ...file, playState: PlayState.stopped }));
  // The stored file is spread first so that the reported fields win. For a new index find gives
  // undefined, which spreads to nothing, and the reported file stands alone.
  return [...putItems(others, 'index', [{ ...files.find(({ index }) => index === current.index), ...current }])];
}

const setsFileState = setsInterfaces(FILE_STATE, ({ state, currentFileInfo }, { fileList }) => ({
  state,
  fileList: mergeCurrentFile(fileList, currentFileInfo),
}));

const setsPlayer = changesSection(Key.uDiskPlayerData, oneOrMany(FILE_STATE), (old, entries) => {
  // Entries without a file are dropped here. If none is left, the old section is returned
  // unchanged.
  const players = entries.flatMap(({ interfaceId, currentFileInfo }) =>
    currentFileInfo ? { interfaceId, currentFileInfo } : [],
  );
  // A drive may have been plugged in since the devices were loaded.
  return players.length > 0
    ? mergeReported(old, { list: [...putItems(old?.list ?? [], 'interfaceId', players)] })
    : old;
});

/**
 * Makes a handler for the driver settings of an output. They are stored in the interface's record, and a second time in
 * its details if their panel has been open.
 */
const setsDriver = <Body extends { interfaceId: number }>(
  schema: BodySchema<Body>,
  toPatch: (body: Body) => Patch<InterfaceDriverDetail>,
) =>
  aboutSection(Key.interfaceList, schema, (sn, body) => {
    const patch = toPatch(body);
    // The body only names the interface. The patch is what gets merged, because the flat fields of
    // the body have another place in the record.
    changeInterfaces(sn, (list) => changeNamed(list, 'interfaceId', [body], (old) => mergeReported(old, patch)));
    const detail = deviceManager.getCachedInterfaceDriverDetail(sn, body.interfaceId);
    if (!detail) return;
    deviceManager.updateInterfaceDriverDetail(sn, body.interfaceId, mergeReported(detail, patch));
    // The report may come with a change that it does not tell.
    readAgain(sn, Key.interfaceDriverDetails);
  });

/**
 * Accepts 12 as well as "12" and gives the number 12 for both, so that an id can be compared with
 * the stored ones. Text such as "-1" or "1.5" is refused.
 */
const numberOrDigits = v.union([id, v.pipe(v.string(), v.digits(), v.transform(Number))]);

const setsShared = (shared: OnOff) =>
  aboutSection(Key.interfaceList, v.object({ shareIds: listOf({ shareId: id }) }), (sn, { shareIds }) => {
    // The shared ids are interface ids. Ids 3 and 5 become two partial entries that carry nothing
    // but the new flag.
    const entries = shareIds.map(({ shareId }) => ({ interfaceId: shareId, linkInfo: { shared } }));
    changeInterfaces(sn, (list) => changeNamed(list, 'interfaceId', entries, mergeReported));
  });

/**
 * Several patches here are guarded by the stored value, as in cutout && { cursor }. If the
 * interface has no such part yet, no fragment of one is created from the report.
 */
export const interfaceReportHandlers: ReportHandlers = {
  [Tag.interfaceTag]: logged(
    '[handleInterfaceListTag] 接口列表推送',
    aboutSection(Key.interfaceList, v.array(wholeRecord<InterfaceEntry>(named)), handleInterfaceListTag),
  ),
  [Tag.renameInputSourceTag]: aboutSection(Key.interfaceList, NAMES, handleRenameReport),
  [Tag.interfaceColorAdjustTag]: setsField('imageQuality'),
  [Tag.interfaceCutoutTag]: logged('输入接口抠图上报', setsField('cutout')),
  [Tag.interfaceHdrTag]: setsField('hdr'),
  [Tag.interfaceCompatibilityModeTag]: setsField('compatibilityMode', id),

  // One report feeds both the interface's record and the player section, which take the file in
  // different shapes.
  [Tag.interfaceFileStateTag](report: SignedReport<unknown>) {
    setsFileState(report);
    setsPlayer(report);
  },

  [Tag.interfaceCutoutCursorTag]: setsInterfaces(v.object({ ...named, cursor: record }), ({ cursor }, { cutout }) => ({
    cutout: cutout && { cursor },
  })),
  [Tag.interfaceHdrConfigTag]: setsInterfaces(
    v.looseObject({ ...named, hdr: v.optional(record) }),
    ({ interfaceId: _, hdr, ...overrides }, old) => ({ hdr, hdrOverrides: old.hdrOverrides && overrides }),
  ),
  [Tag.interfaceThreeDTag]: logged(
    '接口3D上报',
    setsInterfaces(v.object({ ...named, threeD: record }), ({ threeD }, old) => ({
      threeD: old.threeD && { presetSource: threeD },
    })),
  ),
  [Tag.interfaceMosaicTag]: logged(
    '设置macMosaic上报',
    setsInterfaces(wholeRecord<InterfaceMosaic>(named), (interfaceMacMosaic) => ({ interfaceMacMosaic })),
  ),
  [Tag.interfaceSdpFileTag]: setsInterfaces(
    v.object({ ...named, sdpFileName: v.string() }),
    ({ sdpFileName }, old) => ({
      fileInfo: old.fileInfo && { fileName: sdpFileName },
    }),
  ),

  [Tag.interfaceDpDriverTag]: logged(
    'DP 输出驱动参数上报',
    setsDriver(
      v.object({ interfaceId: numberOrDigits, mode: id, preEmphasisLevel: numberOrDigits }),
      ({ mode, preEmphasisLevel }) => ({ dpOutputDriver: { mode, preEmphasisLevel: String(preEmphasisLevel) } }),
    ),
  ),
  [Tag.interfaceHdmiModeTag]: logged(
    'HDMI 输出模式参数上报',
    setsDriver(v.object({ interfaceId: numberOrDigits, mode: id }), ({ mode }) => ({
      hdmiOutputDriver: { outputMode: mode },
    })),
  ),

  [Tag.linkSharingOnTag]: setsShared(OnOff.on),
  [Tag.linkSharingOffTag]: setsShared(OnOff.off),
  [Tag.deleteLinkSourceTag]: aboutSection(Key.interfaceList, v.object({ list: v.array(id) }), (sn, { list: gone }) =>
    changeInterfaces(sn, (list) => dropWhere(list, ({ interfaceId }) => gone.includes(interfaceId))),
  ),
};
