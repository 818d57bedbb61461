import { appendFileSync, existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { createServer, request as sendRequest } from 'node:http';
import { join } from 'node:path';
import type { Duplex } from 'node:stream';
import type { VirtualIdentity } from '../model/nodes/virtualDevices';
import type { DeviceState } from '../model/state';
import { type FromService, JOIN_PATH, JOIN_PROTOCOL, readMessages, type ToService, writeMessage } from './protocol';

interface LaunchParams extends VirtualIdentity {
  dataPathPrefix: string;
}

const HOST = '127.0.0.1';
/** How long answers that are under way may hold up the end of the process. */
const LAST_ANSWERS_MS = 500;

/**
 * Runs the process that plays one device. It is started with a flag and the launch parameters as JSON. The device
 * itself lives in the simulated service: the process keeps its show, answers on its port, and takes the device with it
 * when it ends.
 */
export function serveDevice(serverFolder: string, [, text = '']: string[]): void {
  const params: LaunchParams = JSON.parse(text);
  const { sn, port, dataPathPrefix } = params;
  const [dataFolder, logFolder] = ['data', 'log'].map((kind) => join(dataPathPrefix, kind, serverFolder, sn)) as [
    string,
    string,
  ];
  for (const folder of [dataFolder, logFolder]) mkdirSync(folder, { recursive: true });
  const showFile = join(dataFolder, 'show.json');
  const service = new URL(process.env.VESKO_SIMULATOR_URL ?? 'http://127.0.0.1:19999');
  let connection: Duplex | undefined;

  function log(line: string): void {
    try {
      appendFileSync(join(logFolder, 'server.log'), `${new Date().toISOString()} ${line}\n`);
    } catch {
      // The folder is missing because the device has been deleted.
    }
  }

  function keepShow(show: DeviceState): void {
    try {
      writeFileSync(`${showFile}.new`, JSON.stringify(show));
      renameSync(`${showFile}.new`, showFile);
    } catch (error) {
      log(`the show is not kept: ${(error as Error).message}`);
    }
  }

  function readKeptShow(): DeviceState | undefined {
    if (!existsSync(showFile)) return undefined;
    try {
      return JSON.parse(readFileSync(showFile, 'utf8'));
    } catch (error) {
      const aside = `${showFile}.damaged-${Date.now()}`;
      renameSync(showFile, aside);
      log(`the show cannot be read (${(error as Error).message}); it is kept as ${aside}`);
      return undefined;
    }
  }

  function end(reason: string, status = 0): void {
    log(`ends: ${reason}`);
    process.exitCode = status;
    server.close(() => process.exit());
    server.closeIdleConnections();
    setTimeout(() => process.exit(), LAST_ANSWERS_MS);
  }

  /** A request to the device's own port needs no headers that name the device. */
  const server = createServer((asked, response) => {
    const headers = { ...asked.headers, ip: HOST, port: String(port) };
    const passed = sendRequest(new URL(asked.url ?? '/', service), { method: asked.method, headers }, (reply) => {
      response.writeHead(reply.statusCode ?? 502, { ...reply.headers, connection: 'close' });
      reply.pipe(response);
    });
    passed.on('error', () => response.destroy());
    asked.pipe(passed);
  });

  function joinService(): void {
    const headers = { Connection: 'Upgrade', Upgrade: JOIN_PROTOCOL };
    const joining = sendRequest(new URL(JOIN_PATH, service), { headers });
    joining.on('error', (error) => end(`no simulated service: ${error.message}`, 1));
    joining.on('response', ({ statusCode }) => end(`the service does not let it join: ${statusCode}`, 1));
    joining.on('upgrade', (_, socket, head) => {
      connection = socket;
      socket.on('error', (error) => log(error.message));
      socket.on('close', () => end('the service is gone'));
      readMessages<FromService>(socket, head, ({ show, end: reason }) => {
        if (show) keepShow(show);
        if (reason) end(reason);
      });
      writeMessage<ToService>(socket, { join: params, kept: readKeptShow() });
    });
    joining.end();
  }

  // Ctrl+C in a terminal reaches this process too, and so does the loss of it. The console closes the device in good order.
  for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => {});
  process.on('SIGTERM', () => (connection ? writeMessage<ToService>(connection, { leave: true }) : process.exit()));
  server.on('error', (error) => end(error.message, 1));
  server.listen(port, HOST, () => {
    log(`plays model ${params.modelId} on port ${port}`);
    joinService();
  });
}
