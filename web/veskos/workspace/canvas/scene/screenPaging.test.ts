import { expect, onTestFinished, test } from 'vitest';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { computeDrawStartIndex, followViewScreens, screenPagingAtom, setFullscreenScreen } from './screenPaging';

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
