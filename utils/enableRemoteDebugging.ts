import { once } from 'node:events';
import { readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { messageOf } from '../core/log';
import { isRecord } from '../core/packagedConfig';

export const DefaultPorts: Record<string, string> = { vesko: '30000', veckeyboard: '30001', dorazi: '30002' };
const PORT_ATTEMPTS = 10;

export type DebuggingConfig =
  { success: true; config: Record<string, unknown>; path: string } | { success: false; error: 'null' };

export function readDebuggingConfig(desktopPath: string): DebuggingConfig {
  const path = join(desktopPath, 'DebuggingJson.json');
  try {
    const config: unknown = JSON.parse(readFileSync(path, 'utf8'));
    if (isRecord(config)) return { success: true, config, path };
  } catch {
    // Usually there is no file, and a damaged one switches nothing on.
  }
  return { success: false, error: 'null' };
}

/**
 * Finds the remote debugging port that a file on the user's desktop asks for, or 0. The port found is written back, so
 * that whoever wants to attach can read it there.
 */
export async function EnableRemoteDebugging(
  appName: string,
  desktopPath: string,
  defaultPort?: number,
): Promise<number> {
  const file = readDebuggingConfig(desktopPath);
  if (!file.success || !file.config.turnOn) return 0;
  try {
    const wanted = Number.parseInt(String(file.config[appName] ?? defaultPort ?? DefaultPorts[appName] ?? '30000'), 10);
    const port = await findFreePort(wanted);
    if (port > 0) writePortBack(file.path, { ...file.config, [appName]: String(port) });
    return port;
  } catch (error) {
    console.log(`Remote debugging stays off: ${messageOf(error)}`);
    return 0;
  }
}

async function findFreePort(first: number): Promise<number> {
  if (await isFree(first)) return first;
  for (let port = first; port < first + PORT_ATTEMPTS; port++) {
    if (await isFree(port)) {
      console.log(`找到可用端口: ${port}\n使用可用端口: ${port}`);
      return port;
    }
    console.log(`端口 ${port} 被占用，尝试下一个端口`);
  }
  console.log(`在 ${PORT_ATTEMPTS} 次尝试后未找到可用端口\n未找到可用端口`);
  return 0;
}

async function isFree(port: number): Promise<boolean> {
  const server = createServer().listen(port, '127.0.0.1');
  try {
    await once(server, 'listening');
  } catch {
    return false;
  }
  await once(server.close(), 'close');
  return true;
}

function writePortBack(path: string, config: object): void {
  try {
    writeFileSync(path, JSON.stringify(config, null, 2));
  } catch {
    // The port works even when it could not be written there.
  }
}
