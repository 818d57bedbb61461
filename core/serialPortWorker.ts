// The serial worker, a process of its own. It drives the power controllers on the serial ports.
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { systemClock } from '../platform/clock';
import { PowerPorts, type SerialPorts } from './PowerPorts';
import { type FromSerialWorker, type SerialParams, SerialRequest, type ToSerialWorker } from './serialProtocol';

/** The serial ports of this computer, and those of simulated devices where there are any. */
async function findPorts(): Promise<SerialPorts> {
  const real = await openRealPorts();
  const standIns = process.env.VESKO_STAND_INS;
  if (!standIns) return real;
  const { simulatedPorts }: { simulatedPorts: SerialPorts & { has(path: string): boolean } } = await import(
    pathToFileURL(join(standIns, 'serialPorts.mjs')).href
  );
  return {
    list: async () => [...(await real.list().catch(() => [])), ...(await simulatedPorts.list())],
    open: (path, baudRate) => (simulatedPorts.has(path) ? simulatedPorts : real).open(path, baudRate),
  };
}

async function openRealPorts(): Promise<SerialPorts> {
  const { SerialPort } = await import('serialport');
  return {
    list: async () => (await SerialPort.list()).map((port) => ({ ...port })),
    async open(path, baudRate) {
      const port = new SerialPort({ path, baudRate, autoOpen: false });
      const complete = (start: (done: (error?: Error | null) => void) => void) =>
        new Promise<void>((resolve, reject) => start((error) => (error ? reject(error) : resolve())));
      await complete((done) => port.open(done));
      // A port that is pulled out must not end the worker. The next write to it fails and tells of it.
      port.on('error', () => {});
      return {
        async write(text) {
          port.write(text);
          await complete((done) => port.drain(done));
        },
        close: async () => (port.isOpen ? complete((done) => port.close(done)) : undefined),
      };
    },
  };
}

const ready = findPorts().then((ports) => new PowerPorts(ports, systemClock));
ready.catch(() => {});

async function answer({ type, param }: ToSerialWorker): Promise<unknown> {
  const ports = await ready;
  if (type === SerialRequest.listPorts) return ports.list();
  if (type === SerialRequest.closeAll) return ports.closeAll();
  if (type === SerialRequest.setUp) {
    const { uartCom, bps } = param as SerialParams[SerialRequest.setUp];
    return ports.setUp(uartCom, bps);
  }
  const { com, powerWaitTime } = param as SerialParams[SerialRequest.powerCycle];
  return ports.runCycle(com, powerWaitTime);
}

async function end(): Promise<void> {
  await ready.then((ports) => ports.closeAll()).catch(() => {});
  process.exit(0);
}

process.on('message', async (request: ToSerialWorker) => {
  if (request.type === SerialRequest.shutDown) return end();
  const reply = (data: unknown) => {
    if (process.connected) process.send?.({ type: request.type, id: request.id, data } satisfies FromSerialWorker);
  };
  await answer(request).then(reply, (error: Error) => {
    console.error(`[serialPortWorker] ${request.type}: ${error.message}`);
    reply(request.type === SerialRequest.listPorts ? null : false);
  });
});
// The worker ends with its connection to the shell, which may have been killed. Ctrl+C in a terminal reaches this
// process too, and must not end it before the power is back on.
process.on('disconnect', () => void end());
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => {});
