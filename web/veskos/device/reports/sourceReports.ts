/*
 * Turns what devices report of crops, source groups, source backup and echo into changes of their
 * stored sections. A handler checks the body against a schema and then works out the section's new
 * value from the old one. Crops have no section of their own: they sit inside the inputs of the
 * interface list, so their handlers go through each input.
 */
import * as v from 'valibot';
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { EchoEntry } from '../../foundation/types/echo';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropSourceRecord, SourceGroup } from '../../foundation/types/source';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { dropSourceGroups } from '../sources/dropSourceGroups';
import { changeEach, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { type BodySchema, changesSection, logged, wholeRecord } from './readReport';
import type { ReportHandlers, SignedReport } from './reportBus';

type Crops = readonly CropSourceRecord[];

const CROP = wholeRecord<CropSourceRecord>({
  cropId: id,
  cropIdObj: v.object({ sourceId: id }),
  name: v.string(),
  crop: recordOf(),
});

/**
 * `change` gets one input together with the whole report, and gives back that input's crops.
 */
const changesCrops = <Body>(schema: BodySchema<Body>, change: (input: InterfaceRecord, body: Body) => Crops) =>
  changesSection(Key.interfaceList, schema, (list, body) =>
    changeEach(list, (input) => {
      // An input without a crop list is skipped, while an empty list does reach `change`.
      const crops = input.crops && change(input, body);
      // The same array back means that nothing changed, so the input object is kept too.
      return crops === input.crops ? input : { ...input, crops: [...crops] };
    }),
  );

/**
 * Creating and editing share this. A missing section counts as an empty list here, whereas a
 * deletion leaves it missing.
 */
const putsGroups = changesSection(
  Key.inputSourceGroupList,
  v.array(wholeRecord<SourceGroup>({ groupId: id, groupName: v.string(), sourceList: v.array(recordOf()) })),
  (old = [], groups) => putItems(old, 'groupId', groups),
);

/**
 * The schema asks for crop ids and no input, so each input's list is searched. Crops 4 and 5 with
 * 5 gone leave 4.
 */
const dropsCrops = logged(
  '截取源删除上报',
  changesCrops(listOf({ cropId: id }), ({ crops }, gone) =>
    dropWhere(crops, (crop) => gone.some(({ cropId }) => cropId === crop.cropId)),
  ),
);

/**
 * One report may hold crops of several inputs. Of two crops with `sourceId` 3 and 7, input 3 takes
 * only the first.
 */
export const sourceReportHandlers: ReportHandlers = {
  [Tag.interfaceCropTag]: changesCrops(v.array(CROP), ({ interfaceId, crops }, reported) =>
    putItems(
      crops,
      'cropId',
      reported.filter(({ cropIdObj }) => cropIdObj.sourceId === interfaceId),
    ),
  ),
  [Tag.interfaceCropDeleteTag](report: SignedReport<unknown>) {
    // A report that names no crop is passed over here, because it is not worth a line in the log.
    if (!isEqual(report.protocolData, [])) dropsCrops(report);
  },

  [Tag.sourceGroupCreateTag]: putsGroups,
  [Tag.sourceGroupEditTag]: putsGroups,
  [Tag.sourceGroupDeleteTag]: changesSection(
    Key.inputSourceGroupList,
    listOf({ groupId: id }),
    (old, gone) => old && dropSourceGroups(old, gone),
  ),

  [Tag.sourceBackupTag]: changesSection(
    Key.sourceBackup,
    v.object({ sourceBackup: wholeRecord<SourceBackupSetting>({ enable: id, backup: v.array(recordOf()) }) }),
    keepIfEqual,
  ),

  [Tag.videoEchoStatusTag]: changesSection(
    Key.echoStatusData,
    v.object({ status: id }),
    (old, status) => old && mergeReported(old, status),
  ),
  [Tag.videoEchoLayoutTag]: changesSection(
    Key.echoStatusData,
    v.array(wholeRecord<EchoEntry>({ url: v.string(), echoLayout: v.array(recordOf()) })),
    (old, list) => old && mergeReported(old, { list }),
  ),
};
