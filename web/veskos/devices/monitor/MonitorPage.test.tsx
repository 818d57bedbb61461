// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../../screens/stores/screenStore';
import { MonitorPage } from './MonitorPage';

vi.mock('../../api/endpoints/monitoring');
vi.mock('../../workspace/wall/diagram/WallDiagram', () => ({ WallDiagram: () => null }));
vi.mock('../../workspace/wall/diagram/wallScene', async (original) => ({
  ...(await original<object>()),
  buildWallScene: () => ({ cabinets: [{ sn: 'A', key: 'A 1' }] }),
}));
vi.mock('./useMonitorAlarms', () => ({ useMonitorAlarms: () => ({ alarms: [], isLoaded: true, load() {} }) }));

afterEach(cleanup);

test('a question about the cabinets of a wall ends with that wall, whose place another one may take', async () => {
  await setPageLanguage(LocaleId.enUS);
  const list = (...ids: string[]) =>
    useScreenStore.setState({
      screenList: ids.map((id) => ({ id, name: id, type: ScreenType.LED, isSuperScreen: false }) as ScreenListItem),
    });
  list('Left', 'Right');
  const { container } = render(<MonitorPage />, { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector('[data-command=clean]') ?? expect.unreachable());
  expect(screen.getByRole('dialog')).toBeTruthy();
  act(() => list('Left'));
  expect(screen.queryByRole('dialog')).toBeTruthy();
  act(() => list('Right'));
  expect(screen.queryByRole('dialog')).toBeNull();
});
