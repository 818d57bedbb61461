// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { putCabinetDeviceMapping } from '../../../api/endpoints/cabinets';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { rewireCabinets } from '../edit/wallEdits';
import type { OpenWall } from './useOpenWall';
import { WallBottom } from './WallBottom';

vi.mock('../../../api/endpoints/cabinets', async (original) => ({
  ...(await original<object>()),
  putCabinetDeviceMapping: vi.fn(),
}));

vi.mock('../edit/wallEdits', async (original) => ({ ...(await original<object>()), rewireCabinets: vi.fn() }));

afterEach(cleanup);

test('numbers that are switched off before the device has put them on leave at once, and again after that', async () => {
  const done = { code: 0, message: '', data: '' } as ServiceReply;
  let answer = (_: ServiceReply) => {};
  vi.mocked(putCabinetDeviceMapping)
    .mockResolvedValue(done)
    .mockImplementationOnce(
      () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
    );
  setPageLanguage(LocaleId.enUS);
  const share = { canvasInfoList: [{ canvasID: 1, canvasIndex: 0, topologyList: [] }], netPortList: [] };
  const wall = { guid: 'W', sn: 'A', shares: [share], cabinets: new Map() } as unknown as OpenWall;
  render(<WallBottom wall={wall} />, { wrapper: PageLanguageProvider });

  const numbers = screen.getByRole('switch');
  fireEvent.click(numbers);
  fireEvent.click(numbers);
  const listSent = () => vi.mocked(putCabinetDeviceMapping).mock.calls.map(([{ enable }]) => enable);
  await expect.poll(() => listSent()).toEqual([OnOff.on, OnOff.off]);
  answer(done);
  await expect.poll(() => listSent()).toEqual([OnOff.on, OnOff.off, OnOff.off]);
});

test('the question about a swift layout ends with its wall, whose place another one may take', async () => {
  setPageLanguage(LocaleId.enUS);
  const share = { canvasInfoList: [{ canvasID: 1, canvasIndex: 0, topologyList: [{}] }], netPortList: [] };
  const wall = { guid: 'W', sn: 'A', shares: [share], cabinets: new Map() } as unknown as OpenWall;
  const view = render(<WallBottom wall={wall} />, { wrapper: PageLanguageProvider });
  fireEvent.click(view.container.querySelector('[data-command=swift]') ?? expect.unreachable());
  const [winding = expect.unreachable()] = await screen.findAllByRole('menuitem');
  fireEvent.click(winding);
  expect(await screen.findByRole('dialog')).toBeTruthy();
  view.rerender(<WallBottom wall={{ ...wall }} />);
  expect(screen.queryByRole('dialog')).toBeTruthy();
  view.rerender(<WallBottom wall={{ ...wall, guid: 'V' }} />);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a chosen canvas that goes with its card leaves no question, and no other canvas in its place', async () => {
  setPageLanguage(LocaleId.enUS);
  useLedScreenStore.setState({ currentCanvas: new Map([['A', [2]]]) });
  onTestFinished(() => useLedScreenStore.setState({ currentCanvas: new Map() }));
  const [first, second] = [1, 2].map((canvasID) => ({ canvasID, canvasIndex: canvasID - 1, topologyList: [{}] }));
  const withCanvases = (...canvasInfoList: unknown[]) => {
    const wall = { guid: 'W', sn: 'A', shares: [{ canvasInfoList, netPortList: [] }], cabinets: new Map() };
    return <WallBottom wall={wall as unknown as OpenWall} />;
  };
  const view = render(withCanvases(first, second), { wrapper: PageLanguageProvider });
  const findSwift = () => view.container.querySelector('[data-command=swift]') ?? expect.unreachable();
  fireEvent.click(findSwift());
  const [winding = expect.unreachable()] = await screen.findAllByRole('menuitem');
  fireEvent.click(winding);
  await screen.findByRole('dialog');
  view.rerender(withCanvases(first));
  expect(screen.queryByRole('dialog')).toBeNull();
  // The size of the canvases goes by the same choice.
  expect(useLedScreenStore.getState().currentCanvas.size).toBe(1);
  const numbers = screen.getByRole<HTMLButtonElement>('switch');
  expect([findSwift().matches(':disabled'), numbers.disabled]).toEqual([true, true]);
  fireEvent.click(screen.getByRole('button', { name: /1$/ }));
  expect([findSwift().matches(':disabled'), numbers.disabled]).toEqual([false, false]);
});

