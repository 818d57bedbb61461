import { isRecord } from '../../../common/isRecord';
import { type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import { DEVICE_PORT } from '../../api/contract/endpoint';
import { postSystemAuthLogin } from '../../api/endpoints/nodeSettings';
import { DEFAULT_LOGIN } from '../../foundation/config/pageKeys';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { EventBus } from '../../foundation/instances/EventBus';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { DeviceRecord } from '../../foundation/types/device';

const STORAGE_KEY = 'device-token-map';
const USER_KEY_PREFIX = 'device-user:';

export type LoginTarget = Pick<DeviceRecord, 'ip' | 'port' | 'protocol'> & { sn?: string };

/** An account on a device. The password is Base64 text, because requests carry it in this form. */
export interface Account {
  username: string;
  password: string;
}

/** "change" names the device that got or lost its token. */
export const tokenEvents = new EventBus<{ change: string }>();

/**
 * The tokens of all devices, as last read from the page's storage. Every request asks for a token, so the stored text
 * is parsed again only when it has changed.
 * @owner page
 */
let known: { text: string | null; tokens: Record<string, unknown> } = { text: null, tokens: {} };

export function getCachedDeviceToken(sn: string | undefined): string | undefined {
  const token = sn && readTokens()[sn];
  return typeof token === 'string' && token ? token : undefined;
}

export const forgetDeviceToken = (sn: string) => storeToken(sn, undefined);

/**
 * Gives the token with which a device accepts requests. Without a stored token this logs in with the console's own
 * account; the result is empty when that login fails.
 */
export async function getDeviceToken(device: LoginTarget): Promise<string> {
  const outcome = getCachedDeviceToken(device.sn) ?? (await logIn(device));
  return typeof outcome === 'string' ? outcome : '';
}

/**
 * Logs in to a device and stores the token that the device gives. The result is this token, or the reply with which the
 * device refused the login.
 */
export async function logIn(device: LoginTarget, account: Account = DEFAULT_LOGIN): Promise<string | Failure> {
  const { sn, ip, port, protocol } = device;
  const reply = await postSystemAuthLogin(account, { ip, port, protocol });
  if (!isSuccess(reply)) return reply;
  const token = reply.data?.token;
  if (!token) return failedReply('no token');
  if (sn) {
    pageStorage.setItem(USER_KEY_PREFIX + sn, account.username);
    storeToken(sn, token);
  }
  return token;
}

/** Gives the name with which the console is logged in to a device. */
export const getLoggedInUser = (sn: string) =>
  getCachedDeviceToken(sn) && (pageStorage.getItem(USER_KEY_PREFIX + sn) ?? DEFAULT_LOGIN.username);

/** Turns a password into the Base64 text in which it travels. */
export const encodePassword = (password: string) => btoa(String.fromCharCode(...new TextEncoder().encode(password)));

export function getDeviceConnectionInfo({ sn }: { sn?: string }) {
  const device = sn ? findKnownDevice(sn) : undefined;
  if (!device) return undefined;
  const { ip = '', port, token = '', protocol = '' } = device;
  return { ip, port: Number(port) || DEVICE_PORT, token, protocol };
}

function storeToken(sn: string, token: string | undefined): void {
  pageStorage.setItem(STORAGE_KEY, JSON.stringify({ ...readTokens(), [sn]: token }));
  tokenEvents.emit('change', sn);
}

function readTokens(): Record<string, unknown> {
  const text = pageStorage.getItem(STORAGE_KEY);
  if (text !== known.text) known = { text, tokens: parseTokens(text) };
  return known.tokens;
}

function parseTokens(text: string | null): Record<string, unknown> {
  try {
    const tokens: unknown = JSON.parse(text ?? '{}');
    return isRecord(tokens) ? tokens : {};
  } catch {
    return {};
  }
}
