import { expect, onTestFinished, test, vi } from 'vitest';
import { drag, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { OnOff } from '../../foundation/enums/screen';
import { cutFillSetting, cutPlaceSetting, resetCutLayer } from '../attributes/cutFill';
import { useEditorStore } from '../layerEditorStore';
import { findCutLayer } from '../lookups/layerPicture';

const readCut = () => findCutLayer(shown('Keynote'), useEditorStore.getState().layerList);

test('a cut under the hand is not pulled back by reports of what its fill layer takes over', async () => {
  const page = await startLiveLayers();
  expect(await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }))).toBe(true);
  await expect.poll(readCut).toBeDefined();
  await page.expectTruePicture();

  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/relative', delayMs: 60 });
  const widths: (number | undefined)[] = [];
  onTestFinished(useEditorStore.subscribe(() => widths.push(readCut()?.cutFill.relative.width)));
  // Plays a page that a device serves over plain HTTP, where the browser offers less.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  onTestFinished(() => void vi.unstubAllGlobals());
  const gesture = cutPlaceSetting.begin([readCut() ?? expect.unreachable()]);
  for (let width = 99; width >= 50; width--) {
    gesture.move((old) => ({ ...old, relative: { ...old.relative, width } }));
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  expect(await gesture.end()).toBe(true);
  await untilSent();
  await page.expectTruePicture();
  expect(widths).toEqual(widths.toSorted((a, b) => (b ?? 0) - (a ?? 0)));
});

test('a cut that is reset right after its fill layer was put where it is already is drawn anew', async () => {
  const page = await startLiveLayers();
  await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }));
  await expect.poll(readCut).toBeDefined();
  const relative = { x: 10, y: 10, width: 50, height: 50 };
  await cutPlaceSetting.set([readCut() ?? expect.unreachable()], (old) => ({ ...old, relative }));
  await page.expectTruePicture();
  drag(['Keynote'], shown('Keynote').window.x);
  await untilSent();
  await resetCutLayer(readCut() ?? expect.unreachable());
  await page.expectTruePicture();
});
