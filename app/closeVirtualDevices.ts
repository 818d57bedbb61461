import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import { text } from 'node:stream/consumers';
import { appLog, messageOf } from '../core/log';
import { isRecord } from '../core/packagedConfig';
import type { VirtualDeviceRecord } from '../core/virtualDeviceRegistry';
import { type Clock, pause } from '../platform/clock';
import { openRequest } from '../utils/deviceServiceEndpoint';

export const VIRTUAL_DEVICE_REQUEST_TIMEOUT_MS = 2000;
export const VIRTUAL_DEVICE_REQUEST_MAX_RETRIES = 3;
export const VIRTUAL_DEVICE_REQUEST_RETRY_DELAY_MS = 300;

export interface CloseSetting {
  clock: Clock;
  /** The password of the user "admin" on every virtual device. */
  virtualDeviceAdminPassword: string;
}

interface RequestFacts {
  code?: string;
  httpStatus?: number;
  backendCode?: unknown;
  backendMessage?: unknown;
}

class VirtualDeviceError extends Error {
  constructor(
    message: string,
    readonly facts: RequestFacts,
  ) {
    super(message);
  }
}

/** Asks all virtual devices at once to close. It never fails: what does not close is ended as a process afterwards. */
export async function closeVirtualDevices(devices: unknown, setting: CloseSetting): Promise<void> {
  if (!Array.isArray(devices)) {
    return appLog.warn(`[虚拟设备关闭]跳过: devices不是数组, actualType=${typeof devices}`);
  }
  if (devices.length === 0) return appLog.info('[虚拟设备关闭]跳过: 本进程登记的虚拟设备列表为空');

  const reachable = (devices as VirtualDeviceRecord[]).filter(({ connectUrl }) => connectUrl);
  const unreachable = devices.length - reachable.length;
  if (unreachable > 0) {
    appLog.info(`[虚拟设备关闭]跳过HTTP关闭: connectUrl为空数量=${unreachable}，将在随后按进程补杀`);
  }
  if (reachable.length === 0) return;

  const tasks = reachable.map((device, index) =>
    closeVirtualDeviceWithRetry(device, index, setting).catch((error) => {
      const context = getVirtualDeviceLogContext(device, index);
      appLog.error(`[虚拟设备关闭]任务异常: ${context}, error=${getVirtualDeviceRequestError(error)}`);
      return false;
    }),
  );
  const success = (await Promise.all(tasks)).filter(Boolean).length;
  const failure = reachable.length - success;
  appLog[failure > 0 ? 'error' : 'info'](
    `[虚拟设备关闭]HTTP批量完成: registered=${devices.length}, total=${reachable.length}, success=${success}, failure=${failure}`,
  );
}

export async function closeVirtualDeviceWithRetry(
  device: VirtualDeviceRecord,
  index: number,
  { clock, virtualDeviceAdminPassword }: CloseSetting,
): Promise<boolean> {
  const context = getVirtualDeviceLogContext(device, index);
  const { connectUrl } = device;
  if (!connectUrl) {
    appLog.error(`[虚拟设备关闭]失败: ${context}, reason=connectUrl为空`);
    return false;
  }
  const base = connectUrl.replace(/\/+$/, '');
  const login = { username: 'admin', password: Buffer.from(virtualDeviceAdminPassword).toString('base64') };
  const total = 1 + VIRTUAL_DEVICE_REQUEST_MAX_RETRIES;

  for (let attempt = 1; attempt <= total; attempt++) {
    const start = clock.now();
    let stage = 'login';
    appLog.info(`[虚拟设备关闭]开始第${attempt}/${total}次尝试: ${context}`);
    try {
      const token = readToken(await post(`${base}/vesko/v1/system/auth/login`, login, {}, clock));
      appLog.info(`[虚拟设备关闭][login]成功: ${context}, attempt=${attempt}/${total}`);
      stage = 'close';
      await post(`${base}/vesko/v1/virtual/close`, {}, { Authorization: token }, clock);
      const durationMs = clock.now() - start;
      appLog.info(`[虚拟设备关闭][close]成功: ${context}, attempt=${attempt}/${total}, durationMs=${durationMs}`);
      return true;
    } catch (error) {
      const facts = `${context}, attempt=${attempt}/${total}`;
      const detail = `error=${getVirtualDeviceRequestError(error)}`;
      if (attempt === total) {
        appLog.error(`[虚拟设备关闭][${stage}]最终失败: ${facts}, ${detail}`);
        break;
      }
      const retryDelayMs = VIRTUAL_DEVICE_REQUEST_RETRY_DELAY_MS * attempt;
      appLog.warn(`[虚拟设备关闭][${stage}]失败，将重试: ${facts}, retryDelayMs=${retryDelayMs}, ${detail}`);
      await pause(clock, retryDelayMs);
    }
  }
  return false;
}

const getVirtualDeviceLogContext = ({ deviceName, sn, connectUrl }: VirtualDeviceRecord, index: number) =>
  `index=${index}, name=${deviceName || 'unknown'}, sn=${sn || 'unknown'}, url=${connectUrl || 'unknown'}`;

function getVirtualDeviceRequestError(error: unknown): string {
  const facts = error instanceof VirtualDeviceError ? error.facts : { code: (error as NodeJS.ErrnoException)?.code };
  return JSON.stringify({ message: messageOf(error), ...facts });
}

function readToken(reply: Record<string, unknown>): string {
  const token = isRecord(reply.data) ? reply.data.token : undefined;
  if (typeof token === 'string' && token) return token;
  throw new VirtualDeviceError('登录响应未返回token', { code: 'VIRTUAL_DEVICE_LOGIN_TOKEN_MISSING' });
}

async function post(
  address: string,
  body: object,
  headers: Record<string, string>,
  clock: Clock,
): Promise<Record<string, unknown>> {
  const content = JSON.stringify(body);
  const request = openRequest(new URL(address), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'Content-Length': Buffer.byteLength(content), ...headers },
  });
  const cancel = clock.after(VIRTUAL_DEVICE_REQUEST_TIMEOUT_MS, () =>
    request.destroy(
      Object.assign(new Error(`timeout of ${VIRTUAL_DEVICE_REQUEST_TIMEOUT_MS}ms`), { code: 'ETIMEDOUT' }),
    ),
  );
  // Once the response has come, a failure also shows when its body is read, and is handled there.
  request.on('error', () => {});
  try {
    const [reply] = (await once(request.end(content), 'response')) as [IncomingMessage];
    const answer = parse(await text(reply));
    const httpStatus = reply.statusCode ?? 0;
    if (httpStatus >= 200 && httpStatus < 300) return answer;
    const facts = { httpStatus, backendCode: answer.code, backendMessage: answer.message };
    throw new VirtualDeviceError(`Request failed with status code ${httpStatus}`, facts);
  } finally {
    cancel();
  }
}

function parse(content: string): Record<string, unknown> {
  try {
    const answer: unknown = JSON.parse(content);
    return isRecord(answer) ? answer : {};
  } catch {
    return {};
  }
}
