/*
 * Runs the plug-in's `transform` on a small module and compares the whole text that comes out, so
 * both the new paths and the line count are checked. The paths are looked up on disk, so
 * `node_modules` must hold the control library.
 */
import { existsSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { directImports } from './directImports.mjs';

/**
 * The first ending that exists wins, so `x.ts` comes before `x/index.ts`, and `antd/es` ends up as
 * `antd/es/index.js`.
 */
const ENDINGS = ['.ts', '.tsx', '.js', '/index.ts', '/index.js'];

/** Finds files as the build does. */
async function locate(source: string, importer: string) {
  const path = source === 'antd' ? resolve('node_modules/antd/es') : join(dirname(importer), source);
  return { id: ENDINGS.map((ending) => path + ending).find(existsSync) ?? source };
}

test('an import from a collection names the file of each control, on the same lines', async () => {
  const { transform } = directImports() as unknown as {
    transform(code: string, id: string): Promise<{ code: string }>;
  };
  const source = [
    "import { Alert, type AlertProps } from 'antd';",
    'import {',
    '  KitDivider as Line,',
    '  MixedSelect,',
    "} from '../kit/controls/smallControls';",
    "import { useState } from 'react';",
    "import type { Tone } from '../kit/controls/smallControls';",
  ];
  const { code } = await transform.call({ resolve: locate }, source.join('\n'), resolve('web/veskos/Some.tsx'));

  const from = (path: string) => JSON.stringify(resolve(path));
  // The second import spans four lines, so its two replacements share one and three empty lines
  // follow. `KitDivider` is traced through both collections.
  expect(code.split('\n')).toEqual([
    `import { default as Alert } from ${from('node_modules/antd/es/alert/index.js')};`,
    `import { default as Line } from ${from('node_modules/antd/es/divider/index.js')}; import { MixedSelect as MixedSelect } from ${from('web/kit/controls/smallControls/MixedSelect.tsx')};`,
    '',
    '',
    '',
    ...source.slice(5),
  ]);
});
