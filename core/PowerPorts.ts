import { type Clock, pause } from '../platform/clock';

/** An open serial port. */
export interface SerialLine {
  /** Writes a text, and resolves once that has left the computer. */
  write(text: string): Promise<void>;
  close(): Promise<void>;
}

/** The serial ports of a computer. */
export interface SerialPorts {
  list(): Promise<{ path: string; [fact: string]: unknown }[]>;
  open(path: string, baudRate: number): Promise<SerialLine>;
}

/** How long a power cycle leaves the power off. */
export const POWER_OFF_MS = 5000;
const DEFAULT_BAUD_RATE = 9600;

interface PowerPort {
  line: SerialLine;
  baudRate: number;
  /** Ends a running power cycle early. It switches the power on again before it reports that it was given up. */
  giveUp?: () => void;
  cycle?: Promise<boolean>;
}

/** The power controllers behind the serial ports. Whatever happens, power that was switched off comes on again. */
export class PowerPorts {
  private readonly opened = new Map<string, PowerPort>();
  /** The ports that are being closed. Their power may still be off. */
  private readonly closing = new Set<Promise<void>>();

  constructor(
    private readonly ports: SerialPorts,
    private readonly clock: Clock,
  ) {}

  list = () => this.ports.list();

  async setUp(path: string, baudRate: number): Promise<boolean> {
    const known = this.opened.get(path);
    if (known?.baudRate === baudRate) return true;
    if (known) await this.close(path, known);
    this.opened.set(path, { line: await this.ports.open(path, baudRate), baudRate });
    return true;
  }

  /** Switches off and on, and then waits for the device to start. Resolves to whether nothing cut this short. */
  async runCycle(path: string, waitMs: number): Promise<boolean> {
    if (!this.opened.has(path)) await this.setUp(path, DEFAULT_BAUD_RATE);
    const port = this.opened.get(path);
    if (!port || port.cycle) return false;
    port.cycle = this.switchOffAndOn(port, waitMs).finally(() => {
      port.cycle = undefined;
      port.giveUp = undefined;
    });
    return port.cycle;
  }

  /**
   * Closes all ports, and waits also for those that an earlier call is closing. The worker ends after this, and a port
   * that fails must not make it end before the others have their power back.
   */
  async closeAll(): Promise<boolean> {
    for (const [path, port] of this.opened) void this.close(path, port);
    const outcomes = await Promise.allSettled(this.closing);
    for (const outcome of outcomes) if (outcome.status === 'rejected') throw outcome.reason;
    return true;
  }

  private async switchOffAndOn(port: PowerPort, waitMs: number): Promise<boolean> {
    let isGivenUp = false;
    const givenUp = new Promise<void>((resolve) => {
      port.giveUp = () => {
        isGivenUp = true;
        resolve();
      };
    });
    try {
      await port.line.write('OFF\n');
      await Promise.race([pause(this.clock, POWER_OFF_MS), givenUp]);
    } finally {
      await port.line.write('ON\n');
    }
    await Promise.race([pause(this.clock, waitMs), givenUp]);
    return !isGivenUp;
  }

  private close(path: string, port: PowerPort): Promise<void> {
    this.opened.delete(path);
    const closed = this.switchOnAndClose(port).finally(() => this.closing.delete(closed));
    this.closing.add(closed);
    return closed;
  }

  private async switchOnAndClose(port: PowerPort): Promise<void> {
    port.giveUp?.();
    await port.cycle?.catch(() => {});
    await port.line.close();
  }
}
