import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { produce } from 'immer';
import type { ConsoleDeviceModel } from '../web/veskos/foundation/enums/deskConfig';
import { CompanionPages } from './companion/CompanionPages';
import { DeskSockets } from './desk/DeskSockets';
import { DESK_PATH } from './desk/deskPage';
import { KeyLights } from './desk/KeyLights';
import { SimulatedDesk } from './desk/SimulatedDesk';
import { followPlans } from './followPlans';
import { KeptFiles } from './KeptFiles';
import { localDisk } from './localDisk';
import type { Crowd } from './model/createSeed';
import { showModel } from './model/desk/keys/panel';
import { greetWithSlideshow } from './model/desk/seedSmartScreen';
import { readFirstState } from './model/firstState';
import { greetWithLiveBkgs } from './model/interfaces/liveBackgrounds';
import { recordPastWeek } from './model/led/planRecords';
import { SimulatedService } from './SimulatedService';
import { createCertificate } from './server/createCertificate';
import { createRequestListener } from './server/createRequestListener';
import { FactorySystem } from './server/FactorySystem';
import { allowOwnPages } from './server/isLocalRequest';
import { KeyboardService } from './server/KeyboardService';
import { PreviewSockets } from './server/PreviewSockets';
import { ReportSockets } from './server/ReportSockets';
import { VirtualDeviceSockets } from './server/VirtualDeviceSockets';
import { StateFile } from './stateFile';

const HOST = '127.0.0.1';
export const DEFAULT_PASSWORD = '907318';
/** How long a request may still be answered after it has sent the console away. */
const REPLY_MS = 100;

/** The options of the simulator. With a `dataFolder` a crowd of devices is still there in later runs. */
export interface SimulatorOptions extends Crowd {
  /** The ports to listen on. `page` is the first port on which the console's own pages may be served. */
  ports: {
    page: number;
    https: number;
    http: number;
    probe: number;
    keyboard: number;
    companion: number;
    relay: number;
  };
  /** The origins of other pages that may use the service. */
  pageOrigins?: readonly string[];
  /** The first three numbers of the devices' addresses, in the loopback range. */
  deviceNetwork: string;
  /** Where the state is kept. Without a folder it lasts as long as the simulator. */
  dataFolder?: string;
  /** The model of the hardware console that this computer plays. A console on a computer names its model itself. */
  deskModel?: ConsoleDeviceModel;
  /** The password of the user "admin" on every device. */
  password?: string;
  warn(line: string): void;
}

export interface Simulator {
  service: SimulatedService;
  sockets: ReportSockets;
  desk: SimulatedDesk;
  keyboard: KeyboardService;
  factory: FactorySystem;
  /** The address of the page that shows `desk`. */
  deskUrl: string;
  httpUrl: string;
  httpsUrl: string;
  stop(): Promise<void>;
}

