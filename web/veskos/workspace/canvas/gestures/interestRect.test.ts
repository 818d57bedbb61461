import { expect, onTestFinished, test } from 'vitest';
import { A, keyOf, MAIN, select, shown, startLiveLayers, untilSent } from '../../../../../tests/support/liveLayers';
import { rect } from '../../../../../tests/support/rect';
import { getCutWindow } from '../../../device/layerRules/cutCompanions';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { cutFillSetting, cutPlaceSetting } from '../../../layers/attributes/cutFill';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findCutLayer } from '../../../layers/lookups/layerPicture';
import { selectScreensForEdit } from '../../../screens/model/screenSelection';
import { cutInHandAtom } from '../canvasHost';
import { CanvasView } from '../view/CanvasView';
import type { Handle } from '../view/hitTest';
import { mapRect } from '../view/windowPlacement';
import { dragInterestRect, findInterestRect } from './interestRect';

test.each<[string, Handle | undefined, Partial<ReturnType<typeof rect>>]>([
  ['moved', undefined, { x: 31 }],
  ['made wider', { x: 1, y: 0 }, { width: 31 }],
])('a low cut that is %s lies under its frame, and stays as low', async (_, handle, change) => {
  const page = await startLiveLayers();
  selectScreensForEdit([MAIN]);
  select('Keynote');
  const readCut = () => findCutLayer(shown('Keynote'), useEditorStore.getState().layerList);
  await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }));
  await expect.poll(readCut).toBeDefined();
  const cut = readCut() ?? expect.unreachable();
  const relative = rect(21, 20, 21, 3);
  await cutPlaceSetting.set([cut], (old) => ({ ...old, relative }));
  cutInHandAtom.set(keyOf(cut));
  onTestFinished(() => cutInHandAtom.set(undefined));

  const view = new CanvasView(() => {});
  onTestFinished(view.stop);
  view.resize({ width: 1200, height: 700 });
  const scene = view.find({ guid: MAIN, sceneType: RegionFlag.PVW }) ?? expect.unreachable();
  const interest = findInterestRect(scene) ?? expect.unreachable();
  const { window } = shown('Keynote');
  expect(interest.rect).toEqual(getCutWindow(window, relative));

  const { x, y } = mapRect(scene.mapping, interest.rect);
  const by = mapRect(scene.mapping, rect(interest.rect.x + window.width / 10, 0, 0, 0)).x - x;
  const drag = dragInterestRect(view, {
    scene,
    interest,
    point: { x, y },
    handle,
    toViewPoint: () => ({ x: x + by, y }),
  });
  drag.onStart?.({} as PointerEvent);
  drag.onMove?.({ altKey: true } as PointerEvent);
  drag.onDrop?.({} as PointerEvent);
  await untilSent();
  const held = page.device(A).layerList.find(({ layerId }) => layerId === cut.layerId);
  expect(held?.cutFill.relative).toEqual({ ...relative, ...change });
});
