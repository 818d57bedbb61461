// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { Setting } from '../../../../kit/form/setting';
import { toast } from '../../../../kit/toast/toast';
import { OsdComponentType } from '../../../foundation/enums/layer';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { OsdComponent } from '../../../foundation/types/osd';
import type { EditorLayer } from '../../../layers/editorTypes';
import { OsdWordField } from './OsdWordField';

vi.mock('../../../foundation/logging/logger');

test('words that are given up with Escape are never sent', () => {
  const component = { componentType: OsdComponentType.text, staticText: { word: 'Old', direction: 0 } } as OsdComponent;
  const setting = { set: vi.fn(), findObstacle: vi.fn() } as unknown as Setting<EditorLayer, OsdComponent>;
  render(<OsdWordField component={component} setting={setting} layer={{} as EditorLayer} isDisabled={false} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  fireEvent.change(field, { target: { value: 'New' } });
  fireEvent.keyDown(field, { key: 'Escape' });
  fireEvent.blur(field);
  expect([field.value, vi.mocked(setting.set).mock.calls]).toEqual(['Old', []]);
  cleanup();
});

test('words that are being typed when a take begins stay, with a word, until the field is left after it', async () => {
  const component = { componentType: OsdComponentType.text, staticText: { word: 'Old', direction: 0 } } as OsdComponent;
  const set = vi.fn<Setting<EditorLayer, OsdComponent>['set']>(async () => true);
  const findObstacle = vi.fn<() => MessageId | undefined>(() => 'screen-take-tips');
  const warn = vi.spyOn(toast, 'warning');
  const layer = {} as EditorLayer;
  const draw = (isDisabled: boolean) => (
    <OsdWordField
      layer={layer}
      component={component}
      isDisabled={isDisabled}
      setting={{ set, findObstacle } as unknown as Setting<EditorLayer, OsdComponent>}
    />
  );
  const { rerender, unmount } = render(draw(false));
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  fireEvent.change(field, { target: { value: 'New' } });
  rerender(draw(true));
  fireEvent.blur(field);
  expect([field.disabled, field.readOnly, field.value]).toEqual([false, true, 'New']);
  expect([set.mock.calls, warn.mock.calls.length]).toEqual([[], 1]);

  findObstacle.mockReturnValue(undefined);
  rerender(draw(false));
  await act(() => fireEvent.blur(field));
  expect(set.mock.calls[0]?.[1](component, layer)).toMatchObject({ staticText: { word: 'New' } });
  rerender(draw(true));
  expect([field.disabled, field.value]).toEqual([true, 'Old']);
  unmount();
  expect(warn).toHaveBeenCalledOnce();
});

test('words that the device refuses stay for another try', async () => {
  const component = { componentType: OsdComponentType.text, staticText: { word: 'Old', direction: 0 } } as OsdComponent;
  const set = vi.fn<Setting<EditorLayer, OsdComponent>['set']>(async () => false);
  const setting = { set, findObstacle: vi.fn() } as unknown as Setting<EditorLayer, OsdComponent>;
  render(<OsdWordField component={component} setting={setting} layer={{} as EditorLayer} isDisabled={false} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  fireEvent.change(field, { target: { value: 'New' } });
  await act(() => fireEvent.blur(field));
  expect(field.value).toBe('New');
  await act(() => fireEvent.blur(field));
  expect(set).toHaveBeenCalledTimes(2);
  cleanup();
});