/** Starts the simulated device service. The probe answers last, when everything else is ready. */
export async function startSimulator({
  ports,
  pageOrigins,
  deviceNetwork,
  dataFolder,
  deskModel,
  password,
  warn,
  ...crowd
}: SimulatorOptions): Promise<Simulator> {
  const stateFile = dataFolder ? new StateFile(dataFolder, warn) : undefined;
  const files = new KeptFiles(dataFolder);
  const seed = produce(readFirstState(deviceNetwork, files, crowd), (draft) => recordPastWeek(draft, Date.now()));
  const sockets = new ReportSockets((message) => desk.receive(message));
  const service = new SimulatedService(stateFile?.load(seed) ?? seed, {
    machine: { password: password || DEFAULT_PASSWORD, now: Date.now, disk: localDisk, files },
    after: (delayMs, action) => setTimeout(action, delayMs).unref(),
    save: (state) => stateFile?.save(state),
    broadcast: (report) => sockets.broadcast(report),
    warn,
  });
  if (deskModel) service.happen(({ state }) => showModel(state.desk, deskModel));
  service.watch(({ consoleSystem }, before) => {
    if (consoleSystem.awayUntilMs !== before.consoleSystem.awayUntilMs)
      setTimeout(() => sockets.disconnectAll(), REPLY_MS);
  });
  const stopPlans = followPlans(service);
  const previews = new PreviewSockets(service);
  const desk = new SimulatedDesk(service);
  const keyLights = new KeyLights(service);
  const greet = () => [...greetWithLiveBkgs(service.state), ...keyLights.greet(), greetWithSlideshow(service.state)];
  const deskSockets = new DeskSockets(desk, service);
  const virtualDevices = new VirtualDeviceSockets(service);
  const keyboard = new KeyboardService();
  const factory = new FactorySystem();
  const companion = new CompanionPages(service, {
    host: HOST,
    port: ports.companion,
    relayPort: ports.relay,
    warn,
  });
  const probe = createSocket('udp4');
  const servers: Server[] = [];
  const isLocalRequest = allowOwnPages(ports, pageOrigins);
  const tools = { service, sockets, files, factory, isLocalRequest };

  async function listen(server: Server, port: number, host: string, sn?: string): Promise<void> {
    server.on('upgrade', (request, socket, head) => {
      if (!isLocalRequest(request)) socket.destroy();
      else if (virtualDevices.serves(request)) virtualDevices.accept(request, socket, head);
      else if (service.isAway) socket.destroy();
      else if (sockets.serves(request)) sockets.accept(request, socket, head, greet());
      else if (deskSockets.serves(request)) deskSockets.accept(request, socket, head);
      else previews.accept(request, socket, head, sn);
    });
    await once(server.listen(port, host), 'listening');
    servers.push(server);
  }

  /** A system may have only one loopback address. The devices are then reached through the service. */
  async function listenAsDevices(): Promise<void> {
    const failures: string[] = [];
    for (const { ip, port, sn } of Object.values(service.state.devices).map(({ baseInfo }) => baseInfo)) {
      const server = createServer(createRequestListener(tools, { ip, port: String(port) }));
      await listen(server, port, ip, sn).catch((error: Error) => failures.push(error.message));
    }
    const [reason] = failures;
    if (reason) warn(`${failures.length} devices show no previews and pass on no files: ${reason}`);
  }

  let stopped: Promise<void> | undefined;
  async function stop(): Promise<void> {
    stopPlans();
    virtualDevices.stop();
    service.stop();
    sockets.stop();
    previews.stop();
    deskSockets.stop();
    companion.stop();
    const closed = [probe, ...servers].map((listener) => once(listener.close(), 'close'));
    for (const server of servers) server.closeAllConnections();
    await Promise.all([...closed, stateFile?.flush()]);
  }

  try {
    const listener = createRequestListener(tools);
    await listen(createSecureServer(createCertificate(HOST), listener), ports.https, HOST);
    await listen(createServer(listener), ports.http, HOST);
    await listenAsDevices();
    // Where the real keyboard service runs, its port is taken, and the console uses that one.
    await listen(createServer(keyboard.createListener(isLocalRequest)), ports.keyboard, HOST).catch((error: Error) =>
      warn(`no on-screen keyboard: ${error.message}`),
    );
    await companion.start();

    probe.on(
      'message',
      (text, sender) => text.toString() === 'ping' && probe.send('pong', sender.port, sender.address, () => {}),
    );
    await once(probe.bind(ports.probe, HOST), 'listening');
    probe.on('error', (error) => warn(`probe: ${error.message}`));
  } catch (error) {
    await stop();
    throw error;
  }

  return {
    service,
    sockets,
    desk,
    keyboard,
    factory,
    deskUrl: `http://${HOST}:${ports.http}${DESK_PATH}`,
    httpUrl: `http://${HOST}:${ports.http}`,
    httpsUrl: `https://${HOST}:${ports.https}`,
    stop: () => (stopped ??= stop()),
  };
}
