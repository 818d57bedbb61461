/*
 * Runs each change of groups twice against a mocked request that never answers the change itself:
 * first while the switcher still reports the old groups, then while it reports the result. The
 * first run must tell of the doubt once, by toast or by rejection, and the second must tell
 * nothing. Both ways of telling end in the one list `told`, which tryIt empties as it returns.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { configureKit } from '../../../../kit/config/kitSettings';
import { toastStore } from '../../../../kit/toast/toast';
import { unansweredReply } from '../../../../veskos/api/client/serviceReply';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { SourceGroup } from '../../../../veskos/foundation/types/source';
import { PAGE_MESSAGES_EN_US } from '../../../messages/dictionaries';
import { useSwitcherStore } from '../switcher/switcherStore';
import { createGroup, deleteGroup, editGroup } from './changeGroups';

/**
 * Vitest moves vi.mock above the imports, so the function that its factory uses has to be made by
 * vi.hoisted.
 */
const { request } = vi.hoisted(() => ({ request: vi.fn() }));
vi.mock('../../../client/request', () => ({ request }));

const group = (groupId: number, groupName: string) => ({ groupId, groupName, parentId: -1, sourceList: [] });
const STAGE = group(1, 'Stage');
const IN_DOUBT = PAGE_MESSAGES_EN_US['change-in-doubt'];

test.for([
  ['a new group', () => createGroup(group(0, 'Guests')), [STAGE, group(2, 'Guests')]],
  ['a new group with the name of an old one', () => createGroup(group(0, 'Stage')), [STAGE, group(2, 'Stage')]],
  ['a new name', () => editGroup(group(1, 'Hall')), [group(1, 'Hall')]],
  ['a deletion', () => deleteGroup(1), []],
] as const)('%s counts as made without an answer once the switcher has it, and else as in doubt', async (one) => {
  const [, change, after] = one;
  vi.useFakeTimers();
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  const told: string[] = [];
  onTestFinished(toastStore.subscribe(({ newest }) => newest && told.push(newest.text)));
  onTestFinished(() => void vi.useRealTimers());
  // The mock reads this variable at each call, so assigning it between the two runs changes what
  // the switcher reports.
  let stored: readonly object[] = [STAGE];
  request.mockImplementation(async (name: string) =>
    name.startsWith('GET') ? { code: 0, message: '', data: { sourceGroupList: stored } } : unansweredReply(),
  );
  async function tryIt() {
    useSwitcherStore.setState({ device: { sn: 'A' } as DeviceRecord, groups: [STAGE as unknown as SourceGroup] });
    // The catch is attached before the timers run, so a rejection that comes meanwhile is already
    // handled.
    const outcome = change().catch(({ message }: Error) => void told.push(message));
    await vi.runAllTimersAsync();
    await outcome;
    return told.splice(0);
  }
  expect(await tryIt()).toEqual([IN_DOUBT]);
  stored = after;
  expect(await tryIt()).toEqual([]);
});
