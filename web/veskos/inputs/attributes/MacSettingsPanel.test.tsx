import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { OnOff } from '../../foundation/enums/screen';
import { MacSettingsPanel } from './MacSettingsPanel';
import { applyMosaic } from './macMosaic';

vi.mock('./macMosaic', async (load) => ({ ...(await load<object>()), applyMosaic: vi.fn() }));

afterEach(cleanup);

test('a half that is chosen stays with its group while others are set or shown, and goes when it is refused', async () => {
  await startLiveConsole();
  const input = findInterface(A, 1) ?? expect.unreachable();
  const draw = (mosaicGroup: number) => {
    const interfaceMacMosaic = {
      interfaceId: 1,
      row: 1,
      column: 2,
      index: 0,
      enable: OnOff.on,
      mosaicGroup,
      position: { x: 0, y: 0, width: 1920, height: 1080 },
    };
    return <MacSettingsPanel record={{ ...input, sn: A, interfaceMacMosaic }} obstacle={undefined} />;
  };
  const { container, rerender } = render(draw(3));
  const other = { ...input, sn: A, interfaceId: 2 };
  const read = () => [...container.querySelectorAll('[data-kind=select]')].map((field) => field.textContent);
  const show = (position: string, group: number) => [
    expect.stringContaining(`option-${position}`),
    expect.stringContaining(`group${group}`),
  ];
  fireEvent.mouseDown(screen.getAllByRole('combobox')[0] ?? expect.unreachable());
  fireEvent.click(await screen.findByTitle('edid-Mac-mosaic-option-right'));
  rerender(draw(4));
  expect(read()).toEqual(show('right', 3));
  rerender(<MacSettingsPanel record={other} obstacle={undefined} />);
  expect(read()[0]).toContain('option-none');
  rerender(draw(4));
  expect(read()).toEqual(show('right', 3));

  let answer = (_isDone: boolean) => {};
  vi.mocked(applyMosaic).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  fireEvent.click(container.querySelector('[data-mac=apply]') ?? expect.unreachable());
  await expect.poll(() => applyMosaic).toHaveBeenCalled();
  rerender(draw(5));
  answer(false);
  await expect.poll(read).toEqual(show('left', 5));
  rerender(<MacSettingsPanel record={other} obstacle={undefined} />);
  rerender(draw(5));
  expect(read()).toEqual(show('left', 5));
});
