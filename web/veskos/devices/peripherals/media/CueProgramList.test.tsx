// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { cueListAtom } from '../../../foundation/stores/deskAtoms';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import type { MediaProgramRecord, MediaServerDetail } from '../../../foundation/types/peripherals';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { PresetKeys } from './CueKeyPanel';
import { CueProgramList } from './CueProgramList';

// Stands in for the key panel with one button that releases key 72. Its text is fixed at "Opening
// film", so the text stored with the question does not follow a later rerender.
vi.mock('./CueKeyPanel', () => ({
  CueKeyPanel: ({ onKeyUp }: { onKeyUp(key: Partial<KeyButton>): void }) => (
    <button type="button" onClick={() => onKeyUp({ key: 72, type: 'preset', text: 'Opening film' })}>
      Key 72
    </button>
  ),
}));

afterEach(cleanup);

test('the question about a bound key names the programme that it loses, and ends when the key shows another', async () => {
  await setPageLanguage(LocaleId.enUS);
  cueListAtom.set([{ programId: 2, programName: 'Interlude' } as MediaProgramRecord]);
  // Every key counts as bound here, which leads a click on key 72 to the question. The text
  // argument sets only what the desk shows on that key now.
  const draw = (text: string) => {
    const keys = { isHasCueBind: () => true, keyBoardData: [{ children: [{ key: 72, text }] }] };
    return <CueProgramList server={{ serverId: 1 } as MediaServerDetail} keys={keys as unknown as PresetKeys} />;
  };
  const { rerender } = render(draw('Opening film'), { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByText('Interlude'));
  fireEvent.click(await screen.findByText('Key 72'));
  const question = await screen.findByText(/overwrite program/);
  expect(question.textContent).toContain('Opening film?');
  expect(question.nextSibling?.textContent).toBe('Opening film → Interlude');
  // The key stays 72 and only its live text changes. It no longer equals the stored "Opening
  // film", so the effect in the list takes the question away without an answer.
  rerender(draw('Closing film'));
  expect(screen.queryByText(/overwrite program/)).toBeNull();
});
