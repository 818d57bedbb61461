import { expect, test } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { getLedScreenGuidsOfDevice } from './ledScreenGuids';

test('only the LED screens that a device has a share in give their guids', () => {
  const share = (sn: string, guid: string, type = ScreenType.LED) => ({
    sn,
    screenInfo: { guid, screenIdObj: { type } },
  });
  const groups = [
    { deviceList: [share('B', 'b1'), share('A', 'a1'), { sn: 'C' }] },
    { deviceList: [share('A', 'a2', ScreenType.normal), share('B', 'b2')] },
    {},
  ];
  expect(getLedScreenGuidsOfDevice('A', groups)).toEqual(['b1', 'a1']);
});
