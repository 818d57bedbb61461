import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The folder of the plug-in. The build copies it beside the bundle. */
const FOLDER = import.meta.dirname.endsWith('plugin') ? import.meta.dirname : join(import.meta.dirname, 'plugin');

/**
 * What can go wrong within a plug-in. An "incomplete" one offers no functions. The others fail when they are asked: they
 * answer nothing, panic, never end or use up the memory.
 */
export const PLUGIN_FAULTS = ['incomplete', 'silent', 'throwing', 'looping', 'hungry'] as const;
export type PluginFault = (typeof PLUGIN_FAULTS)[number];

const NO_FAULT = 'none      ';

const read = new Map<PluginFault | undefined, Uint8Array>();

/** Reads the plug-in of the simulated devices, with the name of its fault written into it. */
export function readPlugin(fault?: PluginFault): Uint8Array {
  const known = read.get(fault);
  if (known) return known;
  const plugin = readFileSync(join(FOLDER, 'resource.wasm'));
  const place = plugin.indexOf(`fault: ${NO_FAULT}`) + 'fault: '.length;
  plugin.write((fault ?? NO_FAULT).padEnd(NO_FAULT.length), place);
  read.set(fault, plugin);
  return plugin;
}
