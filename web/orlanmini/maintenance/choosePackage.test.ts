import { afterEach, expect, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../../simulator/model/nodes/upgradePackage';
import { configureKit } from '../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../messages/dictionaries';
import type { SmallDesk } from '../stores/miniPageStore';
import { choosePackage } from './choosePackage';

const DESK = { modelId: 29711, version: 'V1.5.0' } as SmallDesk;

afterEach(() => vi.unstubAllGlobals());

const answerWith = (version: string, modelId = DESK.modelId) => ({
  code: 0,
  data: { packPath: '/desk.img', packInfo: { version, modelId }, file: writeUpgradePackage({ version, modelId }) },
});

test.for([
  ['newer', async () => answerWith('V2.0.0'), { path: '/desk.img', version: 'V2.0.0', isOlder: false }],
  ['older', async () => answerWith('V1.0.0'), { path: '/desk.img', version: 'V1.0.0', isOlder: true }],
  ['for another model', async () => answerWith('V2.0.0', 30006), expect.stringContaining('another model')],
  ['damaged', async () => ({ code: 102 }), expect.stringContaining('damaged')],
  ['out of reach', () => Promise.reject(new Error('no window')), expect.stringContaining('could not be read')],
] as const)('a package that is %s', async ([, upgrade, outcome]) => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  vi.stubGlobal('window', { desktopBridge: { upgrade } });
  expect(await choosePackage(DESK, () => {})).toEqual(outcome);
});