test('the selected cabinets are rewired on their wall, also when another console has taken one of them off', async () => {
  setPageLanguage(LocaleId.enUS);
  const cabinets = [1, 2].map((cabinetID) => ({
    key: `A_${cabinetID}`,
    sn: 'A',
    cabinetID,
    width: 1,
    height: 1,
    angle: 0,
    record: { cabinetIndex: cabinetID },
  }));
  const scene = { chains: [{ cabinets }], find: (key: string) => cabinets.find((one) => one.key === key) };
  const share = { canvasInfoList: [], netPortList: [] };
  const wall = { guid: 'W', sn: 'A', shares: [share], cabinets: new Map(), scene } as unknown as OpenWall;
  useLedScreenStore.setState({ currentCabinetIdsMap: new Map([['A', [1, 2, 3]]]) });
  onTestFinished(() => useLedScreenStore.setState({ currentCabinetIdsMap: new Map() }));
  render(<WallBottom wall={wall} />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: 'Quick connection' }));
  const [winding = expect.unreachable()] = await screen.findAllByRole('menuitem');
  fireEvent.click(winding);
  expect(vi.mocked(rewireCabinets).mock.calls[0]?.slice(0, 2)).toEqual(['W', new Map([['A', [1, 2, 3]]])]);
});

test('a wall that another console locks gets no places and no new layout from what was open over it', async () => {
  setPageLanguage(LocaleId.enUS);
  const share = { canvasInfoList: [{ canvasID: 1, canvasIndex: 0, topologyList: [{}] }], netPortList: [] };
  const wall = { guid: 'W', sn: 'A', shares: [share], cabinets: new Map() } as unknown as OpenWall;
  const view = render(<WallBottom wall={wall} />, { wrapper: PageLanguageProvider });
  const lock = () => view.rerender(<WallBottom wall={{ ...wall, obstacle: 'The wall is locked' }} />);
  const findApply = () => screen.queryByRole('button', { name: 'Apply' });
  fireEvent.click(screen.getByRole('button', { name: 'Draw empty places' }));
  await expect.poll(findApply).toBeTruthy();
  lock();
  await expect.poll(findApply).toBeNull();

  view.rerender(<WallBottom wall={wall} />);
  fireEvent.click(view.container.querySelector('[data-command=swift]') ?? expect.unreachable());
  const [winding = expect.unreachable()] = await screen.findAllByRole('menuitem');
  fireEvent.click(winding);
  const confirm = await screen.findByRole<HTMLButtonElement>('button', { name: 'OK' });
  lock();
  expect(confirm.disabled).toBe(true);
});

test('what bars a wall is the reason why its topology cannot be sent, also when nothing is unsent', async () => {
  setPageLanguage(LocaleId.enUS);
  const share = { canvasInfoList: [{ canvasID: 1, canvasIndex: 0, topologyList: [] }], netPortList: [] };
  const wall = { guid: 'W', sn: 'A', shares: [share], cabinets: new Map() } as unknown as OpenWall;
  const view = render(<WallBottom wall={wall} />, { wrapper: PageLanguageProvider });
  const readReason = () => view.container.querySelector('[data-command=send-topology]')?.getAttribute('title');
  expect(readReason()).toBe('Nothing to send');
  view.rerender(<WallBottom wall={{ ...wall, obstacle: 'The device is offline.' }} />);
  expect(readReason()).toBe('The device is offline.');
});
