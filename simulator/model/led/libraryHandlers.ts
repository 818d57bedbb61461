/*
 * Keeps the library of cabinet files and virtual cabinets on each device, and brings cabinets to a
 * new version. Requests that change the library pass requireLibraryFree first, so they are refused
 * while other work holds the device. An upload is sorted by its file ending into a library import
 * or a firmware update, and both take effect through timed work. Names and versions come from the
 * file name, and free space is worked out from the entries themselves.
 */
import type { LIBRARY_ENDPOINTS } from '../../../web/veskos/api/contract/led/library';
import { FileOperationState } from '../../../web/veskos/foundation/enums/cabinets';
import { CabinetLibraryKind, DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { UploadedFile } from '../command';
import { requireFree, workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getById, idsOf, nextRecordId, shareOf } from './lookups';
import { CABINET_WORK_MS, workOnCabinets } from './workOnCabinets';

const { BCP, RCFGX, VIRTUAL } = CabinetLibraryKind;

/**
 * 256 MiB, that is 268,435,456 bytes for each device.
 */
const LIBRARY_BYTES = 256 * 2 ** 20;
const LIBRARY_FILES = new Map([
  ['bcp', BCP],
  ['rcfgx', RCFGX],
]);
const FIRMWARE_FILES = ['zip', 'rar', 'brf', 'vglcx'];

/**
 * Maps the device states in which the library is at work to the operation reported in the refusal.
 */
const LIBRARY_OPERATIONS = new Map([
  [DeviceBusinessState.isBCPFileImport, FileOperationState.import],
  [DeviceBusinessState.isBCPExport, FileOperationState.export],
  [DeviceBusinessState.isBCPDelete, FileOperationState.delete],
]);

export const libraryHandlers: Handlers<typeof LIBRARY_ENDPOINTS> = {
  'GET vexhub/packet/list': ({ state }) =>
    Object.values(state.devices).flatMap(({ baseInfo: { sn }, cabinetLibraryList }) =>
      cabinetLibraryList.map((entry) => ({ ...entry, sn })),
    ),
  'GET cabinet/bcp/residual-space': ({ device }) => freeBytes(device),

  'POST vexhub/cabinet/upgrade': (step) => {
    const device = requireLibraryFree(step.getDevice(step.query.sn));
    const file = step.form.files[0] ?? refuse('no file');
    // Splits at the last dot: "Curve 1.9 V2.0.1.bcp" gives the stem "Curve 1.9 V2.0.1" and the
    // ending "bcp". A name without an ending leaves both empty and is refused below as a wrong
    // format.
    const [, stem = '', extension = ''] = /^(.+)\.(\w+)$/.exec(file.name) ?? [];
    const kind = LIBRARY_FILES.get(extension.toLowerCase());
    if (file.size === 0) refuse('the file is damaged');
    if (kind) {
      importEntry(step, device, kind, stem, file);
      return { failedCabinetIDs: [] };
    }
    if (!FIRMWARE_FILES.includes(extension.toLowerCase())) refuse('incorrect file format');
    // Firmware has to name its cabinets: a request without ids becomes an empty list, which flash
    // refuses.
    return flash(step, device, step.query.cabinetIDs ?? [], splitVersion(stem).version);
  },

  'PUT cabinet/bcp/upgrade': ({ device, body: { ids, cabinetIDs } }) => ({
    failedCabinetIDs: ids.flatMap((id) => {
      // Virtual cabinets are left out, as they have no version that a cabinet could be brought to.
      const files = requireLibraryFree(device).cabinetLibraryList.filter(({ type }) => type !== VIRTUAL);
      const { name, version } = getById(files, id, 'library entry');
      // Named cabinets are updated whatever their model is, and take over the model name of the
      // entry. Without names, all cabinets of the entry's model are meant.
      const isMeant = ({ cabinetID, cabinetBaseInfo }: CabinetRecord) =>
        cabinetIDs ? cabinetIDs.includes(cabinetID) : cabinetBaseInfo.modelName === name;
      const cabinets = device.cabinetList.filter(isMeant);
      for (const cabinet of cabinets) {
        // Cabinets that do not take updates stay as they are and are reported as failed below.
        if (!takesUpdate(device, cabinet.cabinetID)) continue;
        cabinet.cabinetBaseInfo.modelName = name;
        cabinet.version = version;
      }
      return listFailing(device, idsOf(cabinets));
    }),
  }),
  'GET cabinet/bcp/export': ({ device, query }) => {
    const { name, version, size } = getEntry(requireLibraryFree(device), BCP, query.id);
    // Spaces after the JSON bring the file up to the size of the entry. Text that is already
    // longer is not cut.
    const bytes = new TextEncoder().encode(JSON.stringify({ name, version }).padEnd(size));
    return { bytes, contentType: 'application/octet-stream' };
  },

  'DELETE cabinet/bcp': ({ device, body }) => deleteEntries(device, BCP, body.ids),
  'DELETE cabinet/rcfgx': ({ device, body }) => deleteEntries(device, RCFGX, body.ids),
  'DELETE vexhub/bcp': ({ getDevice, body }) => {
    for (const { sn, ids } of body.list) deleteEntries(getDevice(sn), BCP, ids);
  },
  'DELETE vexhub/rcfgx': ({ getDevice, body }) => {
    for (const { sn, ids } of body.list) deleteEntries(getDevice(sn), RCFGX, ids);
  },

  'POST vexhub/virtual-cabinet': (step) => {
    const { sn, name, width, height } = step.body;
    const device = requireLibraryFree(step.getDevice(sn));
    // Only virtual cabinets are compared, so a file in the library may have the same name.
    requireFreeName(name, namesOf(device, VIRTUAL));
    device.cabinetLibraryList.push({
      id: nextRecordId(step),
      type: VIRTUAL,
      name,
      version: '',
      size: 0,
      width,
      height,
    });
  },
  'PUT vexhub/virtual-cabinet': ({ getDevice, body: { sn, id, name, width, height } }) => {
    const device = requireLibraryFree(getDevice(sn));
    const entry = getEntry(device, VIRTUAL, id);
    // An entry may keep its own name. Without this test, changing only the width would be refused,
    // since the name is already in the list.
    if (name !== entry.name) requireFreeName(name, namesOf(device, VIRTUAL));
    Object.assign(entry, { name, width, height });
  },
  'DELETE vexhub/virtual-cabinet': ({ state, body }) => {
    for (const id of body.ids) {
      // Ids come without a device, so the owner is searched on all of them. This relies on
      // nextRecordId, which counts for all devices together.
      const owner = Object.values(state.devices).find((device) =>
        entriesOf(device, VIRTUAL).some((entry) => entry.id === id),
      );
      deleteEntries(owner ?? refuse(`no library entry ${id}`), VIRTUAL, [id]);
    }
  },
};

/** Refuses a request while the library is at work. The refusal names the operation that holds the device. */
function requireLibraryFree(device: DeviceState): DeviceState {
  // The library's own work is checked first, so that the refusal can name it. Any other work is
  // left to requireFree.
  const operation = LIBRARY_OPERATIONS.get(device.baseInfo.status);
  return operation ? refuse(`cabinet library busy-${operation}`, ReplyCode.busy) : requireFree(device);
}

/**
 * Name and space are checked before the work starts, so a refused file does not hold the device.
 * The entry is added only when the work ends, to the device passed to the callback, and until then
 * the list and free space are unchanged.
 */
function importEntry(step: Step, device: DeviceState, type: CabinetLibraryKind, stem: string, { size }: UploadedFile) {
  const { name, version } = splitVersion(stem);
  requireFreeName(name, namesOf(device, type));
  // A file that fills the space exactly is still taken.
  if (size > freeBytes(device)) refuse('not enough space');
  workFor(step, device, DeviceBusinessState.isBCPFileImport, CABINET_WORK_MS, (then, held) => {
    held.cabinetLibraryList.push({ id: nextRecordId(then), type, name, version, size });
  });
}

/**
 * Only cabinets that take updates are worked on. The reply lists the others at once, without
 * waiting for the work to end.
 */
function flash(step: Step, device: DeviceState, cabinetIds: number[], version: string) {
  if (cabinetIds.length === 0) refuse('no cabinets named');
  const taking = cabinetIds.filter((id) => takesUpdate(device, id));
  workOnCabinets(step, shareOf(device, taking), DeviceBusinessState.cabinetUpgrading, (_, { cabinets }) => {
    // A file name without a version leaves the cabinet's version as it was.
    for (const cabinet of cabinets) cabinet.version = version || cabinet.version;
  });
  return { failedCabinetIDs: listFailing(device, cabinetIds) };
}

const takesUpdate = ({ failingUpdateIds }: DeviceState, id: number) => !failingUpdateIds.includes(id);
const listFailing = (device: DeviceState, ids: number[]) => ids.filter((id) => !takesUpdate(device, id));

/** Reads name and version from the file's name, such as "Tile 2.6 V1.4.0". The content is not read. */
function splitVersion(stem: string): { name: string; version: string } {
  // The version must stand at the end, after a space, underscore or hyphen, and have at least two
  // numbers. "Receiver V2.1" is split, but "Receiver V9" stays whole as the name, with an empty
  // version.
  const [, name = stem, version = ''] = /^(.+?)[ _-](V\d+(?:\.\d+)+)$/.exec(stem) ?? [];
  return { name, version };
}

function deleteEntries(device: DeviceState, kind: CabinetLibraryKind, ids: number[]): void {
  requireLibraryFree(device);
  // All entries are looked up before the list changes, so an unknown id is refused while the
  // library is still complete.
  const doomed = ids.map((id) => getEntry(device, kind, id));
  device.cabinetLibraryList = device.cabinetLibraryList.filter((entry) => !doomed.includes(entry));
}

const namesOf = (device: DeviceState, kind: CabinetLibraryKind) => entriesOf(device, kind).map(({ name }) => name);

const entriesOf = ({ cabinetLibraryList }: DeviceState, kind: CabinetLibraryKind) =>
  cabinetLibraryList.filter(({ type }) => type === kind);

/**
 * Searches one kind only, so the id of another kind is refused as if it did not exist.
 */
const getEntry = (device: DeviceState, kind: CabinetLibraryKind, id: number) =>
  getById(entriesOf(device, kind), id, 'library entry');

/**
 * Nothing is stored, so deleting an entry gives its space back by itself. Virtual cabinets have
 * size 0 and take none.
 */
const freeBytes = ({ cabinetLibraryList }: DeviceState) =>
  cabinetLibraryList.reduce((free, { size }) => free - size, LIBRARY_BYTES);
