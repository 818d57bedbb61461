/*
 * Serves the EDID and SDP files of interfaces for download, upload and removal. An upload is
 * parsed first, then its timing or streams are applied to the target interfaces, and its bytes are
 * kept in the file store under a key that the device remembers per interface. A download looks
 * that key up and otherwise falls back to a file generated from the current settings.
 */
import * as v from 'valibot';
import { id, listOf } from '../../../web/veskos/api/contract/fields';
import type { INTERFACE_FILE_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces/files';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import type { Form } from '../command';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { changeInterfaces } from './changeInterfaces';
import { chooseTiming } from './chooseTiming';
import { readEdid, writeEdid } from './edid';
import { findBackupPort, setSdpFileName, tuneIn } from './ipPorts';
import { getInterface, getSettings } from './lookups';
import { toWholeGroups } from './physicalGroups';
import { reportInterfaces } from './reportInterfaces';
import { readSdp, writeSdp } from './sdp';

const MOST_FILE_BYTES = 1_048_576;

const TARGETS = v.pipe(v.string(), v.parseJson(), listOf({ interfaceId: id }), v.nonEmpty());

// An uploaded file comes back byte for byte. Without one, the file is written from the settings.

export const fileHandlers: Handlers<typeof INTERFACE_FILE_ENDPOINTS> = {
  'GET interface/edid-file'({ device, query, machine }) {
    const { interfaceId, presetTiming, general } = getInterface(device, query.interfaceId);
    // An interface without an upload has no key, so the lookup runs with an empty one and the
    // generated EDID takes over when nothing is found.
    const bytes = machine.files.read(device.edidFiles[interfaceId] ?? '') ?? writeEdid(presetTiming, general.name);
    return { bytes, contentType: 'application/octet-stream' };
  },

  'PUT interface/edid-file'(step) {
    const { device, form, machine } = step;
    const { targets, bytes } = readUpload(form);
    // Parsing comes before any change, so a broken EDID is refused while the interfaces still have
    // their old timing.
    const timing = readEdid(bytes);
    changeInterfaces({ ...step, body: toWholeGroups(device.interfaceList, targets) }, (record) => {
      chooseTiming(device, record, timing, TimingSelect.edidFile);
      device.edidFiles[record.interfaceId] = machine.files.keep(bytes, 'bin');
    });
  },

  'GET interface/sdp-file'({ device, query, machine }) {
    const record = getInterface(device, query.interfaceId);
    const written = writeSdp(record.general.name, getSettings(record, 'streamInfo'), record.presetThumbTiming);
    const bytes = machine.files.read(device.sdpFiles[record.interfaceId] ?? '') ?? Buffer.from(written);
    return { bytes, contentType: 'application/sdp' };
  },

  'PUT interface/sdp-file'(step) {
    const { device, form, machine } = step;
    const { targets, bytes, name } = readUpload(form);
    const [main, second] = readSdp(Buffer.from(bytes).toString());
    for (const { interfaceId } of targets) {
      const record = getInterface(device, interfaceId);
      // The backup port is looked up only if the file describes a second stream. With one stream,
      // the backup port keeps what it had.
      const backup = second && findBackupPort(device, record);
      setSdpFileName(step, device, record, name);
      tuneIn(step, device, record, main.stream, main.timing);
      if (backup) tuneIn(step, device, backup, second.stream, second.timing);
      device.sdpFiles[interfaceId] = machine.files.keep(bytes, 'sdp');
    }
    reportInterfaces(step, device);
  },

  'DELETE interface/sdp-file'(step) {
    const { device, body } = step;
    // The body may be one entry or a list of them, and flat turns both into a list. The stream
    // itself stays tuned.
    for (const { interfaceId } of [body].flat()) {
      setSdpFileName(step, device, getInterface(device, interfaceId), '');
      delete device.sdpFiles[interfaceId];
    }
  },
};

function readUpload({ fields, files }: Form) {
  const targets = v.safeParse(TARGETS, fields.interfaceIds);
  const file = files.find(({ field }) => field === 'file');
  if (!targets.success) refuse('interfaceIds must be a list of {interfaceId}');
  // A missing file gets the same refusal as one over the limit. A file of exactly 1,048,576 bytes
  // still passes.
  if (!file?.bytes || file.size > MOST_FILE_BYTES) refuse('the file is too large');
  return { targets: targets.output, bytes: file.bytes, name: file.name };
}
