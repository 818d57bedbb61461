import * as v from 'valibot';
import { isRecord } from '../../../common/isRecord';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { panelBtnConfigAtom } from '../../api/stores/devicePageState';
import { FileListOperation } from '../../foundation/enums/consoleSettings';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { consoleNetworkState, fileListState, ptzSignalListState } from '../../foundation/stores/consoleAtoms';
import type { EthernetSettings, PicturePolling, SmartFile } from '../../foundation/types/consoleSettings';
import type { PtzSignalRecord } from '../../foundation/types/peripherals';
import { changeSlideshow } from './changeSlideshow';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { type BodySchema, wholeRecord, withBody } from './readReport';
import type { ServiceReportHandlers } from './reportBus';

type Cameras = readonly PtzSignalRecord[];

const CAMERA = wholeRecord<PtzSignalRecord>({ signalId: id });

const changesCameras = <Body>(schema: BodySchema<Body>, change: (old: Cameras, body: Body) => Cameras) =>
  withBody(schema, (body) => ptzSignalListState.set(change(ptzSignalListState.get(), body)));

/** How long a finished import is shown as such. */
const DONE_MS = 100;

const FILE_CHANGE = wholeRecord<SmartFile & { operationType: FileListOperation }>({
  id,
  operationType: v.enum(FileListOperation),
});

function handleFileListReport({ operationType, ...file }: v.InferOutput<typeof FILE_CHANGE>): void {
  const { fileList } = fileListState.get();
  const change = (next: Partial<ReturnType<typeof fileListState.get>>) =>
    fileListState.set({ ...fileListState.get(), ...next });
  const { name, path, relativePath, openStatus } = file;
  switch (operationType) {
    case FileListOperation.add: {
      const isKnown = fileList.some((one) => one.id === file.id);
      change({ fileList: isKnown ? fileList : [...fileList, file], waitingFiles: [], uploadPercent: 100 });
      setTimeout(() => change({ uploadPercent: 0 }), DONE_MS);
      break;
    }
    case FileListOperation.delete:
      change({ fileList: dropWhere(fileList, (one) => one.id === file.id) });
      break;
    case FileListOperation.update:
      change({
        fileList: changeNamed(fileList, 'id', [file], (old) =>
          mergeReported(old, { name, path, relativePath, openStatus }),
        ),
      });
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
    changeSlideshow,
  ),
  // The report contains either the setting itself or a record with the setting as its field `pollingSetting`.
  [Tag.picturePollingSettingTag]: withBody(recordOf<Record<string, unknown>>(), (body) => {
    const pollingSetting = isRecord(body.pollingSetting) ? body.pollingSetting : body;
    changeSlideshow({ pollingSetting });
  }),
  [Tag.consoleNetworkTag]: withBody(
    v.object({ ethernet: wholeRecord<EthernetSettings>({ infos: v.array(recordOf()) }) }),
    (network) => consoleNetworkState.set(network),
  ),
};
