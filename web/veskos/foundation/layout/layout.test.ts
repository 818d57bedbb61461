import { expect, test } from 'vitest';
import { DeviceOnlineState } from '../enums/device';
import { ScreenGroupKind } from '../enums/screen';
import { getBackupDeviceItemClass } from './backupDeviceItemClass';
import { highlightKeyword, highlightSearchText } from './highlightKeyword';
import { buildScreenGroupOrder } from './screenGroupOrder';
import { splitAtKeyword } from './splitAtKeyword';

test.for([
  ['Ab abaB', 'ab', ['', 'Ab', ' ', 'ab', '', 'aB', '']],
  ['x1+1y x11y', '1+1', ['x', '1+1', 'y x11y']],
  ['a-(1)\\', '-(1)\\', ['a', '-(1)\\', '']],
  ['a b', '', ['a b']],
] as const)('the text %j is split at the keyword %j', ([text, keyword, pieces]) => {
  expect(splitAtKeyword(text, keyword)).toEqual(pieces);
});

const marked = (text: string) => `<span style="color:#52c1ff;">${text}</span>`;

test.for([
  ['Ab abaB', 'ab', `${marked('Ab')} ${marked('ab')}${marked('aB')}`],
  ['<b a="\'">', '', '&lt;b a=&quot;&#39;&quot;&gt;'],
  ['<i>&amp', 'amp', `&lt;i&gt;&amp;${marked('amp')}`],
  ['a<b', '<', `a${marked('&lt;')}b`],
  [undefined, 'a', ''],
] as const)('highlighting in %j the keyword %j', ([text, keyword, markup]) => {
  expect(highlightKeyword(text, keyword)).toBe(markup);
  expect(highlightSearchText(text, keyword)).toBe(markup.replaceAll('#52c1ff', '#2D9CDB'));
});

test('the screen order follows the groups, and the screens within each kind', () => {
  const group = (key: ScreenGroupKind, ...ids: number[]) => ({ key, list: ids.map((id) => ({ id })) });
  expect(buildScreenGroupOrder([group(ScreenGroupKind.super, 8, 7), group(ScreenGroupKind.normal, 3)])).toEqual({
    groupOrder: ['super_screen', 'normal_screen'],
    normalOrder: [3],
    superOrder: [8, 7],
  });
});

test.for([
  [{ online: DeviceOnlineState.online, backupInfo: { isMaster: true } }, 'group-device-item-backup-main'],
  [{ online: true }, 'group-device-item-backup-backup'],
  [{ online: DeviceOnlineState.offline, backupInfo: { isMaster: true } }, ''],
  [undefined, ''],
] as const)('the class of the paired device %j', ([device, className]) => {
  expect(getBackupDeviceItemClass(device)).toBe(className);
});
