/*
 * Starts the check of imports as a program in folders made for it, and compares its exit status
 * and the refusals it prints. The first project consists of tiny files that break a rule or just
 * keep it. The second puts pages of the small device beside copies of the real shared folders, so
 * changes in those can make it fail. The last has no TypeScript to read.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { expect, test, vi } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';

// Each test starts the check as a program, which takes long on a busy machine.
vi.setConfig({ testTimeout: 120_000 });

/** The folders that the small device's page shares with the console, and the two state stores that these read. */
const SHARED_WITH_SMALL_DEVICES = [
  'web/common',
  'web/kit',
  ...['foundation', 'api', 'device', 'screens/stores', 'layers/layerEditorStore.ts'].map(
    (path) => `web/veskos/${path}`,
  ),
];

const check = (files: Record<string, string>) => checkFolder(makeFolder(files));

function checkFolder(cwd: string) {
  const { status, stderr } = spawnSync(process.execPath, [resolve('scripts/checkFloors.mjs')], {
    cwd,
    encoding: 'utf8',
  });
  // Sorted, so that the expected lists need not follow the order in which the check reports.
  return [status, stderr.trim().split('\n').sort()];
}

test('imports upwards and in circles are refused; types and state stores may come from above', () => {
  // The files without a refusal matter as much. api/allowed.ts may import a state store from
  // above, and its type import vanishes when compiled. bypass.test.ts is a test and
  // endpoints/layers.ts lies in api, so both may import send.
  const files = {
    'web/veskos/api/up.ts': "import '../layers/a';",
    'web/veskos/api/allowed.ts':
      "import type { A } from '../layers/a'; import '../screens/screenStore'; export type B = A;",
    'web/veskos/screens/screenStore.ts': '',
    'web/veskos/layers/a.ts': "import './b'; export type A = 1;",
    'web/veskos/layers/b.ts': "import './a';",
    'web/veskos/layers/bypass.ts': "import '../api/client/send'; import type { B } from '../api/allowed';",
    'web/veskos/layers/bypass.test.ts': "import '../api/client/send';",
    'web/veskos/api/endpoints/layers.ts': "import '../client/send';",
    'web/veskos/api/client/send.ts': '',
    'web/veskos/worker/view.ts': "import '../foundation/View';",
    'web/veskos/foundation/View.tsx': '',
    'web/veskos/device/geometry/rule.ts': "import '../../api/allowed';",
    'core/back/index.ts': "import '../../utils/server'; import '../log'; import '../../platform/chromium/host';",
    'core/index.ts': "import './back/index';",
    'core/log.ts': "import '../platform/index'; import '../utils/paths';",
    'utils/paths.ts': '',
    'utils/server.ts': "import '../core/log'; import '../core/back/requests';",
    'core/back/requests.ts': '',
    'platform/chromium/host.ts': '',
    'platform/index.ts': '',
  };
  // geometry/rule.ts imports only from api, which lies below it, but api/allowed.ts leads on to
  // screenStore.ts, and that is the module named. utils/server.ts may use core/log but not
  // core/back/. The circle of a.ts and b.ts gives one line.
  expect(check(files)).toEqual([
    1,
    [
      'against-the-floors: core/back/index.ts -> platform/chromium/host.ts',
      'against-the-floors: core/log.ts -> utils/paths.ts',
      'against-the-floors: utils/server.ts -> core/back/requests.ts',
      'against-the-floors: web/veskos/api/up.ts -> web/veskos/layers/a.ts',
      'no-circle: web/veskos/layers/a.ts -> web/veskos/layers/b.ts',
      'request-past-its-function: web/veskos/layers/bypass.ts -> web/veskos/api/client/send.ts',
      'shared-rule-uses-the-page: web/veskos/device/geometry/rule.ts -> web/veskos/screens/screenStore.ts',
      'worker-uses-the-page: web/veskos/worker/view.ts -> web/veskos/foundation/View.tsx',
    ],
  ]);
});

test('the small-device page gets the rules of the console, but nothing that leads to its views, texts or stores', () => {
  const folder = makeFolder({
    'web/orlanmini/allowed.ts': `
      import '../kit/toast/ToastHost';
      import '../veskos/api/client/transfer';
      import '../veskos/api/contract';
      import '../veskos/device/capabilities/layerFeatures';
      import '../veskos/device/geometry/layerWindow';
      import '../veskos/device/layerRules/layerCopies';
      import '../veskos/device/placement/newLayerWindow';
      import '../veskos/device/resources/resourceVerdict';
      import '../veskos/device/utils/xml/readers';
      import '../veskos/foundation/config/serviceAddress';
      import '../veskos/foundation/enums/device';
      import type { MessageId } from '../veskos/foundation/messages/lookup';
      export type Id = MessageId;`,
    'web/orlanmini/floor.ts': "import '../veskos/sync/rule';",
    'web/veskos/sync/rule.ts': '',
    'web/orlanmini/store.ts': "import '../veskos/device/core/DeviceManager';",
    'web/orlanmini/texts.ts': "import '../veskos/api/changes/tellRefusal';",
    'web/orlanmini/view.ts': "import '../veskos/foundation/ui/IconButton';",
  });
  // These paths are relative, so the tests must be started in the root of the project.
  for (const path of SHARED_WITH_SMALL_DEVICES) {
    cpSync(path, join(folder, path), { recursive: true, filter: (file) => !file.includes('.test.') });
  }
  // The check knows a store by an import that resolves to zustand in node_modules, so the packages
  // must be found from this folder.
  symlinkSync(resolve('node_modules'), join(folder, 'node_modules'));
  const refused = 'small-device-page-uses-the-console: web/orlanmini';
  // The list is exact, so it also shows that allowed.ts and the copied folders break no rule. For
  // store.ts and texts.ts the check names the first match on its way through real code, so only
  // part of that path is fixed. view.ts imports its view directly.
  expect(checkFolder(folder)).toEqual([
    1,
    [
      'against-the-floors: web/orlanmini/floor.ts -> web/veskos/sync/rule.ts',
      expect.stringMatching(`${refused}/store.ts -> web/veskos/.*[sS]tore`),
      expect.stringContaining(`${refused}/texts.ts -> web/veskos/foundation/messages/texts/`),
      `${refused}/view.ts -> web/veskos/foundation/ui/IconButton.tsx`,
    ],
  ]);
});

test('a check that has read nothing fails', () => {
  // A text file is no module, so the count of modules read is 0, and that alone makes the status
  // 1.
  expect(check({ 'web/notes.txt': '' })).toEqual([1, [expect.stringContaining('nothing was checked')]]);
});
