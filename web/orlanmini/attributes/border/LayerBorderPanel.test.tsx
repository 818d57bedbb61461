// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { LayerBorderType, ModelId } from '../../model/enums';
import { LayerBorderController } from './LayerBorderController';
import { LayerBorderPanel } from './LayerBorderPanel';

const { HARD_OUT, HARD_INNER, SOFT } = LayerBorderType;
const COLOR = { R: 1, G: 2, B: 3, opacity: 1 };
const INITIAL = {
  enable: 1,
  type: HARD_OUT,
  color: COLOR,
  size: { hWidth: { value: 10, min: 2, max: 50 }, vWidth: { value: 20, min: 2, max: 50 } },
};

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

type Props = ComponentProps<typeof LayerBorderPanel>;

function showPanel(changes: Partial<Props> = {}) {
  const [onChange, onStop] = [vi.fn(), vi.fn()];
  const controller = new LayerBorderController();
  const props: Props = {
    controller,
    initialValues: INITIAL,
    deviceType: ModelId.Selm1,
    ...changes,
    onLayerBorderChange: onChange,
    onLayerBorderStopChange: onStop,
  };
  const view = render(<LayerBorderPanel {...props} />);
  return {
    controller,
    onChange,
    onStop,
    change: (next: Partial<Props>) => view.rerender(<LayerBorderPanel {...props} {...next} />),
  };
}

const getSwitch = () => screen.getByRole<HTMLButtonElement>('switch', { name: 'Border' });
const getTypes = () => screen.queryAllByRole<HTMLButtonElement>('button', { name: /^(Hard|Soft|Halo)/ });
const getPicker = () => screen.getByRole<HTMLButtonElement>('button', { name: /^Color:/ });
const getWidths = () => screen.getAllByRole('slider').map((slider) => slider.getAttribute('aria-valuetext'));

test('each change is told with the whole border, and the end of a drag too', async () => {
  const { onChange, onStop, controller } = showPanel();
  fireEvent.click(screen.getByRole('button', { name: 'Soft' }));
  expect(onChange).toHaveBeenLastCalledWith({ type: SOFT }, expect.objectContaining({ type: SOFT, enable: 1 }));
  expect(onStop).not.toHaveBeenCalled();

  const [field] = screen.getAllByRole('spinbutton');
  act(() => field?.focus());
  fireEvent.change(field as HTMLElement, { target: { value: '30' } });
  act(() => field?.blur());
  const size = { hWidth: 30, vWidth: 20, changedFieldKey: 'hWidth' };
  expect(onChange).toHaveBeenLastCalledWith({ size }, expect.objectContaining({ size, type: SOFT }));
  await waitFor(() => expect(onStop).toHaveBeenCalledWith(controller.getBorder()));
  expect(onStop).toHaveBeenCalledOnce();
});

test('its owner drives the panel, and hears of that too', () => {
  const { controller, onChange, change } = showPanel();
  act(() => controller.clearBorder());
  expect(controller.getBorder()).toEqual({
    enable: 1,
    type: HARD_INNER,
    size: { hWidth: 0, vWidth: 0 },
    color: { R: 0, G: 0, B: 0, opacity: 0 },
  });
  expect(getTypes().filter((button) => button.getAttribute('aria-pressed') === 'true')).toEqual([]);

  act(() => controller.setBorder({ enable: 0 }));
  expect(onChange).toHaveBeenLastCalledWith({ enable: 0 }, controller.getBorder());
  change({ initialValues: { ...INITIAL, type: SOFT } });
  expect(controller.getBorder()).toMatchObject({ enable: 0 });
  act(() => controller.resetBorder());
  expect(controller.getBorder()).toMatchObject({ enable: 1, type: SOFT, size: { hWidth: 10, vWidth: 20 } });
});

test('what is off or disabled cannot be changed', () => {
  const { onChange, change } = showPanel({ initialValues: { ...INITIAL, enable: 0 } });
  expect([...getTypes(), getPicker()].every(({ disabled }) => disabled)).toBe(true);
  fireEvent.click(getSwitch());
  expect(onChange).toHaveBeenLastCalledWith({ enable: 1 }, expect.anything());
  expect([...getTypes(), getPicker()].some(({ disabled }) => disabled)).toBe(false);

  change({ isBorderDisabled: true });
  expect([getSwitch(), ...getTypes(), getPicker()].every(({ disabled }) => disabled)).toBe(true);
});

test('differing widths show the least one, and a mixed switch turns to what the border is not', () => {
  const { onChange } = showPanel({
    initialValues: { ...INITIAL, enable: 0 },
    mixed: { enable: true, hWidth: true, color: true },
  });
  expect(getWidths()).toEqual(['Mixed', '20']);
  expect(screen.getByText(/\(Mixed\)/)).toBeDefined();
  fireEvent.click(getSwitch());
  expect(onChange).toHaveBeenLastCalledWith({ enable: 1 }, expect.anything());
});

test('a soft border is grey, and each model has its own types', () => {
  const { change } = showPanel({ initialValues: { ...INITIAL, type: SOFT } });
  expect(getPicker().getAttribute('aria-label')).toBe('Color: #323232');
  expect(getPicker().disabled).toBe(true);
  expect(getTypes()).toHaveLength(5);
  change({ deviceType: ModelId.KetlaPro });
  expect(getTypes().map((button) => button.getAttribute('aria-label'))).toEqual(['Hard-in']);
  change({ deviceType: undefined });
  expect(getTypes()).toEqual([]);
});

test('the owner resets a width, at once or later', () => {
  const applies: ((fields: object) => void)[] = [];
  const { controller, onChange } = showPanel({
    showReset: true,
    onResetItem: (side, apply) => (side === 'hWidth' ? apply({ size: { hWidth: 3, vWidth: 3 } }) : applies.push(apply)),
  });
  const [ofWidth, ofHeight] = screen.getAllByRole('button', { name: 'Reset' });
  fireEvent.click(ofWidth as HTMLElement);
  expect(getWidths()).toEqual(['3', '3']);
  expect(onChange).toHaveBeenCalledOnce();
  fireEvent.click(ofHeight as HTMLElement);
  act(() => applies[0]?.({ enable: 0 }));
  expect(controller.getBorder()).toMatchObject({ enable: 0, size: { hWidth: 3 } });
});
