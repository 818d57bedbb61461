import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { MAIN } from '../../../../tests/support/showBench';
import { useScreenStore } from '../stores/screenStore';
import { SelectedOutputSection } from './SelectedOutputSection';

afterEach(cleanup);

test('the part that is typed for an output stays whole when somebody else sets another, until its frame changes', async () => {
  await startLiveScreens();
  const main = findScreen(MAIN) ?? expect.unreachable();
  const [first = expect.unreachable()] = main.mosaic.outputs;
  const show = (width: number, x: number) =>
    useScreenStore.setState({
      selectInterfaces: [
        {
          ...first,
          pos: { ...first.pos, width, height: 1080 },
          crop: { ...first.crop, x, y: 0, width: width - x, height: 1080 },
        },
      ],
    });
  show(1920, 0);
  render(<SelectedOutputSection screen={main} />);
  const fields = () => page.getAllByRole<HTMLInputElement>('textbox');
  const read = () => fields().map(({ value }) => Number(value));
  const [, , width = expect.unreachable()] = fields();
  width.focus();
  fireEvent.change(width, { target: { value: '1600' } });
  fireEvent.blur(width);
  await expect.poll(read).toEqual([0, 0, 1600, 1080]);
  act(() => show(1920, 960));
  expect(read()).toEqual([0, 0, 1600, 1080]);
  act(() => show(1280, 0));
  expect(read()).toEqual([0, 0, 1280, 1080]);
});
