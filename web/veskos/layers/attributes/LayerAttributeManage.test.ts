/*
 * Sends the attribute actions to layers of a started test page and compares what the device holds
 * afterwards. A test first starts the page and then selects layers, because the actions take no
 * target and work on the current selection. The actions come from one shared instance, so a value
 * left moving would carry over into the next action.
 */
import { expect, test } from 'vitest';
import { select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { undoLayerEdit } from '../history/layerHistory';
import type { ImageAttrChange } from './effectSections';
import { LayerAttributeManage } from './LayerAttributeManage';

const manage = LayerAttributeManage.getInstance();
const { on } = OnOff;

/**
 * The rows run one after another on the same layer and name just the part they change. For one
 * channel, R becomes 61 while G and the coefficient stay at 50, which shows that the change is
 * merged.
 */
const ACTIONS: [name: string, act: () => unknown, held: object][] = [
  [
    'shadow switch',
    () => manage.layerShadowEnableAction({ shadowEnable: on }),
    { shadow: { general: { enable: on } } },
  ],
  ['border switch', () => manage.layerBorderEnableAction({ data: { enable: on } }), { border: { enable: on } }],
  [
    'key frames',
    () => manage.layerKeyFrameAction({ enable: on, speedType: 3, startTime: 100, animationTime: 400 }),
    { keyFrame: { enable: on, speedType: 3, startTime: 100, animationTime: 400 } },
  ],
  ['3D', () => manage.layerThreeDAction({ enable: on }), { threeD: { enable: on } }],
  [
    'one channel',
    () => manage.layerImageQualityAction({ contrast: { R: 61 } }),
    { imageQuality: { contrast: { R: 61, G: 50, coefficient: 50 } } },
  ],
  ['opacity', () => manage.layerOpacityAction({ opacity: 35 }), { opacity: 35 }],
  ['opacity without a default', () => manage.layerOpacityResetAction({}), { opacity: 0 }],
  [
    'shape',
    () => manage.layerAspectValueAction(LayerAspectRatio.FourToThree),
    { aspectRatio: { aspectRatio: LayerAspectRatio.FourToThree } },
  ],
  ['lock of the shape', () => manage.layerAspectRatioEnableAction(true), { aspectRatio: { locked: AspectLock.lock } }],
];

test('each action changes the selected layers on their device', async () => {
  const page = await startLiveLayers();
  await select('Keynote');
  for (const [name, act, held] of ACTIONS) {
    await act();
    await expect.poll(() => page.held('Keynote'), { message: name }).toMatchObject(held);
  }
  await page.expectTruePicture();
});

// One kind of change wins in each record. With a quality and opacity 1, the opacity stays 100;
// with both switches set, only monochrome is applied. An unknown key changes nothing.
test.for<[ImageAttrChange, object]>([
  [
    { imageQuality: { hue: 30 }, opacity: 1 },
    { imageQuality: { hue: 30 }, opacity: 100 },
  ],
  [{ opacity: 0 }, { opacity: 0 }],
  [{ isInverse: 1, isMonochrome: 1 }, { general: { isMonochrome: 1, isInverse: 0 } }],
  [{ isInverse: 1 }, { general: { isMonochrome: 0, isInverse: 1 } }],
  [{ saturation: 40 } as object, { imageQuality: { saturation: 50 }, opacity: 100 }],
])('the record %j is one change of the picture', async ([record, held]) => {
  const page = await startLiveLayers();
  await select('Keynote');
  await manage.layerImageAttrAction(record);
  expect(page.held('Keynote')).toMatchObject(held);
});

test('layers of two devices with the same id each get their own value', async () => {
  const page = await startLiveLayers();
  await select('Keynote', 'Panel');
  const [one, two] = ['Keynote', 'Panel'].map(shown);
  expect(one?.layerId).toBe(two?.layerId);
  const withWidth = ({ layerId, border }: typeof one & object, hWidth: number) => ({
    ...{ layerId, border: { ...border, enable: on, size: { ...border.size, hWidth } } },
  });
  // Both entries carry the same layerId, so their order must follow the selection: the first match
  // is used up by Keynote, which leaves 9 for Panel.
  await manage.layerBorderAction({
    borderData: [one && withWidth(one, 7), two && withWidth(two, 9)].flatMap((e) => e ?? []),
  });
  expect(page.held('Keynote')?.border.size.hWidth).toBe(7);
  expect(page.held('Panel')?.border.size.hWidth).toBe(9);
});

test('a value that moves is one step of the history', async () => {
  const page = await startLiveLayers();
  await select('Keynote');
  const before = shown('Keynote').opacity;
  // With isChangeStop false the gesture stays open, so 80, 60 and the final 40 share one history
  // step. A single undo therefore goes back to the value before 80, not to 60.
  for (const opacity of [80, 60]) expect(await manage.layerOpacityAction({ opacity, isChangeStop: false })).toBe(true);
  expect(await manage.layerOpacityAction({ opacity: 40, isChangeStop: true })).toBe(true);
  expect(page.held('Keynote')?.opacity).toBe(40);
  expect(await undoLayerEdit()).toBe(true);
  expect(page.held('Keynote')?.opacity).toBe(before);
});
