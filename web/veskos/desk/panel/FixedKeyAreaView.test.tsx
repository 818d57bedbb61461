// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { MINI_FIXED_KEY_AREA } from '../keys/layouts';
import { FixedKeyAreaView } from './FixedKeyAreaView';
import { getDragItemType } from './getDragItemType';
import { dragSourceAtom } from './itemDrag';

beforeEach(() => showPageLanguage(LocaleId.enUS));

const pointer = (type: string, clientX: number) =>
  new PointerEvent(type, { bubbles: true, button: 0, pointerId: 1, isPrimary: true, clientX, clientY: 0 });

/** Presses a key and moves it. Gives the item that is then being dragged. */
function drag(name: string) {
  // The press goes to the key but the move and the release go to the window. The item is read
  // before the release, while the drag is still on.
  fireEvent(screen.getByRole('button', { name }), pointer('pointerdown', 0));
  fireEvent(window, pointer('pointermove', 40));
  const source = dragSourceAtom.get();
  fireEvent(window, pointer('pointerup', 40));
  return source;
}

test('the fixed keys stand in two groups, and their functions can be dragged from them one at a time', () => {
  // No element is ever found under the pointer, so a drag in this test has no target to land on.
  document.elementFromPoint = () => null;
  const onKeyUp = vi.fn();
  const view = render(<FixedKeyAreaView data={MINI_FIXED_KEY_AREA} onKeyUp={onKeyUp} />, {
    wrapper: PageLanguageProvider,
  });
  // The groups are the slices 0 to 12 and 12 to 14 of the area's keys.
  expect(screen.getAllByRole('toolbar').map(({ children }) => children.length)).toEqual([12, 2]);
  // The text of a key is split at "||" into title and text, and `DeskKey` joins the two with a
  // comma, hence "FTB, 6".
  expect(drag('FTB, 6')).toMatchObject({ keyMode: Key.ftb, areaType: Area.custom });
  expect(onKeyUp).toHaveBeenCalledWith(expect.objectContaining({ keyMode: Key.ftb }));
  // A key without a `keyMode` has no function to hand on. The result also shows that the item of
  // the drag before is gone.
  expect(drag('TEST, 8')).toBeUndefined();

  const other = { id: Key.frz, keyMode: Key.frz, name: 'FRZ' };
  view.rerender(<FixedKeyAreaView data={MINI_FIXED_KEY_AREA} dragSource={other} />);
  // The same key could be dragged above; now the item passed as `dragSource` blocks it.
  expect(drag('FTB, 6')).toBeUndefined();
  view.rerender(<FixedKeyAreaView data={undefined} />);
  expect(screen.queryByRole('button')).toBeNull();
});

// Inputs and gallery backgrounds share one kind. `custom`, the area type that the dragged FTB key
// carries, counts as unknown.
test.for([
  [Area.screen, 'SCREEN'],
  [Area.input, 'SIGNAL'],
  [Area.galleryBkg, 'SIGNAL'],
  [Area.companion, 'COMPANION'],
  [Area.custom, 'UNKNOWN'],
  [Area.printing, 'UNKNOWN'],
] as const)('what belongs to area type %i is dragged as %s', ([areaType, kind]) => {
  expect(getDragItemType(areaType)).toBe(kind);
});
