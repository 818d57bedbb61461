/*
 * Answers the requests about the slide show, the documents and the timecode of the smart screen.
 * Changes to the picture list end in showPictures, which numbers the pictures anew, keeps the
 * start picture valid and reports the result. Documents are copied from the simulated disk into
 * the file store, and each change to one is reported with the kind of operation. Timecode requests
 * only choose the fields to change and leave the rest to changeTimecode.
 */
import { basename, extname } from 'node:path';
import type { SMART_SCREEN_ENDPOINTS } from '../../../web/veskos/api/contract/desk/smartScreen';
import { FileListOperation } from '../../../web/veskos/foundation/enums/consoleSettings';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { SmartFile, StaticPicture } from '../../../web/veskos/foundation/types/consoleSettings';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { Step } from '../transact';
import { toDiskPath } from './diskPath';
import { keepPicture } from './keepPicture';
import { nextId } from './nextId';
import { changeTimecode, parseTimeMs, readTimecode } from './timecode';

const MAX_PICTURE_COUNT = 100;
/**
 * 20 MiB, or 20,971,520 bytes; a picture of exactly that size still passes.
 */
const MAX_PICTURE_BYTES = 20 * 1024 * 1024;
/**
 * Looks only at the ending and ignores case: "Plan.DOCX" and "plan.doc" match, "plan.doc.zip" does
 * not.
 */
const DOCUMENT_NAME = /\.(txt|pdf|docx?|pptx?|xlsx?)$/i;

export const smartScreenHandlers: Handlers<typeof SMART_SCREEN_ENDPOINTS> = {
  'GET vexhub/video-station/smartscreen/staticpicture': ({ state }) => state.picturePolling.pictureList,

  'POST vexhub/video-station/smartscreen/staticpicture'(step) {
    // Works on a copy, so the list in the state stays as it was when a later file of the form is
    // refused.
    const pictures = [...step.state.picturePolling.pictureList];
    // Counts the whole form at once: with 98 pictures, two more are accepted and three are refused
    // before one is stored.
    if (pictures.length + step.form.files.length > MAX_PICTURE_COUNT) refuse('too many pictures');
    for (const { name, size, bytes } of step.form.files) {
      if (!bytes || size > MAX_PICTURE_BYTES) refuse(`${name} is too large`);
      const path = keepPicture(step.machine.files, bytes);
      // The id is taken from the growing copy, so several pictures in one form get different ids.
      pictures.push({ id: nextId(pictures.map(({ id }) => id)), path, order: pictures.length + 1 });
    }
    showPictures(step, pictures);
  },

  'PUT vexhub/video-station/smartscreen/staticpicture'(step) {
    const { picturePolling } = step.state;
    const { startId, pollingSetting, pictureList = [] } = step.body;
    // A missing startId, or 0, leaves the start picture as it is; an unknown one is refused.
    if (startId) picturePolling.startId = getPicture(step, startId).id;
    // Merges the settings, so those that the request leaves out keep their values.
    Object.assign(picturePolling.pollingSetting, pollingSetting);
    // Without a pictureList the order stays the same, but the slide show is still reported. The
    // report below then carries the settings alone.
    orderPictures(step, pictureList);
    step.report(null, DeviceReportTag.picturePollingSettingTag, { pollingSetting: picturePolling.pollingSetting });
  },

  'PUT vexhub/video-station/smartscreen/staticpicture/order': (step) => orderPictures(step, step.body),

  'DELETE vexhub/video-station/smartscreen/staticpicture'(step) {
    const deleted = step.body.ids.map((id) => getPicture(step, id));
    // Compares the objects themselves, which works because getPicture returns the entries of this
    // very list.
    const remaining = step.state.picturePolling.pictureList.filter((picture) => !deleted.includes(picture));
    showPictures(step, remaining);
  },

  'GET vexhub/video-station/file/smart-file-list': ({ state }) => state.smartFiles,

  'POST vexhub/video-station/file/smart-file-add'(step) {
    for (const { name, path } of step.body) addDocument(step, name, path);
  },

  'PUT vexhub/video-station/file/smart-file-update'(step) {
    const document = getDocument(step, 'id', step.body.id);
    document.openStatus = step.body.openStatus;
    reportDocument(step, FileListOperation.update, document);
  },

  'DELETE vexhub/video-station/file/smart-file-del'(step) {
    for (const { id } of step.body) deleteDocument(step, getDocument(step, 'id', id));
  },

  'PUT vexhub/video-station/system/fileChange'(step) {
    const { path, operationType } = step.body;
    // A file change names its document by path, not by id. A new document has no name yet and gets
    // the last part of its path.
    if (operationType === FileListOperation.add) return addDocument(step, basename(toDiskPath(path)), path);
    const document = getDocument(step, 'path', path);
    if (operationType === FileListOperation.delete) return deleteDocument(step, document);
    // For the remaining operations the content is read from the disk again, and the document then
    // points to the newly kept copy.
    document.relativePath = keepDocument(step, path);
    reportDocument(step, operationType, document);
  },

  'GET vexhub/video-station/smartscreen/timecode': readTimecode,

  'PUT vexhub/video-station/smartscreen/timecode/capture': (step) =>
    changeTimecode(step, { captureTime: readTimecode(step).time }),

  'PUT vexhub/video-station/smartscreen/timecode/playstate': (step) => changeTimecode(step, { state: step.body.state }),

  'PUT vexhub/video-station/smartscreen/timecode/source': (step) =>
    changeTimecode(step, { selectedSource: step.body.selectedSource }),

  'PUT vexhub/video-station/smartscreen/timecode/time': (step) =>
    changeTimecode(step, { positionMs: parseTimeMs(step.body.time, step.state.timecode.fps) }),

  'PUT vexhub/video-station/smartscreen/timecode/start-endTime'(step) {
    const { startTime, endTime } = step.body;
    // Compares the times as text, which matches their order in time as long as all parts have
    // leading zeros, as in "00:00:00:00" and "02:00:00:00". Equal times are refused too.
    if (startTime >= endTime) refuse('the start must lie before the end');
    changeTimecode(step, { startTime, endTime });
  },

  'PUT vexhub/video-station/smartscreen/timecode/fps': (step) => changeTimecode(step, { fps: step.body.fps }),

  'PUT vexhub/video-station/smartscreen/timecode/memory'(step) {
    const { userBit, isFrameDisplay, isKeepOutput } = step.body;
    changeTimecode(step, { userBit, isFrameDisplay, isKeepOutput });
  },
};

