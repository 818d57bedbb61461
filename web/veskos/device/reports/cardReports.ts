import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { id, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import type { Change } from '../../foundation/stores/change';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { PtpGroup, SubcardRecord, SubcardSettingState } from '../../foundation/types/device';
import type { VpuBorrowRelation } from '../../foundation/types/deviceSettings';
import { deviceManager } from '../core/DeviceManager';
import { changeEach, changeNamed, keepSame } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, changesSection, logged, oneOrMany, readAgain, wholeRecord } from './readReport';
import type { ReportHandlers, SignedReport } from './reportBus';

const card = { slotId: id, modelId: id };
const choice = v.union([v.number(), v.string()]);

/**
 * Changes the cards of a device in both places where they are stored: in a section of their own and in the device's
 * record.
 */
function changeCards(sn: string, change: Change<readonly SubcardRecord[]>): void {
  deviceManager.changeDeviceSection(sn, Key.subcardList, change);
  deviceManager.changeDeviceSection(sn, Key.baseInfo, (old) => {
    const subcards = old && change(old.subcards);
    return old && subcards && subcards !== old.subcards ? { ...old, subcards: [...subcards] } : old;
  });
}

/**
 * Makes a handler for a report about cards. An entry that names another model than the card in its slot is ignored,
 * because it is about a card that is no longer there.
 */
const setsCards = <Entry extends Pick<SubcardRecord, 'slotId' | 'modelId'>>(
  entry: BodySchema<Entry>,
  toPatch: (entry: Entry) => Patch<SubcardRecord> = (fields) => fields,
) =>
  aboutSection(Key.subcardList, oneOrMany(entry), (sn, entries) =>
    changeCards(sn, (cards) =>
      changeNamed(cards, 'slotId', entries, (old, one) =>
        old.modelId === one.modelId ? mergeReported(old, toPatch(one)) : old,
      ),
    ),
  );

function putState(list: readonly SubcardSettingState[], state: SubcardSettingState): readonly SubcardSettingState[] {
  const at = list.findIndex(({ slotId, modelId }) => slotId === state.slotId && modelId === state.modelId);
  if (at < 0) return [...list, state];
  return keepSame(list, list.with(at, keepIfEqual(list[at], state)));
}

const ANY_FIELDS = v.looseObject(card);
const setsAnyFields = setsCards(ANY_FIELDS);

/** Whether a card is named that the page does not know. It has been plugged in since the device was read. */
const namesNewCard = ({ protocolHeader: { sn }, protocolData }: SignedReport<unknown>) =>
  [protocolData]
    .flat()
    .some(
      (entry) =>
        v.is(ANY_FIELDS, entry) &&
        !readDeviceSubcardList(sn).some(({ slotId, modelId }) => slotId === entry.slotId && modelId === entry.modelId),
    );

const onVpuRelations = logged(
  'VPU借调关系上报',
  changesSection(
    Key.vpu,
    v.object({ relations: v.nullish(v.array(wholeRecord<VpuBorrowRelation>({ slotId: id })), []) }),
    (_, vpu) => vpu,
  ),
);

export const cardReportHandlers: ReportHandlers = {
  [Tag.subcardTag](report: SignedReport<unknown>) {
    setsAnyFields(report);
    if (namesNewCard(report)) readAgain(report.protocolHeader.sn, Key.subcardList);
    // The self-check lists the cards that are plugged in, so it may have changed as well.
    readAgain(report.protocolHeader.sn, Key.selfCheckInfo);
  },
  [Tag.subcardNmosTag]: logged(
    'ST2110子卡NMOS设置上报',
    setsCards(
      v.object({ ...card, controlInterface: choice, registerMode: choice }),
      ({ controlInterface, registerMode }) => ({ nmos: { controlInterface, registerMode } }),
    ),
  ),
  [Tag.subcardFecTag]: logged('ST2110子卡FEC设置上报', setsCards(v.object({ ...card, fecEnable: id }))),
  [Tag.subcardIgmpTag]: logged('ST2110子卡IGMP设置上报', setsCards(v.object({ ...card, igmpVersion: id }))),

  [Tag.subcardStatusTag]: logged(
    '子卡设置状态上报',
    changesSection(
      Key.subCardStatusList,
      oneOrMany(wholeRecord<SubcardSettingState>({ ...card, status: id })),
      // Where a card sits on another, both are in the same slot.
      (old = [], states) => states.reduce(putState, old),
    ),
  ),

  [Tag.subcardPtpTag]: aboutSection(
    Key.subcardList,
    v.object({ slotId: id, ptpInfo: oneOrMany(recordOf<Partial<PtpGroup>>()) }),
    (sn, { slotId, ptpInfo }) =>
      changeCards(sn, (cards) =>
        changeEach(cards, (old) =>
          old.slotId === slotId
            ? mergeReported(old, { ptpInfo: old.ptpInfo?.map((group, at) => mergeReported(group, ptpInfo[at] ?? {})) })
            : old,
        ),
      ),
  ),

  [Tag.vpuRelationTag]: onVpuRelations,
  [Tag.secondVpuRelationTag]: onVpuRelations,
};
