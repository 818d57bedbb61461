// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import type { OpenWall } from './useOpenWall';
import { WallEditor } from './WallEditor';

// The diagram needs a graphics card. Its keys are those of the editor.
vi.mock('../diagram/WallDiagram', () => ({
  WallDiagram: ({ onKeyDown }: { onKeyDown(event: unknown): void }) => <div role="application" onKeyDown={onKeyDown} />,
}));

afterEach(cleanup);

test.each(['a', 'A'])('Ctrl and "%s" select the whole wall, with Caps Lock too', (key) => {
  useLedScreenStore.setState({ currentCabinetIdsMap: new Map(), currentEmptyCabinetIds: [] });
  const cabinets = [1, 2].map((cabinetID) => ({ key: `A ${cabinetID}`, sn: 'A', cabinetID }));
  const scene = { cabinets, canvases: [{}], find: () => undefined };
  const wall = { scene, cabinets: new Map(), shares: [] } as unknown as OpenWall;
  render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  fireEvent.keyDown(screen.getByRole('application'), { key, ctrlKey: true });
  expect(useLedScreenStore.getState().currentCabinetIdsMap).toEqual(new Map([['A', [1, 2]]]));
});
