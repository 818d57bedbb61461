// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { ScreenParts } from './ScreenParts';

afterEach(cleanup);

test('the devices of a screen and of the members of a super screen are told with their models', () => {
  const deviceList = [
    { sn: 'A', name: 'Left', deviceModelName: 'Fyrn3', appender: [] },
    { sn: 'B', name: 'Right', deviceModelName: '', appender: [] },
  ];
  const member = { guid: 'm', name: 'Stage', snList: ['A', 'B'], mosaic: { window: { width: 1, height: 1 } } };
  const readTitles = (fields: object) => {
    const screen = { id: 's', type: ScreenType.normal, deviceList, normalScreenList: [], ...fields };
    const { container } = render(<ScreenParts screen={screen as unknown as ScreenListItem} />);
    return [...container.querySelectorAll('[data-part] > .ellipsis')].map((name) => name.getAttribute('title'));
  };
  expect(readTitles({})).toEqual(['Left (Fyrn3)', 'Right']);
  expect(readTitles({ isSuperScreen: true, normalScreenList: [member] })).toEqual(['Stage\nLeft (Fyrn3)\nRight']);
});
