// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { NetPortMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { OpenWall } from '../page/useOpenWall';
import { pairPorts } from './netportBackup';
import { PortRows } from './PortRows';

// Only pairPorts is replaced. The rows still need the real canBePaired, mergeNetportBackupList and
// readPortBackup to render and to decide which ports may be dragged.
vi.mock('./netportBackup', async (original) => ({ ...(await original<object>()), pairPorts: vi.fn() }));

afterEach(cleanup);

test('a port is paired with another by a drag, but not with the right button or a second finger', () => {
  // Both ports are physical and have no fibre number, so canBePaired accepts them and only the
  // kind of press decides whether a drag begins.
  const netPortList = [1, 2].map((netportID) => ({
    netportID,
    netportIndex: netportID - 1,
    netPortMode: NetPortMode.physics,
    fiberPortId: 0,
    backupState: OnOff.off,
  }));
  const wall = { sn: 'A', shares: [{ netPortList }], cabinets: new Map() } as unknown as OpenWall;
  render(<PortRows wall={wall} isIdle />, { wrapper: PageLanguageProvider });
  const [first, second] = screen.getAllByRole('button');
  // happy-dom does no layout, so the hit test is stubbed: wherever the pointer is released, port 1
  // lies under it.
  document.elementFromPoint = () => first ?? null;
  // Presses on port 2, moves 40 pixels up and lets go. The move and the release go to the window,
  // as the pointer has left the button by then.
  const drag = (press: { button: number; isPrimary: boolean }) => {
    fireEvent.pointerDown(second ?? expect.unreachable(), { pointerId: 1, clientX: 0, clientY: 40, ...press });
    fireEvent.pointerMove(window, { pointerId: 1, clientX: 0, clientY: 0 });
    fireEvent.pointerUp(window, { pointerId: 1, clientX: 0, clientY: 0 });
  };
  drag({ button: 2, isPrimary: true });
  drag({ button: 0, isPrimary: false });
  expect(pairPorts).not.toHaveBeenCalled();
  drag({ button: 0, isPrimary: true });
  // The port under the pointer becomes the master and the dragged one its backup, so port 2
  // dropped on port 1 gives 1-2.
  expect(pairPorts).toHaveBeenCalledExactlyOnceWith('A', { masterNetportId: 1, backupNetportId: 2 });
});

test.each([
  ['another console locks their wall', { obstacle: 'locked' }],
  ['a key of the desk chooses the wall of another device', { sn: 'B' }],
])('ports stay as they are when %s during the drag', (_, change) => {
  const netPortList = [1, 2].map((netportID) => ({
    netportID,
    netportIndex: netportID - 1,
    netPortMode: NetPortMode.physics,
    fiberPortId: 0,
    backupState: OnOff.off,
  }));
  const wall = { sn: 'A', shares: [{ netPortList }], cabinets: new Map() } as unknown as OpenWall;
  const view = render(<PortRows wall={wall} isIdle />, { wrapper: PageLanguageProvider });
  const [first, second] = screen.getAllByRole('button');
  document.elementFromPoint = () => first ?? null;
  // The mock is shared by all tests of the file, and the drag in the test above has already called
  // it.
  vi.mocked(pairPorts).mockClear();
  fireEvent.pointerDown(second ?? expect.unreachable(), { pointerId: 1, clientX: 0, clientY: 40, isPrimary: true });
  fireEvent.pointerMove(window, { pointerId: 1, clientX: 0, clientY: 0 });
  // The change comes between the move and the release. A new obstacle is read at the drop and ends
  // in a toast, while a new sn runs the effect cleanup that cancels the drag.
  view.rerender(<PortRows wall={{ ...wall, ...change }} isIdle />);
  fireEvent.pointerUp(window, { pointerId: 1, clientX: 0, clientY: 0 });
  expect(pairPorts).not.toHaveBeenCalled();
});

test('a port that is pulled out with its card takes no more clicks on the wall', () => {
  const wallOf = (...ids: number[]) => {
    const netPortList = ids.map((netportID) => ({ netportID, netPortMode: NetPortMode.physics }));
    return { sn: 'A', shares: [{ netPortList }], cabinets: new Map() } as unknown as OpenWall;
  };
  const view = render(<PortRows wall={wallOf(1, 2)} isIdle />, { wrapper: PageLanguageProvider });
  const [, second] = screen.getAllByRole('button');
  fireEvent.click(second ?? expect.unreachable());
  // The choice is kept in the store and not in the component, so it would outlive the button if
  // nothing cleared it.
  const readChosen = () => useLedScreenStore.getState().selectNetworkRow?.netportID;
  expect(readChosen()).toBe(2);
  view.rerender(<PortRows wall={wallOf(1)} isIdle />);
  expect(readChosen()).toBeUndefined();
});

test('a port counts the cabinets of its backup as placed where it counts them at all', () => {
  // The texts are compared word for word below, so the language has to be fixed.
  setPageLanguage(LocaleId.enUS);
  // Port 2 alone stands by. Two ports paired by halves give 1-2, which fits, so readPortBackup
  // reports the mode that folds the rows.
  const netPortList = [1, 2].map((netportID) => ({
    netportID,
    netportIndex: netportID - 1,
    netPortMode: NetPortMode.physics,
    fiberPortId: 0,
    backupState: netportID === 2 ? OnOff.on : OnOff.off,
  }));
  // A position at 0, 0 is still an object and counts as placed. Each port has one cabinet, so port
  // 1 shows 1 + 1 = 2 and port 2 keeps its own 1.
  const cabinetList = [1, 2].map((netportID) => ({ netportID, cabinetPosition: { x: 0, y: 0 } }));
  const wall = { sn: 'A', shares: [{ netPortList }], cabinets: new Map([['A', cabinetList]]) } as unknown as OpenWall;
  render(<PortRows wall={wall} isIdle />, { wrapper: PageLanguageProvider });
  expect(screen.getAllByText(/placed/).map(({ textContent }) => textContent)).toEqual([
    '2 of 2 placed',
    '1 of 1 placed',
  ]);
});
