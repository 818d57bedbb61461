/*
 * Takes in what the service reports about the console: cameras, documents, slide show, panel keys,
 * roaming state and network. Each handler pairs a schema with a function through withBody. Most of
 * these functions derive a new value from the old one by `change` on a kept value of serviceData,
 * while panel keys and upload progress are set directly in their atoms.
 */
import * as v from 'valibot';
import { isRecord } from '../../../common/isRecord';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { panelBtnConfigAtom } from '../../api/stores/devicePageState';
import { FileListOperation } from '../../foundation/enums/consoleSettings';
import { KvmRoamingState } from '../../foundation/enums/peripherals';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { fileListState } from '../../foundation/stores/consoleAtoms';
import type { EthernetSettings, PicturePolling, SmartFile } from '../../foundation/types/consoleSettings';
import type { PtzSignalRecord } from '../../foundation/types/peripherals';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { type BodySchema, wholeRecord, withBody } from './readReport';
import type { ServiceReportHandlers } from './reportBus';
import { keptCameras, keptDocuments, keptNetwork, keptPictures, keptRoaming, keptSlideshow } from './serviceData';

type Cameras = readonly PtzSignalRecord[];

const CAMERA = wholeRecord<PtzSignalRecord>({ signalId: id });

/**
 * The tags differ in how they treat known cameras: a status is merged into the camera, an update
 * replaces it whole, and an addition skips ids that are already listed.
 */
const changesCameras = <Body>(schema: BodySchema<Body>, change: (old: Cameras, body: Body) => Cameras) =>
  withBody(schema, (body) => keptCameras.change((old) => change(old, body)));

/** How long a finished import is shown as such. */
const DONE_MS = 100;

const FILE_CHANGE = wholeRecord<SmartFile & { operationType: FileListOperation }>({
  id,
  operationType: v.enum(FileListOperation),
});

/**
 * `operationType` only selects the branch and is split off here, so that it is not stored with the
 * file.
 */
function handleFileListReport({ operationType, ...file }: v.InferOutput<typeof FILE_CHANGE>): void {
  const { name, path, relativePath, openStatus } = file;
  switch (operationType) {
    case FileListOperation.add: {
      // A file that is already listed leaves the list as it is, so a repeated report adds no
      // duplicate.
      keptDocuments.change((old) => (old.some((one) => one.id === file.id) ? old : [...old, file]));
      fileListState.set({ ...fileListState.get(), waitingFiles: [], uploadPercent: 100 });
      // The state is read again when the timer fires. Reusing the object from above would undo
      // whatever changed in between, such as newly waiting files.
      setTimeout(() => fileListState.set({ ...fileListState.get(), uploadPercent: 0 }), DONE_MS);
      break;
    }
    case FileListOperation.delete:
      keptDocuments.change((old) => dropWhere(old, (one) => one.id === file.id));
      break;
    case FileListOperation.update:
      // Only these four fields are merged, so an update does not touch anything else stored for
      // the file.
      keptDocuments.change((list) =>
        changeNamed(list, 'id', [file], (old) => mergeReported(old, { name, path, relativePath, openStatus })),
      );
  }
}

/** Handlers for what the service reports about the console itself and its cameras. */
export const consoleReportHandlers: ServiceReportHandlers = {
  [Tag.signalStatusTag]: changesCameras(listOf({ signalId: id, status: id }), (old, entries) =>
    changeNamed(old, 'signalId', entries, mergeReported),
  ),
  [Tag.signalAddTag]: changesCameras(v.array(CAMERA), (old, cameras) =>
    putItems(
      old,
      'signalId',
      cameras.filter((camera) => !old.some(({ signalId }) => signalId === camera.signalId)),
    ),
  ),
  [Tag.signalUpdateTag]: changesCameras(CAMERA, (old, camera) => changeNamed(old, 'signalId', [camera], () => camera)),
  [Tag.signalDeleteTag]: changesCameras(v.array(id), (old, gone) =>
    dropWhere(old, ({ signalId }) => gone.includes(signalId)),
  ),

  [Tag.fileListChangeTag]: withBody(FILE_CHANGE, handleFileListReport),

  [Tag.keysStateTag]: withBody(v.union([v.array(recordOf()), recordOf()]), (states) => panelBtnConfigAtom.set(states)),

  [Tag.picturePollingTag]: withBody(
    wholeRecord<PicturePolling>({ startId: id, pollingSetting: recordOf(), pictureList: v.array(recordOf()) }),
    ({ pictureList, ...others }) => {
      // The pictures are kept apart from the slide show, so one report feeds two kept values.
      keptPictures.change(() => pictureList);
      // `pollingSetting` is replaced as a whole here, whereas the report about the setting alone
      // merges it.
      keptSlideshow.change((old) => ({ ...old, ...others }));
    },
  ),
  // The report contains either the setting itself or a record with the setting as its field `pollingSetting`. It may
  // name only what has changed, as the requests do.
  [Tag.picturePollingSettingTag]: withBody(recordOf<Record<string, unknown>>(), (body) => {
    // Both forms end up the same: { pollingSetting: { a: 1 } } and { a: 1 } each give { a: 1 }.
    const pollingSetting = isRecord(body.pollingSetting) ? body.pollingSetting : body;
    keptSlideshow.change((old) => mergeReported(old, { pollingSetting }));
  }),
  [Tag.mediaStateTag]: withBody(v.object({ mediaState: v.enum(KvmRoamingState) }), ({ mediaState }) =>
    keptRoaming.change(() => mediaState),
  ),
  [Tag.consoleNetworkTag]: withBody(
    v.object({ ethernet: wholeRecord<EthernetSettings>({ infos: v.array(recordOf()) }) }),
    (network) => keptNetwork.change(() => network),
  ),
};
