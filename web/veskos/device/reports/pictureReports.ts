import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PictureProgress, PictureRecord } from '../../foundation/types/picture';
import { deviceManager } from '../core/DeviceManager';
import { notePictureImport } from '../pictures/pictureAddress';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { aboutSection, changesSection, readAgain, wholeRecord } from './readReport';
import { isOwnReport, type ReportHandlers, type SignedReport } from './reportBus';

const NAMED_PICTURE = v.object({ pictureId: id });

const WHOLE_PICTURE = wholeRecord<PictureRecord>({
  pictureId: id,
  pictureObj: recordOf(),
  general: recordOf(),
  path: v.array(recordOf()),
});

const setsProgress = aboutSection(
  Key.pictureProgress,
  wholeRecord<PictureProgress>({ percent: v.number() }),
  (sn, progress, { protocolHeader }) => {
    const isForeign = Boolean(protocolHeader?.source) && !isOwnReport(protocolHeader);
    deviceManager.changeDeviceSection(sn, Key.pictureProgress, () => ({ ...progress, isForeign }));
  },
);

export const pictureReportHandlers: ReportHandlers = {
  // Some devices report only the id of a new picture, and no device reports how much space is left. So the pictures are
  // read again.
  [Tag.pictureImportTag]({ protocolHeader: { sn }, protocolData: picture }: SignedReport<unknown>) {
    if (v.is(NAMED_PICTURE, picture)) notePictureImport(sn, picture.pictureId);
    if (v.is(WHOLE_PICTURE, picture)) {
      const added: PictureRecord = { ...(picture as PictureRecord), process: 'finish' };
      deviceManager.changeDeviceSection(sn, Key.pictureList, (old) => putItems(old, 'pictureId', [added]));
    }
    readAgain(sn, Key.pictureList);
  },
  [Tag.pictureDeleteTag]: aboutSection(Key.pictureList, listOf({ pictureId: id }), (sn, gone) => {
    deviceManager.changeDeviceSection(sn, Key.pictureList, (old) =>
      dropWhere(old, (picture) => gone.some(({ pictureId }) => pictureId === picture.pictureId)),
    );
    readAgain(sn, Key.pictureCapacity);
  }),
  [Tag.pictureChangeNameTag]: changesSection(
    Key.pictureList,
    v.object({ pictureId: id, name: v.string() }),
    (old, entry) =>
      changeNamed(old, 'pictureId', [entry], (picture, { name }) => mergeReported(picture, { general: { name } })),
  ),
  [Tag.pictureProgressTag]: setsProgress,
  [Tag.snapshotProgressTag]: setsProgress,
};
