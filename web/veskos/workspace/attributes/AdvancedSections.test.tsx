import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { OnOff } from '../../foundation/enums/screen';
import { endLayerGestures } from '../../layers/actions/editsUnderWay';
import { cropSection } from '../../layers/attributes/cropSection';
import { getLayerAttrSupport } from '../../layers/attributes/layerFeatureSupport';
import { AdvancedSections } from './AdvancedSections';
import type { LayerOffer } from './layerAttrTabs';

vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

afterEach(cleanup);

/** Draws the crop frame of "Keynote", and takes its left edge in the hand. */
async function holdFrame() {
  await startLiveLayers();
  const { setting, completeSwitch } = cropSection;
  await setting.set(['Keynote', 'Presenter'].map(shown), (crop, layer) => ({
    ...(completeSwitch?.(crop, layer) ?? crop),
    enable: OnOff.on,
  }));
  await untilSent();
  select('Keynote');
  const offer = { ...getLayerAttrSupport([shown('Keynote')]), isSupportCutAndFill: false } as LayerOffer;
  const { container } = render(<AdvancedSections offer={offer} />);
  const find = (selector: string) => container.querySelector(selector) ?? expect.unreachable();
  Object.defineProperty(find('.crop-frame .picture'), 'clientWidth', { value: 192 });
  fireEvent.pointerDown(find('[data-edge=left]'), { button: 0, pointerId: 1, clientX: 0, clientY: 0 });
  return (clientX: number) => act(() => fireEvent.pointerMove(window, { pointerId: 1, clientX, clientY: 0 }));
}

test('an edge of the crop frame is dragged by itself, until a key of the desk selects another layer', async () => {
  const move = await holdFrame();
  const before = shown('Presenter').crop;
  move(20);
  expect(shown('Keynote').crop).toMatchObject({ xRatio: 10_417, widthRatio: 89_583 });
  act(() => select('Presenter'));
  move(40);
  expect(shown('Presenter').crop).toEqual(before);
});

test('a drag of the crop frame does not go on after a switch', async () => {
  const move = await holdFrame();
  move(20);
  const { crop } = shown('Keynote');
  act(() => endLayerGestures());
  move(40);
  move(60);
  expect(shown('Keynote').crop).toEqual(crop);
});
