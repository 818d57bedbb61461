import { spawnSync } from 'node:child_process';
import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';

function check(files: Record<string, string>) {
  const { status, stderr } = spawnSync(process.execPath, [resolve('scripts/checkFloors.mjs')], {
    cwd: makeFolder(files),
    encoding: 'utf8',
  });
  return [status, stderr.trim().split('\n').sort()];
}

test('imports upwards and in circles are refused; types and state stores may come from above', () => {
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
    'core/host.ts': "import '../platform/chromium/host'; import '../platform/index';",
    'platform/chromium/host.ts': '',
    'platform/index.ts': '',
  };
  expect(check(files)).toEqual([
    1,
    [
      'against-the-floors: core/host.ts -> platform/chromium/host.ts',
      'against-the-floors: web/veskos/api/up.ts -> web/veskos/layers/a.ts',
      'no-circle: web/veskos/layers/a.ts -> web/veskos/layers/b.ts',
      'request-past-its-function: web/veskos/layers/bypass.ts -> web/veskos/api/client/send.ts',
      'shared-rule-uses-the-page: web/veskos/device/geometry/rule.ts -> web/veskos/screens/screenStore.ts',
      'worker-uses-the-page: web/veskos/worker/view.ts -> web/veskos/foundation/View.tsx',
    ],
  ]);
});

test('a check that has read nothing fails', () => {
  expect(check({ 'web/notes.txt': '' })).toEqual([1, [expect.stringContaining('nothing was checked')]]);
});
