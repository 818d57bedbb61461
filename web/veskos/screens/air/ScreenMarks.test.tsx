import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { moveTBar } from '../../scenes/switching/moveTBar';
import { ScreenMarks } from './ScreenMarks';

test('a screen that another console has mid-way is marked so, and not with the place of this T-bar', async () => {
  const { other } = await startLiveSwitching();
  await showPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  const screens = useEditorStore.getState().screenListModel.filter(({ guid }) => [MAIN, LEFT_WING].includes(guid));
  const marks = screens.map((one) => <ScreenMarks key={one.guid} screen={one} />);
  const { container } = render(marks, { wrapper: PageLanguageProvider });
  const readMarks = () => [...container.querySelectorAll('.midway')].map(({ textContent }) => textContent);
  useEditorStore.setState({ viewScreenList: [MAIN, LEFT_WING] });
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: LEFT_WING, percent: 60 }] });
  await expect.poll(readMarks, { timeout: 4000 }).toEqual(['T-Bar']);
  moveTBar({ from: 0, to: 30 });
  await expect.poll(readMarks).toEqual(['30 %', 'T-Bar']);
});
