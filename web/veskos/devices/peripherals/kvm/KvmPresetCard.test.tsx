// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { putMediaKvmPreset } from '../../../api/endpoints/videoStation';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { KvmPresetCard } from './KvmPresetCard';
import { createKvmPresetStore } from './kvmPresetStore';

vi.mock('../../../api/endpoints/videoStation');

afterEach(cleanup);

test('a preset without screens gets one when that is typed, and not by a visit to the field', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(putMediaKvmPreset).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply<undefined>);
  const presets = createKvmPresetStore();
  const preset = { id: 7, name: 'Desk', source: 1, active: OnOff.on, mediaScreens: [], mainScreenIndex: 1 };
  presets.store.setState({ kvmPresetList: [preset] });
  render(<KvmPresetCard preset={preset} presets={presets} onTick={() => {}} />, { wrapper: PageLanguageProvider });
  const countScreens = () => presets.store.getState().kvmPresetList[0]?.mediaScreens.length;
  const [count = expect.unreachable()] = screen.getAllByRole('spinbutton');
  act(() => count.focus());
  act(() => count.blur());
  expect(countScreens()).toBe(0);
  act(() => count.focus());
  fireEvent.change(count, { target: { value: '1' } });
  act(() => count.blur());
  expect(countScreens()).toBe(1);
});

test('a typed name is taken when its field is left, and given up with Escape', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(putMediaKvmPreset).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply<undefined>);
  const presets = createKvmPresetStore();
  const preset = { id: 7, name: 'Desk', source: 1, active: OnOff.on, mediaScreens: [], mainScreenIndex: 1 };
  presets.store.setState({ kvmPresetList: [preset] });
  render(<KvmPresetCard preset={preset} presets={presets} onTick={() => {}} />, { wrapper: PageLanguageProvider });
  const readName = () => presets.store.getState().kvmPresetList[0]?.name;
  function type(name: string): HTMLElement {
    fireEvent.click(screen.getByRole('button', { name: 'Edit' }));
    const field = screen.getByRole('textbox');
    fireEvent.change(field, { target: { value: name } });
    return field;
  }
  fireEvent.keyDown(type('Wrong'), { key: 'Escape' });
  expect([screen.queryByRole('textbox'), readName()]).toEqual([null, 'Desk']);
  fireEvent.blur(type('Stage'));
  expect(readName()).toBe('Stage');
});
