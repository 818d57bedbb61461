import { cpus, freemem, totalmem } from 'node:os';

const READ_AFTER_MS = 200;

/** The speed and temperature of the one fan, which turns faster the more the processor works. */
const simulateFan = (load: number) => ({
  speedRpm: Math.round(1200 + load * 30),
  temperature: Math.round(35 + load / 3),
});

const sumTimes = () => {
  const times = cpus().map((cpu) => cpu.times);
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);
  return { idle: sum(times.map(({ idle }) => idle)), all: sum(times.map((entry) => sum(Object.values(entry)))) };
};

/** Stands in for the module that reads the sensors of a hardware console: this machine's figures and a made-up fan. */
export default class ConsoleMonitor {
  private last = sumTimes();

  /** Starts only beside a simulated service, so that no real console shows a made-up fan. */
  async startMonitor(): Promise<boolean> {
    const isSimulated = await fetch(`${process.env.VESKO_SIMULATOR_URL}/desk`).then(
      ({ ok }) => ok,
      () => false,
    );
    await new Promise((resolve) => setTimeout(resolve, READ_AFTER_MS));
    return isSimulated;
  }

  async getMonitorInfo() {
    const now = sumTimes();
    const share = 1 - (now.idle - this.last.idle) / (now.all - this.last.all || 1);
    this.last = now;
    const load = Math.round(share * 100);
    const [total, free] = [totalmem(), freemem()];
    return {
      cpu: { name: cpus()[0]?.model, usage: load },
      gpu: null,
      memory: { total, used: total - free, usage: Math.round((1 - free / total) * 100) },
      fanCooling: [simulateFan(load)],
    };
  }

  close(): void {}
}
