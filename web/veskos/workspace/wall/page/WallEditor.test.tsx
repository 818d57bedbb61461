// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import type { WallDiagram } from '../diagram/WallDiagram';
import type { OpenWall } from './useOpenWall';
import { WallEditor } from './WallEditor';

vi.mock('../diagram/WallDiagram', () => ({
  WallDiagram: ({ onKeyDown }: Parameters<typeof WallDiagram>[0]) => <button type="button" onKeyDown={onKeyDown} />,
}));

test.each(['a', 'A'])('Ctrl+%s selects all cabinets, whether Caps Lock is on or not', (key) => {
  const cabinets = [1, 2].map((cabinetID) => ({ key: `A ${cabinetID}`, sn: 'A', cabinetID }));
  const scene = { cabinets, canvases: [{}], find: () => undefined };
  const wall = { scene, shares: [], cabinets: new Map() } as unknown as OpenWall;
  useLedScreenStore.setState({ currentCabinetIdsMap: new Map() });
  const { unmount } = render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  fireEvent.keyDown(screen.getByRole('button'), { key, ctrlKey: true });
  expect(useLedScreenStore.getState().currentCabinetIdsMap).toEqual(new Map([['A', [1, 2]]]));
  unmount();
});
