/*
 * Exports devices into a project file and imports such a file onto devices of the same hardware.
 * An export writes the file at once and then only plays out the busy time with its progress. An
 * import does the reverse: it reads and checks everything first, keeps the devices busy, and
 * changes them when the time is up. The file names devices by their serial numbers at the export,
 * so each match pairs a `fileSn` with the `sn` of a device here, and the content is renamed before
 * it is applied. Sections in `OWN_SECTIONS` are neither exported nor applied.
 */
import { dirname } from 'node:path';
import type { BodyOf } from '../../../web/veskos/api/contract/endpoint';
import type { PROJECT_FILE_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/projectFiles';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { ProjectFileContent, ProjectFileRefusal } from '../../../web/veskos/foundation/enums/projectFiles';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { TransferStatus, TransferType } from '../../../web/veskos/foundation/enums/tasks';
import type { ProjectFileDevice } from '../../../web/veskos/foundation/types/projectFile';
import { toDiskPath } from '../desk/diskPath';
import { reportBaseInfo, requireFree, requireOnline, workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import type { Machine } from '../machine';
import { packFiles, unpackFiles } from '../packFiles';
import { Refusal, refuse } from '../Refusal';
import { dropFromSuperScreens } from '../screens/superScreens';
import type { DeviceState, ServiceState } from '../state';
import { type Step, snapshot } from '../transact';
import { isPresent } from './lookups';
import { type ProjectContent, readProjectFile, writeProjectFile } from './projectFile';
import { tellProgress } from './tellProgress';

export const PROJECT_EXPORT_MS = 2000;
export const PROJECT_IMPORT_MS = 4000;

/**
 * Pairs a device of the file, `fileSn`, with one here, `sn`, and names in `fileType` the parts to
 * bring over.
 */
type ImportMatch = BodyOf<(typeof PROJECT_FILE_ENDPOINTS)['POST vexhub/project/import']>['devices'][number];

/** The parts of a device that no file brings to another one: what it is, and how it fares. */
const OWN_SECTIONS: readonly (keyof DeviceState)[] = [
  'baseInfo',
  'works',
  'isStrict',
  'subcardList',
  'descriptionChanges',
  'occupant',
  'clockInfo',
  'genlockInfo',
  'vpu',
  'backupDeviceScreen',
  'danteInfo',
  'powers',
  'cardStates',
  'sentCommands',
  'planHistory',
  'upgradeProgress',
  'isUpgradeStalled',
  'accounts',
  'loginControl',
  'plugin',
  'pullStreamStates',
  'galleryState',
  'incomingPictureId',
  'desk',
  'miniBinding',
];
/**
 * The sections that count as resources. A section in neither this list nor `OWN_SECTIONS` is a
 * device parameter, so a new field of the state is exported and imported unless it is listed
 * above.
 */
const RESOURCE_SECTIONS: readonly (keyof DeviceState)[] = ['pictureList', 'lastPictureId', 'osdFontList', 'lastFontId'];
/** The counters of ids. No id is given twice, neither by the file's device nor by this one. */
const COUNTERS = ['lastPictureId', 'lastFontId', 'lastSourceId', 'lastScreenId', 'savedPresetCount'] as const;

const contentOf = (section: string) =>
  RESOURCE_SECTIONS.some((name) => name === section) ? ProjectFileContent.resourceFile : ProjectFileContent.deviceParam;

export const projectFileHandlers: Handlers<typeof PROJECT_FILE_ENDPOINTS> = {
  'POST vexhub/project/export'(step) {
    const { filePath, devices: wanted } = step.body;
    // All devices must be free before the file is written.
    const devices = wanted.map(({ sn }) => requireFree(step.getDevice(sn)));
    // The file takes the name of the first device's project, or an empty one if that project is
    // not found.
    const projectId = devices[0]?.baseInfo.projectInfo.identify;
    const name = step.state.projects.find(({ identify }) => identify === projectId)?.name ?? '';
    const info = { name, devices: devices.map(describe) };
    // The content is passed as a function, because `writeProjectFile` measures the description
    // first. A list that is too long is refused before any file is packed.
    const bytes = writeProjectFile(info, () => collect(step.machine, devices));
    try {
      const path = toDiskPath(filePath);
      // The folder is listed first, which fails when its drive was pulled out. Writing would make the folder anew.
      step.machine.disk.list(dirname(path));
      step.machine.disk.write(path, bytes);
    } catch (error) {
      // Gives a refusal of the disk the code for a file that was not written. Other errors pass
      // through unchanged.
      if (error instanceof Refusal) refuse(error.message, ProjectFileRefusal.notWritten);
      throw error;
    }
    // Reached only when the file is written, so a failed export leaves no device busy.
    for (const device of devices) {
      workFor(step, device, DeviceBusinessState.theProjectFileIsBeingCreated, PROJECT_EXPORT_MS, (then, written) =>
        reportProgress(then, written, TransferType.export, 100, TransferStatus.success),
      );
      followProgress(step, device, TransferType.export, PROJECT_EXPORT_MS);
    }
  },

  'POST vexhub/project/import'(step) {
    const matches = step.body.devices;
    const { info, content } = readProjectFile(readFile(step.machine, step.body.filePath));
    // The renamed content is for `applyProject`. The checks below look at the file under its own
    // serial numbers and so take the original `content`.
    const renamed = renameDevices(content, matches);
    for (const match of matches) requireSameHardware(step.getDevice(match.sn), info.devices, match);
    requireWholeScreens(content, matches);
    // Looks at the screens that the devices have now, which the import would replace.
    requireUntornScreens(step, matches);

    // Only after the last check, so that a refused import does not put some of its devices to
    // work.
    for (const { sn } of matches) {
      workFor(step, step.getDevice(sn), DeviceBusinessState.inTheProjectFileApplication, PROJECT_IMPORT_MS);
      followProgress(step, step.getDevice(sn), TransferType.import, PROJECT_IMPORT_MS);
    }
    // One timer serves all devices, so that they change together.
    step.later(PROJECT_IMPORT_MS, (then) => applyProject(then, renamed, matches));
  },
};

/**
 * Describes a device for the head of the file. An import compares the model and the cards given
 * here with its target.
 */
function describe({ baseInfo, subcardList, screenList }: DeviceState): ProjectFileDevice {
  const { sn, deviceName, ip, port, nodeId, modelId, version } = baseInfo;
  return {
    sn,
    deviceName,
    ip,
    port,
    nodeId,
    modelId,
    version,
    fileType: [ProjectFileContent.resourceFile, ProjectFileContent.deviceParam],
    subcards: subcardList.filter(isPresent).map(({ slotId, modelId: cardModel }) => ({ slotId, modelId: cardModel })),
    screens: screenList.map(({ name }) => name),
  };
}

/**
 * Gathers what an import can bring back: the sections of each device without its own ones, and the
 * files that belong to them.
 */
function collect({ files }: Machine, devices: DeviceState[]): ProjectContent {
  const sections = devices.map((device) =>
    Object.fromEntries(
      Object.entries(snapshot(device)).filter(([name]) => !OWN_SECTIONS.some((section) => section === name)),
    ),
  );
  // `sections` was made from the same list, so the same index means the same device.
  return {
    devices: Object.fromEntries(devices.map(({ baseInfo }, index) => [baseInfo.sn, sections[index] ?? {}])),
    files: packFiles(files, sections),
  };
}

/**
 * Turns a refusal of the disk into the code for an unreadable file, as a caller gets it for a
 * damaged one.
 */
function readFile({ disk }: Machine, path: string): Uint8Array {
  try {
    return disk.read(toDiskPath(path));
  } catch (error) {
    if (error instanceof Refusal) refuse(error.message, ProjectFileRefusal.unreadable);
    throw error;
  }
}

/** Gives the devices of a file other serial numbers, also in guids and in the lists of a screen's devices. */
function renameDevices(content: ProjectContent, matches: ImportMatch[]): ProjectContent {
  const names = new Map(matches.map(({ fileSn, sn }) => [fileSn, sn]));
  // The map shrinks when a `fileSn` comes twice, the set when an `sn` does. With A to X and B to X
  // the map has 2 entries but the set 1, so the import is refused.
  if (names.size < matches.length || new Set(names.values()).size < matches.length) {
    refuse('a device is named twice', ProjectFileRefusal.otherDevice);
  }
  // Replaces whole words in a single pass, keys included. That lets two devices swap: with A to B
  // and B to A, each word is looked up once and not turned back. In a guid such as `A-p3` the
  // hyphen ends the word, so its first part is replaced too.
  const devices = JSON.stringify(content.devices).replace(/\w+/g, (word) => names.get(word) ?? word);
  return { devices: JSON.parse(devices), files: content.files };
}

/**
 * Also requires the target to be free, and returns without a value when model and cards agree.
 */
function requireSameHardware(device: DeviceState, described: ProjectFileDevice[], { fileSn }: ImportMatch): void {
  const { sn, modelId } = requireFree(device).baseInfo;
  const source = described.find((entry) => entry.sn === fileSn);
  if (!source) refuse(`the file holds no device ${fileSn}`, ProjectFileRefusal.otherDevice);
  // Makes a text that can be compared whatever the order of the cards. Model 7 in slot 2 and model
  // 5 in slot 1 give `1:5,2:7`.
  const listCards = (cards: { slotId: number; modelId: number }[]) =>
    cards
      .map((card) => `${card.slotId}:${card.modelId}`)
      .sort()
      .join();
  if (source.modelId !== modelId || listCards(source.subcards) !== listCards(device.subcardList.filter(isPresent))) {
    refuse(`the device ${sn} has another model or other cards`, ProjectFileRefusal.otherDevice);
  }
}

/**
 * Screens are device parameters. A match that brings only resources leaves them alone and is not
 * counted in the two checks below.
 */
const changesScreens = ({ fileType }: ImportMatch) => fileType.includes(ProjectFileContent.deviceParam);

/** Refuses an import that lacks a device of one of the file's screens. */
function requireWholeScreens({ devices }: ProjectContent, matches: ImportMatch[]): void {
  const matched = matches.filter(changesScreens).map(({ fileSn }) => fileSn);
  for (const fileSn of matched) {
    // A device that the content lacks has no screens to check.
    for (const { name, snList } of devices[fileSn]?.screenList ?? []) {
      // If a screen spans A and B and only A is matched, or B brings only resources, the import is
      // refused.
      if (!snList.every((sn) => matched.includes(sn))) {
        refuse(`the screen ${name} needs all its devices`, ProjectFileRefusal.brokenScreen);
      }
    }
  }
}

/** Refuses an import that would remove a screen here and leave a part of it on another device. */
function requireUntornScreens({ getDevice }: Step, matches: ImportMatch[]): void {
  // Here the serial numbers of the targets count, since the screens looked at are theirs and not
  // the file's.
  const matched = matches.filter(changesScreens).map(({ sn }) => sn);
  for (const sn of matched) {
    for (const { name, snList } of getDevice(sn).screenList) {
      if (!snList.every((carrier) => matched.includes(carrier))) {
        refuse(`the screen ${name} would lose a part of its devices`, ProjectFileRefusal.brokenScreen);
      }
    }
  }
}

/** Puts the file onto all devices or none: one that had dropped out would leave half a screen. */
function applyProject(step: Step, { devices, files }: ProjectContent, matches: ImportMatch[]): void {
  // The devices are looked up anew, because the import was accepted a while ago and one may have
  // gone offline since.
  const targets = matches.map((match) => ({ match, device: step.getDevice(match.sn) }));
  const isComplete = targets.every(({ device }) => device.baseInfo.online);
  // Must be taken before the loop, which replaces the screen lists.
  const screensBefore = listScreens(step.state);
  for (const { match, device } of targets) {
    if (isComplete) {
      // The content is already renamed, so its key is `sn` and no longer `fileSn`.
      applyDevice(device, devices[match.sn] ?? {}, match.fileType);
      unpackFiles(step.machine.files, files);
    }
    const status = isComplete ? TransferStatus.success : TransferStatus.failure;
    // `reportProgress` asks for a device that is online, so one that has dropped out is passed
    // over. The others then report a failure at 0 percent.
    if (device.baseInfo.online) reportProgress(step, device, TransferType.import, isComplete ? 100 : 0, status);
    reportBaseInfo(step, device);
  }
  // Collected after the loop. Presets that were replaced or got a new guid are missing here and so
  // leave their groups below.
  const presets = Object.values(step.state.devices).flatMap(({ presetList }) => presetList.map(({ guid }) => guid));
  for (const group of step.state.presetGroups) group.presets = group.presets.filter((guid) => presets.includes(guid));
  const screens = listScreens(step.state);
  // Only guids that have vanished from all devices are dropped. A screen that the file brings back
  // under the same guid stays in its super screens.
  dropFromSuperScreens(
    step.state,
    screensBefore.filter((guid) => !screens.includes(guid)),
  );
}

const listScreens = ({ devices }: ServiceState) =>
  Object.values(devices).flatMap(({ screenList }) => screenList.map(({ guid }) => guid));

/**
 * Copies the chosen parts of the file over the device. Sections that the file lacks keep their
 * value.
 */
function applyDevice(device: DeviceState, source: Partial<DeviceState>, parts: ProjectFileContent[]): void {
  // Remembered first, because the loop may overwrite the counters with those of the file.
  const before = Object.fromEntries(COUNTERS.map((name) => [name, device[name]]));
  for (const [section, value] of Object.entries(source)) {
    // Own sections are checked again, since what a file holds is not bound to what `collect`
    // writes.
    if (parts.includes(contentOf(section)) && !OWN_SECTIONS.some((name) => name === section)) {
      Object.assign(device, { [section]: value });
    }
  }
  // The higher count wins: with 12 in the file and 30 here, the next number is 31.
  for (const name of COUNTERS) device[name] = Math.max(device[name], before[name] ?? 0);
  // Comes after the counters are settled, as the new guids count on from `savedPresetCount`.
  if (parts.includes(ProjectFileContent.deviceParam)) renewPresets(device);
}

/** Gives the presets new guids. The console takes one that it has seen deleted for gone for good. */
function renewPresets(device: DeviceState): void {
  const { presetList, shownPresets } = device;
  // The keys and values carry their quotation marks, so that only a whole JSON string is replaced
  // and never a part of a longer one. With a count of 30 the first preset gets a guid ending in
  // `-p31`.
  const renewed = new Map(
    presetList.map(({ guid }) => [`"${guid}"`, `"${device.baseInfo.sn}-p${++device.savedPresetCount}"`]),
  );
  // Both sections go through the same replacement, so `shownPresets` still points to the right
  // presets afterwards.
  const text = JSON.stringify({ presetList, shownPresets });
  Object.assign(device, JSON.parse(text.replace(/"[^"\\]*"/g, (word) => renewed.get(word) ?? word)));
}

/**
 * Reports the steps on the way as `ongoing`. The final success or failure is sent by the code that
 * ends the export or import.
 */
const followProgress = (step: Step, device: DeviceState, type: TransferType, durationMs: number) =>
  tellProgress(step, device, durationMs, (then, working, percent) =>
    reportProgress(then, working, type, percent, TransferStatus.ongoing),
  );

function reportProgress(
  { report }: Step,
  device: DeviceState,
  type: TransferType,
  percent: number,
  state: TransferStatus,
): void {
  // Exports and imports share this tag, and `type` tells them apart.
  report(requireOnline(device), DeviceReportTag.projectImportProgressTag, { percent, state, type });
}
