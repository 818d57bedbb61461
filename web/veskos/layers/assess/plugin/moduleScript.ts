import goRuntime from 'esbuild-wasm/wasm_exec.js?raw';
import goLicence from './goLicence.txt?raw';
import thread from './moduleThread.js?raw';

/**
 * The script of the thread in which an assessment module runs: Go's support runtime with its licence, and what starts
 * the module under it. The runtime is that of the newest Go, which also serves modules of older versions.
 */
export const MODULE_SCRIPT = `/*\n${goLicence}*/\n${goRuntime}\n${thread}`;
