/*
 * Brings the compiled output under dist up to date, target by target. The paths, sizes and change
 * times of a target's inputs are hashed into a stamp. Where the file in dist/stamps differs from
 * it, or the output is gone, the target is made anew and stamped afterwards. `renew` keeps
 * parallel starts from building at the same time. The order of the targets matters: the tools come
 * first, since a program from dist/tools enciphers the configuration. The packages must be
 * installed before `build` runs.
 */
import { once } from 'node:events';
import { cpSync, existsSync, readdirSync, rmSync, statSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { digest, hasStamp, inProject, writeStamp } from './project.mjs';
import { renew } from './renew.mjs';
import { startStep } from './startStep.mjs';

const APP_ROOT = 'dist/resources/app';
const SHELL_SOURCES = ['app', 'core', 'utils', 'platform'];
const SIMULATOR_SOURCES = ['simulator', 'web/common', 'web/kit/theme', 'web/veskos/foundation', 'web/veskos/api'];

/**
 * These lie outside web, so the pages target has to name them as inputs, or a changed plug-in
 * would leave old pages.
 */
const PAGE_PLUGINS = ['directImports', 'oneLanguage', 'markLogCalls', 'entryPages', 'userManual', 'withoutSchemas'].map(
  (name) => `scripts/${name}.mjs`,
);

/** The parts of the build in the order they are made. Each is made again only when one of its inputs changed. */
const TARGETS = [
  {
    name: 'tools',
    inputs: ['scripts', ...SHELL_SOURCES, ...SIMULATOR_SOURCES],
    output: 'dist/tools',
    make: async () => {
      await bundle({
        entryPoints: {
          launch: 'scripts/launch.ts',
          simulate: 'scripts/simulate.ts',
          chooseHost: 'app/chooseHost.ts',
          ensureBrowser: 'scripts/ensureBrowser.ts',
          ensureChineseFont: 'scripts/ensureChineseFont.ts',
          encipherConfig: 'scripts/encipherConfig.ts',
          consoleMonitor: 'simulator/standIns/consoleMonitor.ts',
          serialPorts: 'simulator/standIns/serialPorts.ts',
          serveDevice: 'simulator/deviceServers/serveDevice.ts',
          writeDeviceServers: 'simulator/deviceServers/writeDeviceServers.ts',
        },
        outdir: 'dist/tools',
        outExtension: { '.js': '.mjs' },
        packages: 'external',
        splitting: true,
      });
      cpSync(inProject('simulator/descriptions'), inProject('dist/tools/descriptions'), { recursive: true });
      cpSync(inProject('simulator/plugin/resource.wasm'), inProject('dist/tools/plugin/resource.wasm'));
      cpSync(inProject('simulator/desk/page'), inProject('dist/tools/page'), { recursive: true });
      // This can be imported only now: `build` has deleted dist/tools, and the bundle above has
      // just written it again.
      const { writeDeviceServers } = await importTool('writeDeviceServers');
      // The path of the program is relative to the folders of the device servers, so that the project can be moved.
      writeDeviceServers(inProject('dist/tools/deviceServers'), '../../../../serveDevice.mjs');
    },
  },
  {
    name: 'shell',
    inputs: SHELL_SOURCES,
    output: `${APP_ROOT}/app`,
    make: async () => {
      await bundle({
        entryPoints: {
          app: 'app/app.ts',
          worker: 'core/worker.ts',
          pageServerThread: 'utils/staticResourceServer/pageServerThread.ts',
        },
        outdir: `${APP_ROOT}/app`,
        outExtension: { '.js': '.mjs' },
        splitting: true,
        // Bundled CommonJS packages still call require for the modules of Node.js.
        banner: {
          js: "import { createRequire as makeRequire } from 'node:module'; const require = makeRequire(import.meta.url);",
        },
      });
      // The serial worker is a process of its own. Its driver has parts that no bundle can hold.
      await bundle({
        entryPoints: ['core/serialPortWorker.ts'],
        outfile: `${APP_ROOT}/wokers/serialPortWorker.mjs`,
        external: ['serialport'],
      });
      // These options replace the defaults of `bundle`, so that the bridge becomes a plain browser
      // script and not a module for Node.js.
      await bundle({
        entryPoints: ['app/bridge.ts'],
        outfile: `${APP_ROOT}/app/bridge.js`,
        platform: 'browser',
        format: 'iife',
      });
    },
  },
  {
    name: 'configuration',
    inputs: ['config.json', 'core/cipher.ts'],
    setting: process.env.VESKO_CONFIG_KEY,
    output: 'dist/resources/config.json',
    // The key goes into the stamp as `setting`, so another key makes this target again although no
    // file changed.
    make: async () =>
      (await importTool('encipherConfig')).encipherConfig(inProject('config.json'), inProject('dist/resources')),
  },
  {
    name: 'start-up pages',
    inputs: ['static'],
    output: `${APP_ROOT}/static`,
    make: () => cpSync(inProject('static'), inProject(APP_ROOT, 'static'), { recursive: true }),
  },
  {
    name: 'pages',
    inputs: ['web', 'docs', 'vite.config.ts', ...PAGE_PLUGINS],
    output: `${APP_ROOT}/web`,
    make: async () => {
      const env = { ...process.env, NODE_ENV: 'production' };
      for (const options of [[], ['--mode', 'windows'], ['--config', 'web/orlanmini/vite.config.ts']]) {
        const command = ['node_modules/vite/bin/vite.js', 'build', ...options];
        // A build that a signal ended gives null here and not 0, so it counts as failed too.
        const [status] = await once(startStep(process.execPath, command, { env, stdio: 'inherit' }), 'close');
        if (status !== 0) throw new Error('The pages could not be built.');
      }
    },
  },
];

/**
 * The inputs are looked up by relative paths, so the working folder has to be the project before
 * `isStale` runs for the first time.
 */
export async function build() {
  process.chdir(inProject());
  await renew(
    'dist',
    () => !TARGETS.some(isStale),
    async () => {
      for (const target of TARGETS.filter(isStale)) {
        console.log(`Building ${target.name}...`);
        // Once the stamp is gone, a target whose making fails or is interrupted stays stale for
        // the next start, and `wasBuilt` no longer takes the build for whole.
        rmSync(getStampFile(target), { force: true });
        rmSync(inProject(target.output), { recursive: true, force: true });
        await target.make();
        // The inputs are described as they were before `make`, since `described` keeps them. A
        // source saved during the build is therefore missing from the stamp, and the next start
        // builds again.
        writeStamp(getStampFile(target), getStamp(target));
      }
    },
  );
}

/** Whether there is a whole build, however old. */
export const wasBuilt = () => TARGETS.every((target) => existsSync(getStampFile(target)));

const getStampFile = ({ name }) => inProject('dist/stamps', name);
/**
 * The lock file and the setup scripts count for every target, so new packages or changed build
 * steps make them all again.
 */
const getStamp = ({ inputs, setting }) =>
  digest(setting, ...[...inputs, 'package-lock.json', 'scripts/setup'].flatMap(describeFiles));
const isStale = (target) => !hasStamp(getStampFile(target), getStamp(target)) || !existsSync(inProject(target.output));

/**
 * On Windows, import() would take the drive letter of a plain path for the scheme of a URL.
 */
export const importTool = (name) => import(pathToFileURL(inProject('dist/tools', `${name}.mjs`)).href);

const described = new Map();

/** Several targets have the same inputs, and looking at thousands of files takes a good part of a start. */
function describeFiles(path) {
  if (!described.has(path)) {
    // A path that does not exist gives an empty list and no error. If it appears later, the stamp
    // changes.
    const stats = statSync(path, { throwIfNoEntry: false });
    const files = [];
    if (stats?.isDirectory()) lookInto(path, files);
    else if (stats) files.push(describeFile(path, stats));
    described.set(path, files);
  }
  return described.get(path);
}

/** Adds the files of a folder. The paths begin at the project, since whole ones take longer to look up. */
function lookInto(folder, files) {
  // Test files are left out, so that editing one does not make a target stale.
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = `${folder}/${entry.name}`;
    if (entry.isDirectory()) lookInto(path, files);
    else if (!path.endsWith('.test.ts') && !path.endsWith('.test.tsx')) files.push(describeFile(path, statSync(path)));
  }
}

/**
 * Contents are not read. A file of 1200 bytes gives a text like "core/worker.ts 1200
 * 1700000000000", so saving it unchanged is enough to make its targets again.
 */
const describeFile = (path, { size, mtimeMs }) => `${path} ${size} ${mtimeMs}`;

async function bundle(options) {
  // Loaded here and not at the top, since `prepare` loads this module before the packages are
  // installed.
  const esbuild = await import('esbuild');
  await esbuild.build({
    absWorkingDir: inProject(),
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'es2023',
    charset: 'utf8',
    logLevel: 'warning',
    ...options,
  });
}
