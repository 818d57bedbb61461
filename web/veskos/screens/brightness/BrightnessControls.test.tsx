// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { LocaleId } from '../../foundation/messages/localeId';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import type { ScreenShare } from '../model/screenSetting';
import { BrightnessControls } from './BrightnessControls';

// The wall's device has no canvasInfoList, so no cabinets are found and the figures come from the
// screen's own adjustment: ratio 80 of 100, which is 80 per cent.
test('a brightness that no device can take does not stay in sight, and a lost service is told', () => {
  setPageLanguage(LocaleId.enUS);
  const adjustment = { brightness: { ratio: 80, ratioScale: 100, nit: 0 } };
  const deviceList = [{ sn: 'gone', screenInfo: { adjustment } }];
  const wall = { guid: 'wall', snList: ['gone'], deviceList } as unknown as ScreenRecord;
  const dimmed = [{ sn: 'gone', guid: 'wall', adjustment } as unknown as ScreenShare];
  const { container } = render(<BrightnessControls screen={wall} dimmed={dimmed} apply={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  // Looked up anew at each use, because a refused move gives the slider another key, and the input
  // element found before is then no longer on the page.
  const field = () => screen.getByRole<HTMLInputElement>('spinbutton');

  act(() => field().focus());
  fireEvent.change(field(), { target: { value: '12' } });
  act(() => field().blur());
  // The 12 is not taken, and the redrawn field starts again from the screen's value.
  expect(Number(field().value)).toBe(80);

  // The atom is shared by the whole module, so it is set back to connected further down.
  act(() => serviceConnectionAtom.set({ state: 'lost' }));
  expect(field().disabled).toBe(true);
  expect(container.textContent).toContain('connection');
  act(() => serviceConnectionAtom.set({ state: 'connected' }));
  expect(field().disabled).toBe(false);
});
