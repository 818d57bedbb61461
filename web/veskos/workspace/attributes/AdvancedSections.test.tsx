import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { OnOff } from '../../foundation/enums/screen';
import { cropSection } from '../../layers/attributes/cropSection';
import { getLayerAttrSupport } from '../../layers/attributes/layerFeatureSupport';
import { AdvancedSections } from './AdvancedSections';
import type { LayerOffer } from './layerAttrTabs';

vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

afterEach(cleanup);

test('an edge of the crop frame is dragged by itself, until a key of the desk selects another layer', async () => {
  await startLiveLayers();
  for (const name of ['Keynote', 'Presenter']) {
    const { setting, completeSwitch } = cropSection;
    await setting.set([shown(name)], (crop, layer) => ({
      ...(completeSwitch?.(crop, layer) ?? crop),
      enable: OnOff.on,
    }));
  }
  await untilSent();
  select('Keynote');
  const offer = { ...getLayerAttrSupport([shown('Keynote')]), isSupportCutAndFill: false } as LayerOffer;
  const { container } = render(<AdvancedSections offer={offer} />);
  const find = (selector: string) => container.querySelector(selector) ?? expect.unreachable();
  Object.defineProperty(find('.crop-frame .picture'), 'clientWidth', { value: 192 });
  const before = shown('Presenter').crop;

  fireEvent.pointerDown(find('[data-edge=left]'), { button: 0, pointerId: 1, clientX: 0, clientY: 0 });
  const move = (clientX: number) => act(() => fireEvent.pointerMove(window, { pointerId: 1, clientX, clientY: 0 }));
  move(20);
  expect(shown('Keynote').crop).toMatchObject({ xRatio: 10_417, widthRatio: 89_583 });
  act(() => select('Presenter'));
  move(40);
  expect(shown('Presenter').crop).toEqual(before);
});
