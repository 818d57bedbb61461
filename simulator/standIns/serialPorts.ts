const PREFIX = 'SIM-POWER-';

async function ask(path: string, body?: object): Promise<Record<string, unknown>> {
  const options = body && { method: 'POST', body: JSON.stringify(body) };
  const reply = await fetch(`${process.env.VESKO_SIMULATOR_URL}/simulator/${path}`, options);
  if (!reply.ok) throw new Error(`The simulator refused ${path}.`);
  return reply.json();
}

/** A serial port for each simulated device, with a power controller that takes the lines "OFF" and "ON". */
export const simulatedPorts = {
  has: (path: string) => path.startsWith(PREFIX),

  /** The ports. There are none where no simulator answers. */
  async list() {
    const { state } = await ask('state').catch(() => ({ state: undefined }));
    const devices = (state as { devices?: object } | undefined)?.devices ?? {};
    return Object.keys(devices).map((sn) => ({ path: PREFIX + sn, manufacturer: 'simulator', serialNumber: sn }));
  },

  async open(path: string, _baudRate: number) {
    const sn = path.slice(PREFIX.length);
    let line = '';
    return {
      async write(text: string): Promise<void> {
        const lines = (line + text).split('\n');
        line = lines.pop() ?? '';
        for (const command of lines) {
          if (command === 'OFF' || command === 'ON') {
            await ask(`devices/${sn}/condition`, { online: command === 'ON' ? 1 : 0 });
          }
        }
      },
      async close(): Promise<void> {},
    };
  },
};
