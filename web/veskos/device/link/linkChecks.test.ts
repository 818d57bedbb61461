/*
 * Checks which obstacle is named when devices do not fit together as a group. The helpers build
 * members that pass every check, and each case spoils one or two of their fields. The table runs
 * the whole path from members to message, while the later tests look at the findings behind it and
 * at the small helpers.
 */
import { expect, test } from 'vitest';
import { SfpModuleKind, SubcardOnlineState } from '../../foundation/enums/cards';
import { LinkMode, ModelId } from '../../foundation/enums/device';
import { SignalState } from '../../foundation/enums/interface';
import type { DeviceLinkInfo, SubcardRecord } from '../../foundation/types/device';
import {
  boardIdToLinkCardType,
  countInterfacesWithSignal,
  evaluateLinkGroupConsistency,
  findLinkObstacle,
  type LinkMember,
} from './linkChecks';

const linkInfo = (mode = LinkMode.dualMode, sns = ['A', 'B']): DeviceLinkInfo => ({
  linkId: 'L',
  mode,
  groupInfo: {
    linkName: 'Pair',
    linkCardBoardId: 2,
    groupDevices: sns.map((sn) => ({ sn, modelId: ModelId.Fyrn3, version: '', deviceName: '', ip: '' })),
  },
});
const card = (modelId: number, online = SubcardOnlineState.online, boardId = 0) =>
  ({ slotId: modelId === 31104 ? 99 : 2, modelId, online, boardId }) as SubcardRecord;

/**
 * The group record lists A and B, so a member with another serial number would count as a stranger
 * to its own group.
 */
const member = (sn: string, other: Partial<LinkMember> = {}): LinkMember => ({
  sn,
  deviceName: `Name ${sn}`,
  version: 'V1.5',
  modelId: ModelId.Fyrn3,
  online: 1,
  subcards: [card(31106)],
  linkInfo: linkInfo(),
  ...other,
});
const selm = (sn: string, boardId: number) =>
  member(sn, { modelId: ModelId.Selm1, subcards: [card(31104, SubcardOnlineState.online, boardId)] });

// The third entry is the expected message, and without it nothing may be in the way. Some rows
// spoil two things to fix the order of the messages: offline comes before the version, and the
// version before the board. The model is named last, so its row needs boards that fit each other.
test.for<[string, LinkMember[], string?]>([
  ['two that fit', [member('A'), member('B', { version: '1.5', linkInfo: linkInfo(1, ['B', 'A']) })]],
  ['a group without members', [], 'link-device-linkinfo-mismatch'],
  ['a group of one', [member('A')], 'link-device-linkinfo-mismatch'],
  ['another mode', [member('A'), member('B', { linkInfo: linkInfo(2) })], 'link-device-linkinfo-mismatch Name B'],
  ['no record', [member('A', { linkInfo: undefined }), member('B')], 'link-device-linkinfo-mismatch Name A'],
  ['one offline', [member('A'), member('B', { online: 0, version: 'V2' })], 'link-device-offline'],
  ['other software', [member('A'), member('B', { version: 'V2', subcards: [] })], 'link-device-version-mismatch'],
  ['software that is not known', [member('A'), member('B', { version: '' })]],
  ['no Link card', [member('A'), member('B', { subcards: [card(30976)] })], 'link-device-board-mismatch'],
  ['a dead Link card', [member('A', { subcards: [card(31106, 0)] }), member('B')], 'link-device-board-mismatch'],
  ['two kinds of CXP', [selm('A', 0), selm('B', 1)]],
  ['CXP and QSFP', [selm('A', 0), selm('B', 2)], 'link-device-board-mismatch'],
  ['CXP and an unknown kind', [selm('A', 0), selm('B', 9)], 'link-device-board-mismatch'],
  ['another model', [selm('A', 2), member('B')], 'link-device-model-mismatch'],
])('%s', ([, members, expected]) => {
  // Appends the values to the id, so a row can also expect the name of the device. The trim drops
  // the space that an empty name leaves when there are no members.
  const say = ({ id }: { id: string }, values?: object) => [id, ...Object.values(values ?? {})].join(' ').trim();
  expect(findLinkObstacle(members, say)).toBe(expected);
});

test('devices that are not in a group yet need no records of one', () => {
  const strangers = [member('A', { linkInfo: undefined }), member('B', { linkInfo: undefined })];
  // The last argument skips the comparison of group records. With it left out, the missing record
  // of A would be reported.
  expect(findLinkObstacle(strangers, ({ id }) => id, false)).toBeUndefined();
});

test('the checks name what they have found', () => {
  const { inconsistencies } = evaluateLinkGroupConsistency([
    member('A', { version: 'V2', subcards: [] }),
    member('B', { online: 0, linkInfo: undefined }),
  ]);
  // Models and boards have passed, so they have no key here.
  expect(inconsistencies).toEqual({
    versions: ['V2', 'V1.5'],
    offlineDevices: ['Name B'],
    fyrn3LinkCardIssues: ['Name A: 未找到Link子卡'],
    linkInfoIssues: ['Name B'],
  });
  // A single device ends the evaluation before any comparison, and the reason is put among the
  // offline devices.
  expect(evaluateLinkGroupConsistency([member('A')]).inconsistencies.offlineDevices).toEqual(['设备数量不足']);
});

test('kinds of Link cards, and inputs with a signal', () => {
  const { solderedCXP, pluggableCXP, pluggableQSFP, fallback } = SfpModuleKind;
  expect([0, 1, 2, 3].map(boardIdToLinkCardType)).toEqual([solderedCXP, pluggableCXP, pluggableQSFP, fallback]);
  const states = [SignalState.haveSignalCopy, SignalState.noSignal, undefined].map((state) => ({ state }));
  // A missing list counts as 0, like an empty one. Of the three states only the first is a signal.
  expect([undefined, [], states].map(countInterfacesWithSignal)).toEqual([0, 0, 1]);
});