function getPicture({ state }: Step, id: number): StaticPicture {
  return state.picturePolling.pictureList.find((picture) => picture.id === id) ?? refuse(`no picture ${id}`);
}

/** Puts the named pictures at their places. The others fill the remaining places, in the order that they had. */
function orderPictures(step: Step, places: Omit<StaticPicture, 'path'>[]): void {
  // The pictures themselves are the keys, so a picture named twice takes the later order, and an
  // unknown id is refused before anything moves.
  const orderOf = new Map(places.map(({ id, order }) => [getPicture(step, id), order]));
  const pictures = step.state.picturePolling.pictureList.filter((picture) => !orderOf.has(picture));
  // Inserts from the lowest place up, since a later insertion further forward would push a placed
  // picture back. With A, B, C, D and the wish for D at 1 and A at 3, B and C remain, then come D,
  // B, C and at last D, B, A, C.
  for (const [picture, order] of [...orderOf].sort(([, a], [, b]) => a - b)) {
    // An order below 1 means the front, and one past the end puts the picture last.
    pictures.splice(Math.max(order - 1, 0), 0, picture);
  }
  showPictures(step, pictures);
}

function showPictures({ state: { picturePolling }, report }: Step, pictures: StaticPicture[]): void {
  // Orders run from 1 without gaps, whatever the caller passes in.
  picturePolling.pictureList = pictures.map(({ id, path }, place) => ({ id, path, order: place + 1 }));
  // If the start picture is gone, the first one takes over; an empty list gives 0, an id that
  // nextId does not give out.
  if (!pictures.some(({ id }) => id === picturePolling.startId)) picturePolling.startId = pictures[0]?.id ?? 0;
  report(null, DeviceReportTag.picturePollingTag, picturePolling);
}

function getDocument<Field extends 'id' | 'path'>({ state }: Step, field: Field, value: SmartFile[Field]): SmartFile {
  return state.smartFiles.find((document) => document[field] === value) ?? refuse(`no document ${value}`);
}

function keepDocument({ machine }: Step, path: string): string {
  // The ending is checked before the disk is read, so other kinds of file are never copied.
  if (!DOCUMENT_NAME.test(path)) refuse(`${path} is no document`);
  return machine.files.keep(machine.disk.read(toDiskPath(path)), extname(path));
}

function addDocument(step: Step, name: string, path: string): void {
  const { smartFiles } = step.state;
  const id = nextId(smartFiles.map((document) => document.id));
  // keepDocument may refuse the path, so the document joins the list only after this succeeds.
  const document = { id, name, path, relativePath: keepDocument(step, path), openStatus: OnOff.off };
  smartFiles.push(document);
  reportDocument(step, FileListOperation.add, document);
}

function deleteDocument(step: Step, document: SmartFile): void {
  // An open document must first be closed through smart-file-update.
  if (document.openStatus) refuse(`${document.name} is open`);
  reportDocument(step, FileListOperation.delete, document);
  step.state.smartFiles = step.state.smartFiles.filter(({ id }) => id !== document.id);
}

function reportDocument({ report }: Step, operationType: FileListOperation, document: SmartFile): void {
  // The operation stands beside the document's own fields in one flat object.
  report(null, DeviceReportTag.fileListChangeTag, { operationType, ...document });
}
