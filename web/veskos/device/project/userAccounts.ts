import { create } from 'zustand';
import { changeAndRead } from '../../api/changes/confirmChange';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getNodeSecurityInfo } from '../../api/endpoints/deviceList';
import { getNodeAccount, postNodeAccount, putNodeLoginControl } from '../../api/endpoints/maintenance';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { AccountAccess } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceAccount } from '../../foundation/types/deviceMaintenance';
import { encodePassword, getLoggedInUser } from '../core/accessToken';
import { loadSlots } from '../core/loadSlots';
import { valueSetting } from '../settings/valueSetting';

/** Who may log in to which device, and which devices ask for it. What was not read yet is missing. */
interface UserModeState {
  userModeAccountList: readonly { sn: string; data: readonly DeviceAccount[] }[];
  loginControlStatus: Readonly<Record<string, OnOff>>;
}

/** The login control that a request sets. Devices know others, which the console does not use. */
const LOGIN_CONTROL_MODE = 1;

const MAY_OPERATE: readonly AccountAccess[] = [AccountAccess.administrator, AccountAccess.operator];

/** @owner page */
export const useUserModeStore = create<UserModeState>(() => ({ userModeAccountList: [], loginControlStatus: {} }));

const { getState, setState } = useUserModeStore;

const nodeIdOf = (sn: string) => readDeviceBaseInfo(sn)?.nodeId ?? DEFAULT_NODE_ID;

const findAccounts = (sn: string) => getState().userModeAccountList.find((entry) => entry.sn === sn)?.data;

function setLoginControl(sn: string, status: OnOff): void {
  setState((old) => ({ loginControlStatus: { ...old.loginControlStatus, [sn]: status } }));
}

/**
 * How many requests have switched the login control of each device, and how many of them were answered. Both go on in
 * the next project, or else an answer from before would never match. @owner page
 */
const requests = new Map<string, number>();
const answers = new Map<string, number>(); // @owner page
const countOne = (counts: Map<string, number>, sn: string) => counts.set(sn, (counts.get(sn) ?? 0) + 1);

/** The newest reading of each device. A list from before a new account may come after it. @owner request */
const latestReadings = new Map<string, symbol>();

/** Reads from a device who may log in, and whether it asks for that. Gives the first refusal. */
export async function readUserMode(sn: string): Promise<Failure | undefined> {
  const reading = Symbol(sn);
  latestReadings.set(sn, reading);
  const accounts = await loadSlots.use(() => getNodeAccount({ sn }));
  if (isSuccess(accounts) && latestReadings.get(sn) === reading) {
    const entry = { sn, data: accounts.data?.list ?? [] };
    setState(({ userModeAccountList: old }) => ({
      userModeAccountList: [...old.filter((other) => other.sn !== sn), entry],
    }));
  }
  const answered = answers.get(sn);
  const security = await loadSlots.use(() => getNodeSecurityInfo({ nodeId: nodeIdOf(sn) }, { sn }));
  // The operator may have switched it meanwhile, and this answer may be older than that.
  const isCurrent = requests.get(sn) === answered;
  if (isSuccess(security) && isCurrent)
    setLoginControl(sn, security.data?.securityInfo?.deviceUseMode ? OnOff.on : OnOff.off);
  if (!isSuccess(accounts)) return accounts;
  return isSuccess(security) ? undefined : security;
}

const changeLoginControl = valueSetting<OnOff>({
  // Whoever switches it reads it again, once the answer has been counted.
  source: () => undefined,
  read: ({ sn }) => getState().loginControlStatus[sn] ?? OnOff.off,
  draw(edits) {
    for (const { sn, value } of edits) setLoginControl(sn, value);
  },
  send: ([{ value: status }], { sn }) =>
    putNodeLoginControl({ nodeId: nodeIdOf(sn), mode: LOGIN_CONTROL_MODE, status }, { sn }),
});

/**
 * Switches the login control of a device. It is only switched on where somebody could log in; otherwise this asks for
 * an account and changes nothing.
 */
export async function onLoginControlSwitch(sn: string, isOn: boolean, askForAccount: () => void): Promise<void> {
  if (isOn && !findAccounts(sn)?.length) return askForAccount();
  countOne(requests, sn);
  const failure = await changeLoginControl([{ sn, id: 0 }], () => (isOn ? OnOff.on : OnOff.off));
  countOne(answers, sn);
  // The answer alone may have got lost.
  if (failure) await readUserMode(sn);
}

export async function createAccount(sn: string, username: string, password: string): Promise<Failure | undefined> {
  const account = { username, password: encodePassword(password), access: AccountAccess.administrator };
  const isMade = () => Boolean(findAccounts(sn)?.some((one) => one.username === username));
  const read = () => readUserMode(sn);
  return changeAndRead(postNodeAccount(account, { sn }), read, isMade);
}

/** Whether the account with which this console is logged in to a device may operate it. */
export function hasUserAccess(sn: string | undefined): boolean {
  if (!sn) return true;
  const username = getLoggedInUser(sn);
  const account = username && findAccounts(sn)?.find((one) => one.username === username);
  return Boolean(account && MAY_OPERATE.includes(account.access));
}
