import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { getScreenCabinetGroup, putScreenCabinetGroup } from '../../api/endpoints/screens';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import type { CabinetGroupRecord } from '../../foundation/types/topology';

/** The cabinet groups of the LED screens that have been opened. Each group names its screen. */
export const cabinetGroupsAtom = createAtom<readonly CabinetGroupRecord[]>('cabinet-groups', []);

/**
 * Reads the groups of a screen. No report tells of them, so that is done after every change. The answer may come when
 * another screen is open, whose groups then stay.
 */
export async function loadCabinetGroups(guid: string): Promise<void> {
  const reply = await getScreenCabinetGroup({ guid });
  if (!isSuccess(reply)) return;
  const others = cabinetGroupsAtom.get().filter((group) => group.guid !== guid);
  cabinetGroupsAtom.set([...others, ...(reply.data ?? [])]);
}

/** Gives a colour as groups keep it, from what the colour picker gives. */
export const toCabinetGroupColor = (colour: string) => colour.slice(0, 7).toUpperCase();

export const setCabinetGroupName = (groups: readonly CabinetGroupRecord[], name: string) =>
  changeGroups(groups, { name }, '设置箱体组名称调用失败');

export const setCabinetGroupColor = (groups: readonly CabinetGroupRecord[], colour: string) =>
  changeGroups(groups, { color: toCabinetGroupColor(colour) }, '设置箱体组颜色调用失败');

async function changeGroups(
  groups: readonly CabinetGroupRecord[],
  change: Partial<Pick<CabinetGroupRecord, 'name' | 'color'>>,
  complaint: string,
): Promise<boolean> {
  const [first] = groups;
  if (!first) return true;
  const before = cabinetGroupsAtom.get();
  // Each device numbers its own groups, so the device counts too.
  const isChanged = ({ deviceSn, groupId }: CabinetGroupRecord) =>
    groups.some((group) => group.deviceSn === deviceSn && group.groupId === groupId);
  cabinetGroupsAtom.set(before.map((group) => (isChanged(group) ? { ...group, ...change } : group)));
  const snList = [...new Set(groups.map(({ deviceSn }) => deviceSn))];
  const answers = await Promise.all(
    snList.map(async (sn) => {
      const own = groups.filter(({ deviceSn }) => deviceSn === sn);
      const reply = await putScreenCabinetGroup(
        own.map((group) => ({ ...group, ...change })),
        { sn },
      );
      if (isSuccess(reply)) return true;
      logger.error(complaint, reply);
      tellRefusal(sn, reply);
      return false;
    }),
  );
  if (!answers.includes(false)) return true;
  const findOld = ({ deviceSn, groupId }: CabinetGroupRecord) =>
    before.find((group) => group.deviceSn === deviceSn && group.groupId === groupId);
  cabinetGroupsAtom.set(cabinetGroupsAtom.get().map((group) => (isChanged(group) ? (findOld(group) ?? group) : group)));
  // While a colour is chosen, changes overlap, and what was drawn before this one may have been refused as well.
  await loadCabinetGroups(first.guid);
  return false;
}
