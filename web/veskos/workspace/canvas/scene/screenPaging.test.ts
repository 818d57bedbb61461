import { expect, onTestFinished, test } from 'vitest';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { useEditorStore } from '../../../layers/layerEditorStore';
import {
  computeDrawStartIndex,
  followViewScreens,
  screenPagingAtom,
  setFullscreenScreen,
  turnScreenPage,
} from './screenPaging';

test.each([
  ['abcd', 'axcd', 0, 1],
  ['abcd', 'abcde', 0, 3],
  ['abcd', 'abc', 2, 1],
  ['ab', 'abcde', 1, 0],
  ['abcd', 'abcd', 2, 2],
  ['abcd', 'cd', 2, 0],
])('two at a time, %s becoming %s goes from %i to %i', (before, now, start, expected) => {
  expect(computeDrawStartIndex([...before], [...now], 2, start)).toBe(expected);
});

test('the page stays while one of its screens is shown alone', () => {
  const view = (names: string) =>
    useEditorStore.setState({
      screenListModel: [...names].map((guid) => ({ guid }) as ScreenRecord),
      viewScreenList: [...names],
    });
  const readStart = () => screenPagingAtom.get().drawStartIndex;
  view('abcdefghijkl');
  onTestFinished(followViewScreens());
  setFullscreenScreen('b');
  view('abcdefghijklm');
  expect(readStart()).toBe(0);
  setFullscreenScreen(undefined);
  view('abcdefghijklmn');
  expect(readStart()).toBe(6);
});

test('the edited screen is always one of those in sight', () => {
  const screens = [...'abcdefghijkl'].map((guid) => ({ guid, deviceList: [{}] }) as ScreenRecord);
  const view = (names: string) => useEditorStore.setState({ screenListModel: screens, viewScreenList: [...names] });
  const readEdited = () => useEditorStore.getState().activatedScreen?.guid;
  onTestFinished(() => useEditorStore.setState(useEditorStore.getInitialState()));
  view('abcdefgh');
  useEditorStore.getState().setActivatedScreen({ guid: 'a', sceneType: RegionFlag.PVW });
  onTestFinished(followViewScreens());
  view('abcdefghi');
  expect(readEdited()).toBe('b');
  view('abcdefghijkl');
  turnScreenPage(1);
  expect(readEdited()).toBe('e');
  useEditorStore.getState().setActivatedScreen({ guid: 'a', sceneType: RegionFlag.PVW });
  expect([readEdited(), screenPagingAtom.get().drawStartIndex]).toEqual(['a', 0]);
});
