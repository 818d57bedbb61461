import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveSwitching } from '../../../../../tests/support/liveSwitching';
import { A, MAIN } from '../../../../../tests/support/showBench';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { deleteLayers } from '../../../layers/actions/deleteLayers';
import { getDeviceOsdLayer } from '../../../layers/osd/dropOsd';
import { setScreenPgmEdit } from '../../../scenes/switching/pgmEdit';
import { OsdPresetPanel } from './OsdPresetPanel';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);

test('after the OSD layer was deleted, the switch brings an empty one, and the gallery opens again', async () => {
  const { toasts, device } = await startLiveSwitching();
  await setPageLanguage(LocaleId.enUS);
  await setScreenPgmEdit(MAIN, true);
  const old = getDeviceOsdLayer(A) ?? expect.unreachable();
  await act(() => deleteLayers([{ sn: A, id: old.layerId }]));
  expect(getDeviceOsdLayer(A)).toBeUndefined();

  render(<OsdPresetPanel snList={[A]} search="" />, { wrapper: PageLanguageProvider });
  const listBarred = () => screen.queryAllByTitle(/Turn on the OSD/).length;
  expect(listBarred()).toBeGreaterThan(0);
  const toggle = screen.getByRole('switch', { name: 'Show on air' });
  expect(toggle.getAttribute('aria-checked')).toBe('false');
  await act(async () => void fireEvent.click(toggle));
  await expect.poll(() => getDeviceOsdLayer(A)?.enable).toBe(OnOff.on);
  expect(getDeviceOsdLayer(A)?.osd?.osdInfo.picture).toBeUndefined();
  await expect.poll(listBarred).toBe(0);
  expect([toggle.getAttribute('aria-checked'), toasts]).toEqual(['true', []]);
  expect(device(A).layerList).toContainEqual(expect.objectContaining({ layerId: getDeviceOsdLayer(A)?.layerId }));
});
