import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The folder of the plug-ins. The build copies it beside the bundle. */
const FOLDER = import.meta.dirname.endsWith('plugin') ? import.meta.dirname : join(import.meta.dirname, 'plugin');

const read = new Map<string, Uint8Array>();

/** Reads the plug-in of the simulated devices, or the one that fails whenever it is asked. */
export function readPlugin(name: 'resource' | 'throwing'): Uint8Array {
  const plugin = read.get(name) ?? readFileSync(join(FOLDER, `${name}.wasm`));
  read.set(name, plugin);
  return plugin;
}
