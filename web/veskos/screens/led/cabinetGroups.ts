import { createQueue } from '../../../common/createQueue';
import { isEqual } from '../../../common/isEqual';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import { getScreenCabinetGroup, putScreenCabinetGroup } from '../../api/endpoints/screens';
import { ownedBy } from '../../api/stores/owners';
import { lasting } from '../../api/stores/terms';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import type { CabinetGroupRecord } from '../../foundation/types/topology';

/** The cabinet groups of the LED screens that have been opened. Each group names its screen. */
export const cabinetGroupsAtom = ownedBy('project', createAtom<readonly CabinetGroupRecord[]>('cabinet-groups', []));

/**
 * Requests name all fields of a group, so one that arrives late would bring old ones back. So would a reading that was
 * answered before a change.
 */
const inTurn = createQueue(lasting, undefined);

/**
 * Reads the groups of a screen, once the changes under way are answered. No report tells of groups, so that is done
 * before and after every change. Gives the reason when it has failed.
 */
export const loadCabinetGroups = (guid: string): Promise<Failure | undefined> => inTurn(() => readGroups(guid));

/** Reads the groups of a screen now. The answer may come when another screen is open, whose groups then stay. */
async function readGroups(guid: string): Promise<Failure | undefined> {
  const reply = await getScreenCabinetGroup({ guid });
  if (!isSuccess(reply)) return reply;
  const [known, groups] = [cabinetGroupsAtom.get(), reply.data ?? []];
  const isOwn = (group: CabinetGroupRecord) => group.guid === guid;
  // Every change has the whole wall put together anew.
  if (!isEqual(known.filter(isOwn), groups)) {
    cabinetGroupsAtom.set([...known.filter((group) => !isOwn(group)), ...groups]);
  }
  return undefined;
}

/** Gives a colour as groups keep it, from what the colour picker gives. */
export const toCabinetGroupColor = (colour: string) => colour.slice(0, 7).toUpperCase();

export const setCabinetGroupName = (groups: readonly CabinetGroupRecord[], name: string) =>
  changeGroups(groups, { name }, '设置箱体组名称调用失败');

export const setCabinetGroupColor = (groups: readonly CabinetGroupRecord[], colour: string) =>
  changeGroups(groups, { color: toCabinetGroupColor(colour) }, '设置箱体组颜色调用失败');

/** The newest change of each kind. While a colour is being picked, only the last one waits for its turn. */
const newest = ownedBy('project', new Map<string, object>());

/** Changes groups on all their devices. True when these have taken it, or when a newer change has taken its place. */
function changeGroups(
  groups: readonly CabinetGroupRecord[],
  change: Partial<Pick<CabinetGroupRecord, 'name' | 'color'>>,
  complaint: string,
): Promise<boolean | undefined> {
  // Each device numbers its own groups, so the device counts too.
  const isSame = (a: CabinetGroupRecord) => (b: CabinetGroupRecord) =>
    a.deviceSn === b.deviceSn && a.groupId === b.groupId;
  const draw = () =>
    cabinetGroupsAtom.set(
      cabinetGroupsAtom.get().map((group) => (groups.some(isSame(group)) ? { ...group, ...change } : group)),
    );
  const kind = JSON.stringify([Object.keys(change), groups.map(({ deviceSn, groupId }) => [deviceSn, groupId])]);
  newest.set(kind, change);
  const before = cabinetGroupsAtom.get();
  draw();

  return inTurn(async (isOpen) => {
    const [first] = groups;
    if (!first || newest.get(kind) !== change) return true;
    newest.delete(kind);
    // The refusal of an earlier change may have taken this one off the page.
    draw();
    const answers = await Promise.all(
      [...new Set(groups.map(({ deviceSn }) => deviceSn))].map(async (sn) => {
        const own = groups.filter(({ deviceSn }) => deviceSn === sn);
        // A request names the members too. Another console may change them at any time, also before a repetition.
        const send = async (): Promise<ChangeReply> => {
          const now = await getScreenCabinetGroup({ guid: first.guid });
          if (!isSuccess(now)) return now;
          const changed = own.map((group) => ({ ...(now.data?.find(isSame(group)) ?? group), ...change }));
          return isOpen() ? putScreenCabinetGroup(changed, { sn }) : cancelledReply();
        };
        const failure = await repeatChange(send, { isOpen });
        if (!failure) return true;
        logger.error(complaint, failure);
        tellRefusal(sn, failure);
        return false;
      }),
    );
    if (!answers.includes(false)) return true;
    if (!isOpen()) return false;
    cabinetGroupsAtom.set(
      cabinetGroupsAtom
        .get()
        .map((group) => (groups.some(isSame(group)) ? (before.find(isSame(group)) ?? group) : group)),
    );
    // What was drawn before this change may have been refused as well, or never sent.
    await readGroups(first.guid);
    return false;
  });
}
