// The groups of runtimes. The runtime configuration reads them, so this file imports nothing.

/** Where the page runs: a desktop window, a browser, one of the hardware consoles or the small console. */
export type Runtime = 'pc' | 'web' | 'orlan' | 'orlanpro' | 'skelda' | 'skeldapro' | 'orlanmini';

export type RuntimeGroup = readonly Runtime[];

export const BUILD_ENV: { readonly RUNTIME: string } = { RUNTIME: 'pc' };
export const BUILD_RUNTIME = BUILD_ENV.RUNTIME.toLowerCase();

/** The consoles whose main screen can be split between the console and the multiviewer or companion view. */
export const PRO_CONSOLE_RUNTIMES: RuntimeGroup = ['orlanpro', 'skeldapro'];
export const BASIC_CONSOLE_RUNTIMES: RuntimeGroup = ['orlan', 'skelda'];
export const CONSOLE_RUNTIMES: RuntimeGroup = ['orlan', 'orlanpro', 'skelda', 'skeldapro'];
/** All consoles, with the basic ones first. */
export const CONSOLE_RUNTIMES_BASIC_FIRST: RuntimeGroup = [...BASIC_CONSOLE_RUNTIMES, ...PRO_CONSOLE_RUNTIMES];
/** The runtimes on an ordinary computer rather than a console. */
export const SCREEN_RUNTIMES: RuntimeGroup = ['pc', 'web'];
export const NATIVE_RUNTIMES: RuntimeGroup = ['pc', ...CONSOLE_RUNTIMES];
export const ALL_RUNTIMES: RuntimeGroup = [...NATIVE_RUNTIMES, 'web'];
export const RUNTIMES_WITHOUT_SKELDA: RuntimeGroup = ['pc', 'orlan', 'orlanpro', 'skeldapro'];
export const NO_RUNTIMES: RuntimeGroup = [];

/** Whether a runtime belongs to a group. The shell may name an unknown runtime, so any text is allowed. */
export function isRuntimeIn(group: RuntimeGroup, runtime: string | undefined): boolean {
  return group.some((member) => member === runtime);
}
