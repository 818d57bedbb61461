import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { ModelId } from '../../web/veskos/foundation/enums/device';
import { PluginState } from '../../web/veskos/foundation/enums/plugins';
import type { DeviceState } from '../model/state';
import type { SimulatedService } from '../SimulatedService';
import { RelayClient } from './RelayClient';

/** How long a small desk takes until its companion answers. It reports the companion as running before that. */
const SMALL_DESK_DELAY_MS = 4000;

interface Setting {
  /** The address of this computer. */
  host: string;
  port: number;
  relayPort: number;
  warn(line: string): void;
}

/**
 * Stands in for the page of the companion plug-in, which every device that runs it serves at one port, and the
 * console's own computer too. It has little more than the link by which the real page hands out its buttons.
 */
export class CompanionPages {
  private readonly servers: Server[] = [];
  private readonly relay: RelayClient;

  constructor(
    private readonly service: SimulatedService,
    private readonly setting: Setting,
  ) {
    this.relay = new RelayClient(setting.relayPort);
  }

  /** Starts a page at each address. Where a port is taken or an address is missing, that one page is left out. */
  async start(): Promise<void> {
    const { host, warn } = this.setting;
    const failures: string[] = [];
    const listen = (address: string, answer: (request: IncomingMessage, response: ServerResponse) => void) =>
      this.listen(address, answer).catch((error: Error) => failures.push(error.message));
    await listen(host, (request, response) => this.answer(request, response, 'this console'));
    const devices = Object.values(this.service.state.devices);
    for (const { baseInfo, plugin } of devices) {
      if (plugin.status === PluginState.unSupport) continue;
      await listen(baseInfo.ip, (request, response) => {
        const device = this.service.state.devices[baseInfo.sn];
        if (device && isAnswering(device)) this.answer(request, response, device.baseInfo.deviceName);
        else request.socket.destroy();
      });
    }
    const [reason] = failures;
    if (reason) warn(`${failures.length} companion pages are missing: ${reason}`);
  }

  stop(): void {
    this.relay.stop();
    for (const server of this.servers) server.close().closeAllConnections();
  }

  private async listen(address: string, answer: (request: IncomingMessage, response: ServerResponse) => void) {
    const server = createServer(answer);
    await once(server.listen(this.setting.port, address), 'listening');
    this.servers.push(server);
  }

  private answer({ url = '/' }: IncomingMessage, response: ServerResponse, name: string): void {
    const { pathname } = new URL(url, 'http://127.0.0.1');
    if (pathname === '/connections') {
      response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(drawPage(name));
    } else if (pathname.startsWith('/export/page')) {
      response
        .writeHead(200, {
          'Content-Type': 'application/octet-stream',
          'Content-Disposition': 'attachment; filename="companion-buttons.json"',
        })
        .end(JSON.stringify({ version: 4, type: 'page', from: name }));
    } else if (pathname === '/presses') {
      response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(this.relay.received));
    } else {
      response.writeHead(404).end();
    }
  }
}

function isAnswering({ baseInfo, plugin }: DeviceState): boolean {
  const { status, upgradeStartedAtMs, runsFromMs = 0 } = plugin;
  const delayMs = baseInfo.modelId === ModelId.OrlanMini && runsFromMs > 0 ? SMALL_DESK_DELAY_MS : 0;
  const isRunning = status === PluginState.start && upgradeStartedAtMs === undefined;
  return isRunning && baseInfo.online === 1 && Date.now() >= runsFromMs + delayMs;
}

const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const drawPage = (name: string) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8">
  <title>Simulated companion</title>
  <style>
    body { margin: 0; padding: 24px; background: #20242c; color: #dfe3ea; font: 14px/1.6 system-ui, sans-serif; }
    a { display: inline-block; padding: 6px 16px; border-radius: 6px; background: #3d6fd9; color: #fff; text-decoration: none; }
    li { font-variant-numeric: tabular-nums; }
  </style>
  <h1>Companion of ${escapeHtml(name)}</h1>
  <p>This page stands in for that of the companion plug-in.</p>
  <p><a id="export" href="/export/page/1" target="_blank">Export buttons</a></p>
  <ol id="presses" aria-label="Keys pressed on the console"></ol>
  <script>
    setInterval(async () => {
      const presses = await (await fetch('/presses')).json();
      document.getElementById('presses').replaceChildren(...presses.map((press) => {
        const line = document.createElement('li');
        line.textContent = JSON.stringify(press);
        return line;
      }));
    }, 1000);
  </script>
</html>
`;
