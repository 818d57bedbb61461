// Refuses imports that the order of the rooms forbids (see docs/architecture.md), and circles of imports. It checks the
// folder that it is started in.
import { existsSync } from 'node:fs';
import { cruise } from 'dependency-cruiser';

const CONSOLE_FLOORS =
  'foundation api device worker sync layers screens scenes inputs workspace desk devices entry'.split(' ');
const FLOORS = ['web/common/', 'web/kit/', ...CONSOLE_FLOORS.map((floor) => `web/veskos/${floor}/`)];
const PLATFORM_INTERFACE = 'platform/(index|clock)\\.ts$';
/** The lowest room of the shell: `core/` without the services of the pages, and without the module that lists both. */
const SHELL_BASE = 'core/(?!back/|index\\.ts$)';

/** Stores of fields and setters only. They import nothing but types, and every page folder may read them. */
const STATE_STORES = 'web/veskos/.*/(deviceListStore|ledScreenStore|screenStore|layerEditorStore)\\.ts$';
const THREAD_FLOORS = '^web/veskos/(worker|sync)/';
/** The folders with rules that the page and the command worker share. */
const SHARED_RULES =
  '^web/veskos/device/(cabinets|capabilities|cards|geometry|layerRules|lists|placement|resources|screenRules|sources|texts)/';
/** The modules that send requests. Features call the named functions of `api/endpoints` instead. */
const SENDERS = '^web/veskos/api/client/(send|httpClients)\\.ts$';
/**
 * Opens the answer to a change. Each of these also reads what the devices have when no answer came. All others have
 * `confirmChange` do it.
 */
const ANSWER_OPENER = '^web/veskos/api/changes/openReply\\.ts$';
const ANSWER_READERS = [
  'api/changes/',
  // A test of the factory that got no answer has failed, and is run again.
  'entry/production/(runner|aging)/',
];
const TESTS = '\\.test\\.tsx?$';
/** The files that say how a page is built. They run on no page. */
const BUILD = '/vite\\.config\\.ts$';

/** What each room may import besides itself. */
const ROOMS = {
  'app/': ['core/', 'utils/', 'platform/'],
  'core/': ['utils/', PLATFORM_INTERFACE],
  'utils/': [SHELL_BASE, PLATFORM_INTERFACE],
  [SHELL_BASE]: [PLATFORM_INTERFACE],
  'platform/': [],
  'simulator/': ['web/common/', 'web/kit/theme/tokens/', 'web/veskos/foundation/enums/', 'web/veskos/api/contract/'],
  // Of the console's three rooms, the small device's page may import only what `findConsoleUse` lets pass.
  'web/orlanmini/': ['web/common/', 'web/kit/', 'web/veskos/foundation/', 'web/veskos/api/', 'web/veskos/device/'],
  ...Object.fromEntries(
    FLOORS.map((floor, level) => [floor, [...FLOORS.slice(0, level), ...(level > 1 ? [STATE_STORES] : [])]]),
  ),
};

const rule = (name, from, to) => ({ name, severity: 'error', from: { pathNot: [TESTS, BUILD], ...from }, to });
const anyOf = (paths) => `^(${paths.join('|')})`;
const usesPackage = (names) => `node_modules/(${names})/`;
const STORE_PACKAGE = new RegExp(usesPackage('zustand'));
const PAGE_ONLY = ['\\.tsx$', STATE_STORES, usesPackage('react|react-dom|antd')];

const forbidden = [
  rule('no-circle', {}, { circular: true }),
  // Virtual modules have no file: the build makes them.
  rule('import-not-found', {}, { couldNotResolve: true, pathNot: '^virtual:' }),
  ...Object.entries(ROOMS).map(([room, allowed]) =>
    rule(
      'against-the-floors',
      { path: `^${room}` },
      { dependencyTypes: ['local'], pathNot: anyOf([room, ...allowed]) },
    ),
  ),
  rule('outside-every-floor', { path: '^web/', pathNot: [TESTS, anyOf(Object.keys(ROOMS))] }, {}),
  rule('state-store-imports-code', { path: STATE_STORES }, { dependencyTypes: ['local'] }),
  rule('worker-uses-the-page', { path: THREAD_FLOORS }, { path: PAGE_ONLY, reachable: true }),
  rule('shared-rule-uses-the-page', { path: SHARED_RULES }, { path: PAGE_ONLY, reachable: true }),
  rule('request-past-its-function', { path: '^(?!web/veskos/api/|tests/)' }, { path: SENDERS }),
  rule(
    'answer-without-reading',
    { path: '^web/', pathNot: [TESTS, `(${ANSWER_READERS.join('|')})`] },
    { path: ANSWER_OPENER },
  ),
  rule('page-uses-node', { path: '^web/' }, { dependencyTypes: ['core'] }),
  rule('browser-driver-outside-tests', { pathNot: '^tests/' }, { path: usesPackage('puppeteer-core') }),
];

const folders = ['app', 'core', 'utils', 'platform', 'simulator', 'web', 'scripts', 'tests'].filter(existsSync);
// The compiled code is what gets read here. Imports of types vanish in it, so types may come from anywhere.
const { output } = await cruise(
  folders,
  { validate: true, ruleSet: { forbidden }, doNotFollow: { path: 'node_modules' }, tsPreCompilationDeps: false },
  { exportsFields: ['exports'], conditionNames: ['import', 'require', 'node', 'default'] },
);

/**
 * Finds what the page of the small devices must not import. It shares the console's rules, but has its own views, texts
 * and state. So it may import no module that leads to a view, a dictionary or a store of the console, however
 * indirectly.
 */
function findConsoleUse(modules) {
  const bySource = new Map(modules.map((module) => [module.source, module]));
  const isStateOrView = ({ source, dependencies }) =>
    /^web\/veskos\/(.*\.tsx$|foundation\/messages\/texts\/)/.test(source) ||
    (source.startsWith('web/veskos/') && dependencies.some(({ resolved }) => STORE_PACKAGE.test(resolved)));
  return modules
    .filter(({ source }) => source.startsWith('web/orlanmini/') && !new RegExp(TESTS).test(source))
    .flatMap((page) => {
      const reached = new Set([page]);
      // The loop also reaches what is added to the set meanwhile.
      for (const { dependencies } of reached) {
        for (const { resolved } of dependencies) if (bySource.has(resolved)) reached.add(bySource.get(resolved));
      }
      const to = [...reached].find(isStateOrView)?.source;
      return to ? [{ rule: { name: 'small-device-page-uses-the-console' }, from: page.source, to }] : [];
    });
}

const read = output.modules.filter(({ source }) => /\.tsx?$/.test(source) && !source.includes('node_modules')).length;
const violations = [...output.summary.violations, ...findConsoleUse(output.modules)];
for (const { rule, from, to } of violations) console.error(`${rule.name}: ${from} -> ${to}`);
if (read === 0) console.error('No TypeScript module was read, so nothing was checked.');
else console.log(`${read} modules read, ${violations.length} imports refused.`);
process.exitCode = read === 0 || violations.length > 0 ? 1 : 0;
