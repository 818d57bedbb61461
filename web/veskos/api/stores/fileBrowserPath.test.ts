/*
 * Gives the path builder one choice per row and compares the arguments of its first call back. A
 * row that expects `undefined` shows that nothing was confirmed, since there is no first call
 * then.
 */
import { expect, test, vi } from 'vitest';
import { buildFileBrowserPath } from './fileBrowserPath';

const path = ['D:', 'show'];

// For 'a.sdp.bin' with '.sdp', the wanted extension does not match at first. '.bin' comes off,
// then '.sdp', and one '.sdp' is put back.
test.for([
  [{ mode: 'import', isMultiple: true, selected: ['a', 'b', 'a'] }, [['D:\\show\\a', 'D:\\show\\b']]],
  [{ mode: 'import', selected: ['a', 'b'] }, ['D:\\show\\a', 'D:\\show\\', 'a']],
  [{ mode: 'import', selected: [] }, undefined],
  [{ mode: 'export', name: 'a:b.bin', extension: '.bin' }, ['D:\\show\\ab.bin', 'D:\\show\\', 'ab.bin']],
  [{ mode: 'export', name: '..\\', extension: '.sdp' }, ['D:\\show\\...sdp', 'D:\\show\\', '...sdp']],
  [{ mode: 'export', name: 'a.sdp.bin', extension: '.sdp' }, ['D:\\show\\a.sdp', 'D:\\show\\', 'a.sdp']],
  [{ mode: 'export', name: ' b.VPRJ', extension: '.vprj ' }, ['D:\\show\\b.vprj', 'D:\\show\\', 'b.vprj']],
  [{ mode: 'export', name: '? ', extension: '.bin' }, undefined],
] as const)('the choice %j gives %j', ([choice, expected]) => {
  const onConfirm = vi.fn();
  buildFileBrowserPath({ path, ...choice }, onConfirm);
  expect(onConfirm.mock.calls[0]).toEqual(expected);
});
