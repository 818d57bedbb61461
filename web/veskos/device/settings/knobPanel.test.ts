/*
 * Checks how a knob panel shares out the desk's controls: which selection a value from the desk
 * still reaches, and which of two open panels holds the controls. Rows and callbacks are mocks; a
 * test puts rows in, opens a panel, and then looks at what was bound or turned. The list of open
 * panels belongs to the module and is shared by all panels, so a panel must be the last one opened
 * to bind or move anything.
 */
import { expect, test, vi } from 'vitest';
import type { Row } from '../../../kit/form/useSection';
import { createKnobPanel } from './knobPanel';

const toRow = (unique: string, id: string, turn = vi.fn(() => true)) =>
  ({
    state: { unique, id: [id], kind: 'slider', min: 0, max: 100, step: 1, value: 40, isBindable: true },
    actions: { turn, release: vi.fn() },
  }) as unknown as Row;

function createPanel() {
  const [bindControls, setAttributes] = [vi.fn(), vi.fn()];
  const panel = createKnobPanel({ bindControls, setAttributes, onActive: () => undefined });
  return { ...panel, bindControls, setAttributes };
}

const moveTo = (id: string, value: number) => ({ id: [id], realValue: { unique: 'width', value }, fieldsAttrs: [] });

test('a value for an earlier selection counts only if the control was moved before the click that ended that', () => {
  const { put, remove, open, move } = createPanel();
  const [turnOld, turn] = [vi.fn(() => true), vi.fn(() => true)];
  open();
  put('border', [toRow('width', 'old', turnOld)]);
  remove('border');
  put('border', [toRow('width', 'new', turn)]);
  move(moveTo('old', 50));
  expect(turnOld).not.toHaveBeenCalled();
  // The old row is gone from the sections, but it was kept among the offered ones when it was put
  // in, so the flag lets it be found there.
  move({ ...moveTo('old', 50), isBeforeClick: true });
  expect([turnOld.mock.calls.length, turn.mock.calls.length]).toEqual([1, 0]);
  move(moveTo('new', 50));
  expect(turn).toHaveBeenCalledOnce();
});

test('a dialog takes the controls from the panel behind it, and gives them back', () => {
  const [behind, dialog] = [createPanel(), createPanel()];
  behind.put('border', [toRow('width', 'a')]);
  behind.open();
  const close = dialog.open();
  behind.bindControls.mockClear();
  dialog.put('crop', [toRow('positionX', 'a')]);
  // The panel behind only stores this row. It is bound on closing, when the dialog hands the
  // controls back.
  behind.put('border', [toRow('width', 'b')]);
  expect(behind.bindControls).not.toHaveBeenCalled();
  expect(dialog.bindControls).toHaveBeenLastCalledWith([{ unique: 'positionX' }]);
  close();
  expect(behind.bindControls).toHaveBeenLastCalledWith([{ unique: 'width' }]);
});
