import { expect, test } from 'vitest';
import { DeviceOnlineState } from '../enums/device';
import { ScreenGroupKind } from '../enums/screen';
import { getBackupDeviceItemClass } from './backupDeviceItemClass';
import { highlightKeyword } from './highlightKeyword';
import { buildScreenGroupOrder } from './screenGroupOrder';

const marked = (text: string) => `<span style="color:#52c1ff;">${text}</span>`;

test.for([
  ['Ab abaB', 'ab', `${marked('Ab')} ${marked('ab')}${marked('aB')}`],
  ['x1+1y x11y', '1+1', `x${marked('1+1')}y x11y`],
  ['a-(1)\\', '-(1)\\', `a${marked('-(1)\\')}`],
  ['<b a="\'">', '', '&lt;b a=&quot;&#39;&quot;&gt;'],
  ['<i>&amp', 'amp', `&lt;i&gt;&amp;${marked('amp')}`],
  ['a<b', '<', `a${marked('&lt;')}b`],
  [undefined, 'a', ''],
] as const)('highlighting in %j the keyword %j', ([text, keyword, markup]) => {
  expect(highlightKeyword(text, keyword)).toBe(markup);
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
