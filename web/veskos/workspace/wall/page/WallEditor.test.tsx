// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import type { BandHandlers } from '../../../../kit/gestures/followGestures';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { QuickTopologyType } from '../../../foundation/enums/cabinets';
import { PageLanguageProvider } from '../../../foundation/ui/PageLanguage';
import type { WallDiagram, WallPress } from '../diagram/WallDiagram';
import type { WallCabinet } from '../diagram/wallScene';
import { swiftLayoutAtom } from '../edit/swiftLayout';
import { moveWallCabinets, placeCabinets } from '../edit/wallEdits';
import { clearWallSelection } from '../edit/wallSelection';
import type { OpenWall } from './useOpenWall';
import { WallEditor } from './WallEditor';

type DiagramProps = Parameters<typeof WallDiagram>[0];
const diagram = vi.hoisted((): { props?: DiagramProps } => ({}));
vi.mock('../diagram/WallDiagram', () => ({
  WallDiagram(props: DiagramProps) {
    diagram.props = props;
    return <button type="button" onKeyDown={props.onKeyDown} />;
  },
}));
vi.mock('../edit/wallEdits', () => ({
  moveWallCabinets: vi.fn(async () => true),
  placeCabinets: vi.fn(async () => true),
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

test.each([
  ['moves by a drag', 'mouse', () => {}, 1],
  ['stays when its selection has ended before the drop', 'mouse', clearWallSelection, 0],
  ['stays under a finger that pans, unless it is selected', 'touch', () => {}, 0],
])('a cabinet %s', (_, pointerType, happen, moves) => {
  const cabinet = { key: 'A_1', sn: 'A', cabinetID: 1, x: 0, y: 0, width: 100, height: 100 } as WallCabinet;
  const index = { search: () => [] };
  const scene = { cabinets: [cabinet], canvases: [], index, find: () => cabinet };
  const wall = { scene, shares: [], cabinets: new Map() } as unknown as OpenWall;
  const { unmount } = render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  const view = { viewport: { scale: 1 }, showDrag: vi.fn() };
  const place = { point: { x: 0, y: 0 }, locate: () => ({ x: 50, y: 0 }) };
  const press = { cabinet, view, ...place, event: { pointerType }, trackPan: () => ({ onDrop: view.showDrag }) };
  const drag = diagram.props?.press?.(press as unknown as WallPress);
  const event = {} as PointerEvent;
  act(() => drag?.onStart?.(event));
  drag?.onMove?.(event);
  act(happen);
  drag?.onDrop?.(event);
  expect(moveWallCabinets).toHaveBeenCalledTimes(moves);
  expect(view.showDrag).toHaveBeenCalled();
  unmount();
  vi.clearAllMocks();
});

test('a drag does not bring back a swift layout that a backup has closed', () => {
  const canvas = { ...rect(0, 0, 1000, 1000), sn: 'A', canvasID: 1 };
  const scene = { cabinets: [], canvases: [canvas], index: { search: () => [] }, find: () => undefined };
  const waiting = [{ cabinetID: 1, width: 100, height: 100 }];
  const wall = { scene, shares: [{ sn: 'A', canvasInfoList: [] }], cabinets: new Map([['A', waiting]]) };
  swiftLayoutAtom.set({ sn: 'A', canvasIds: [1], type: QuickTopologyType.topLeftByRows, placed: [] });
  const { unmount } = render(<WallEditor wall={wall as unknown as OpenWall} control={null} />, {
    wrapper: PageLanguageProvider,
  });
  const trackBand = (handlers: BandHandlers<WallCabinet>) => handlers;
  const press = { point: { x: 10, y: 10 }, trackBand } as unknown as WallPress;
  const drag = diagram.props?.press?.(press) as unknown as BandHandlers<WallCabinet>;
  const band = { rect: rect(0, 0, 100, 100), listCovered: () => [] };
  act(() => drag.onMove(band));
  expect(swiftLayoutAtom.get()?.placed).toHaveLength(1);
  act(() => swiftLayoutAtom.set(undefined));
  act(() => drag.onMove(band));
  act(() => drag.onCancel?.());
  expect(swiftLayoutAtom.get()).toBeUndefined();
  unmount();
});

test('a cabinet can be hung on the canvas of its own card only', () => {
  const canvases = [0, 1].map((slotID) => ({ ...rect(1000 * slotID, 0, 1000, 1000), canvasID: slotID + 5, slotID }));
  const index = { search: () => [], findAt: () => undefined };
  const waiting = { cabinetID: 1, netportID: 3, slotID: 1, width: 100, height: 100, cabinetIdObj: { connectorId: 0 } };
  const scene = { cabinets: [], canvases, index, find: () => undefined };
  const wall = { scene, shares: [], cabinets: new Map([['A', [waiting]]]) } as unknown as OpenWall;
  useLedScreenStore.setState({ selectNetworkRow: { sn: 'A', netportID: 3 } as never });
  onTestFinished(() => useLedScreenStore.setState({ selectNetworkRow: undefined }));
  const { unmount } = render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  for (const x of [500, 1500]) {
    const press = { point: { x, y: 500 }, locate: () => ({ x, y: 500 }) } as unknown as WallPress;
    act(() => diagram.props?.press?.(press)?.onClick?.({} as PointerEvent));
  }
  expect(vi.mocked(placeCabinets).mock.calls).toMatchObject([['A', [{ canvasId: 6 }]]]);
  unmount();
});

test('Escape ends the hanging of cabinets also while the button of their port has the focus', () => {
  const canvas = { ...rect(0, 0, 1000, 1000), canvasID: 1, slotID: 1 };
  const scene = { cabinets: [], canvases: [canvas], index: { search: () => [], findAt: () => undefined }, find() {} };
  const waiting = { cabinetID: 1, netportID: 3, slotID: 1, width: 100, height: 100, cabinetIdObj: { connectorId: 0 } };
  const wall = { scene, shares: [], cabinets: new Map([['A', [waiting]]]) } as unknown as OpenWall;
  useLedScreenStore.setState({ selectNetworkRow: { sn: 'A', netportID: 3 } });
  const { unmount } = render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  act(() => diagram.props?.onHover?.({ point: { x: 500, y: 500 }, isAdding: false }));
  expect(diagram.props?.marks).toHaveLength(1);
  fireEvent.keyDown(document.body, { key: 'Escape' });
  // Nothing shows any more where the next cabinet would go.
  expect([useLedScreenStore.getState().selectNetworkRow, diagram.props?.marks]).toEqual([undefined, undefined]);
  unmount();
});

test('a held arrow key moves a cabinet no faster than its device answers', async () => {
  vi.mocked(moveWallCabinets).mockClear();
  const cabinet = { key: 'A 1', sn: 'A', cabinetID: 1, ...rect(0, 0, 100, 100) };
  const scene = { cabinets: [cabinet], canvases: [{}], find: () => cabinet };
  const wall = { scene, shares: [], cabinets: new Map() } as unknown as OpenWall;
  useLedScreenStore.setState({ currentCabinetIdsMap: new Map([['A', [1]]]) });
  const { unmount } = render(<WallEditor wall={wall} control={null} />, { wrapper: PageLanguageProvider });
  let answer = (_isTaken: boolean) => {};
  vi.mocked(moveWallCabinets).mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  const press = (repeat: boolean) => fireEvent.keyDown(screen.getByRole('button'), { key: 'ArrowLeft', repeat });
  for (const isRepeated of [false, true, true]) press(isRepeated);
  expect(moveWallCabinets).toHaveBeenCalledTimes(1);
  await act(async () => answer(true));
  press(true);
  expect(moveWallCabinets).toHaveBeenCalledTimes(2);
  unmount();
});
