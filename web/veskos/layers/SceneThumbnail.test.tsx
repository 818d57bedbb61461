import '../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { A, shown, startLiveLayers } from '../../../tests/support/liveLayers';
import { rect } from '../../../tests/support/rect';
import { sourceStillsAtom } from '../device/echo/sourceStills';
import { LayerCopyType } from '../foundation/enums/layer';
import { OnOff } from '../foundation/enums/screen';
import type { EchoLayoutEntry } from '../foundation/types/echo';
import { SceneThumbnail } from './SceneThumbnail';

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

test('a small picture of a screen has its shape, and shows its layers masked and mirrored like the screen', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private readonly tell: (entries: { isIntersecting: boolean }[]) => void) {}
      observe = () => this.tell([{ isIntersecting: true }]);
      disconnect() {}
    },
  );
  await startLiveLayers();
  const layer = shown('Keynote');
  const { source } = layer;
  const image = { src: 'blob:still' } as HTMLImageElement;
  // The still shows the source in its right half.
  const layout = [{ source: source.general, window: rect(500, 0, 500, 500) }] as EchoLayoutEntry[];
  sourceStillsAtom.set({ [A]: { takenAtMs: 0, streams: [{ image, width: 1000, height: 500, layout }] } });
  const masked = {
    ...layer,
    window: rect(1000, 0, 500, 1000),
    mask: { ...layer.mask, enable: OnOff.on, leftRatio: 20_000 },
    general: { ...layer.general, flipType: LayerCopyType.horizontal },
  };
  const { container } = render(
    <SceneThumbnail
      screen={rect(1000, 0, 1000, 1000)}
      layers={[masked]}
      physicalSize={{ enable: OnOff.on, scale: { width: 2, height: 1 } }}
    />,
  );
  expect(container.querySelector<HTMLElement>('.scene-thumbnail > span')?.style.aspectRatio).toMatch(/^2\b/);
  const [place, still] = container.querySelectorAll<HTMLElement>('.scene-thumbnail > span span');
  expect([place?.style.left, place?.style.width, place?.style.scale]).toEqual(['10%', '40%', '-1 1']);
  // A mirrored picture begins with its end, which lies under the mask.
  expect(still?.style.background).toMatch(/ 83\.3\d*% 0%.* 250%/);
});
