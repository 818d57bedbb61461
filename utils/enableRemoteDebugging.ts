import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { messageOf } from '../core/log';
import { readDebuggingConfig } from './debuggingConfig';

export const DefaultPorts: Record<string, string> = { vesko: '30000', veckeyboard: '30001', dorazi: '30002' };
const PORT_ATTEMPTS = 10;

/**
 * Finds the remote debugging port that a file on the user's desktop asks for, or 0. The port found is written back, so
 * that whoever wants to attach can read it there.
 */
export async function EnableRemoteDebugging(
  appName: string,
  desktopPath: string,
  defaultPort?: number,
): Promise<number> {
  const file = await readDebuggingConfig(desktopPath);
  if (!file.success || !file.config.turnOn) return 0;
  try {
    const wanted = Number.parseInt(String(file.config[appName] ?? defaultPort ?? DefaultPorts[appName] ?? '30000'), 10);
    const port = await findFreePort(wanted);
    if (port > 0) await writePortBack(file.path, { ...file.config, [appName]: String(port) });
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

async function writePortBack(path: string, config: object): Promise<void> {
  try {
    await writeFile(path, JSON.stringify(config, null, 2));
  } catch {
    // The port works even when it could not be written there.
  }
}
