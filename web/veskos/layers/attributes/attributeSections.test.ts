/*
 * Checks the attribute sections from the field in a panel to the value that the device holds. A
 * change is built from a field or written as a function of the old value, given to the setting of
 * its section together with the shown layers, and then compared with the held record, the requests
 * sent or the toasts. Some tests first replace the device description or the page's own layer
 * model to reach a state that the started page does not have. The shown layers are looked up anew
 * by name after a change, since an object taken earlier keeps its old values.
 */
import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { A, MAIN, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import type { Section } from '../../../kit/form/section';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { toCropRatios } from '../../device/geometry/cropSize';
import { readAgain } from '../../device/reports/readReport';
import { CutoutType } from '../../foundation/enums/layer';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { LayerMask, LayerRecord } from '../../foundation/types/layer';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { deleteLayers } from '../actions/deleteLayers';
import { endRefs } from '../actions/layerRefs';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findLayerObstacle } from '../lookups/editLock';
import { findCutLayer } from '../lookups/layerPicture';
import { resourceNoticesAtom } from '../resourceNotices';
import { borderSection } from './borderSection';
import { cropSection, getCropArea } from './cropSection';
import {
  buildCutFillBody,
  cutCapacityDialogAtom,
  cutFillSetting,
  cutPlaceSection,
  cutPlaceSetting,
  resetCutLayer,
  setCutLayerSource,
} from './cutFill';
import { COLOUR_SWITCH_SECTIONS, layerColourSection, opacitySection, osdOpacitySection } from './effectSections';
import { flipSection } from './flipSection';
import {
  getShownTimes,
  keyFrameSection,
  keyFrameSetting,
  orderKeyFrameLayers,
  previewKeyFrames,
  resetKeyFrame,
} from './keyFrameSection';
import { keyingSection } from './keyingSection';
import { getLayerAttrSupport } from './layerFeatureSupport';
import { findLayerNumber, findSerialFlaw, nameSetting, serialSetting } from './layerNames';
import { maskSection } from './maskSection';
import {
  disableCutoutPickCursor,
  pickCutoutKeyColor,
  pickKeyColour,
  readCursor,
  resetMattingStrength,
} from './pickKeyColour';
import { shadowSection } from './shadowSection';
import { threeDSection } from './threeDSection';

/**
 * The value type never lets sections with different value types stand in one table. The cast gives
 * up the check of the value against the field, so a wrong value in a row shows up only when the
 * test runs.
 */
type AnySection = Section<EditorLayer, never>;
const any = (section: unknown) => section as AnySection;

/**
 * A field is found by its path or by the unique name of its knob. An unknown field, or a value
 * from which no change can be made, gives undefined, and the callers notice it because they expect
 * true.
 */
function change(section: AnySection, unique: string, value: unknown, ...names: string[]) {
  const field = section.fields.find(({ path, knob }) => path === unique || knob?.unique === unique);
  const made = field && changeField(field, value);
  return made ? section.setting.set(names.map(shown), made) : undefined;
}

/**
 * The held values are often in another unit than the entered one. For instance, 0.3 s of key
 * frames is held as 600 thousandths, which fits an effect of 500 ms, and a mask of 54 rows also
 * gets its ratio of 6000.
 */
const CHANGES: [section: unknown, field: string, value: unknown, held: object][] = [
  [maskSection, 'maskTop', 54, { mask: { top: 54, topRatio: 6000 } }],
  [flipSection, 'flipType', 3, { general: { flipType: 3 } }],
  [layerColourSection, 'contrast', 70, { imageQuality: { contrast: { coefficient: 70, R: 50 } } }],
  [opacitySection, 'opacity', 40, { opacity: 40 }],
  [COLOUR_SWITCH_SECTIONS[0], 'isMonochrome', true, { general: { isMonochrome: 1 } }],
  [COLOUR_SWITCH_SECTIONS[1], 'isInverse', true, { general: { isInverse: 1 } }],
  [shadowSection, 'window.x', -20, { shadow: { window: { x: -20, y: 5 } } }],
  [cropSection, 'positionX', 0, { crop: { xRatio: 0 } }],
  [threeDSection, 'enable', true, { threeD: { enable: 1 } }],
  [keyFrameSection, 'animationTime', 0.3, { keyFrame: { animationTime: 600 } }],
  [keyingSection, 'spill', 66, { cutout: { hue: { spill: 66 } } }],
];

test('each attribute reaches its device, and is one step of the history', { timeout: 60_000 }, async () => {
  const page = await startLiveLayers();
  const read = () => page.held('Keynote') as LayerRecord;
  for (const [section, field, value, held] of CHANGES) {
    const before = read();
    expect(await change(any(section), field, value, 'Keynote'), field).toBe(true);
    expect(read(), field).toMatchObject(held);
    // The same record object means that the device already held the value, so there is no step of
    // this row to undo. An undo here would take back the change of an earlier row.
    if (read() === before) continue;
    expect(await undoLayerEdit(), field).toBe(true);
    await expect.poll(read, { message: field }).toEqual(before);
    // The redo leaves the change in place, so the changes of the rows pile up on one layer and the
    // picture at the end is compared with all of them applied.
    await redoLayerEdit();
  }
  await page.expectTruePicture();
});

test('a number that is in use is not sent, and a free one is', async () => {
  const page = await startLiveLayers();
  const keynote = shown('Keynote');
  // The flaw is the id of a message. A number is refused only when another layer has it: the
  // layer's own number and the free 9 both pass.
  expect(findSerialFlaw(keynote, shown('Presenter').serial)).toBe('layer-serial-error-tip');
  expect(findSerialFlaw(keynote, keynote.serial)).toBeUndefined();
  expect(findSerialFlaw(keynote, 9)).toBeUndefined();
  expect(await serialSetting.set([keynote], () => 9)).toBe(true);
  expect(await nameSetting.set([keynote], (general) => ({ ...general, name: 'Main talk' }))).toBe(true);
  // The layer is found by its new name and must also have the new number, so the second change has
  // not put back the old serial.
  expect(page.held('Main talk')).toMatchObject({ serial: 9 });
});

test('a device that numbers its layers by place has no other numbers', async () => {
  await startLiveLayers();
  const features = '<Device><Features><Layer><LayerId Support="1"/></Layer></Features></Device>';
  const described = describedBy({ 'device/feature.xml': features });
  deviceManager.changeDeviceSection(A, DeviceStoreKey.xml, () => described);
  // Both serials are set to 0, so the numbers 1 and 2 expected below cannot come from them. Number
  // 2 then counts as taken for Keynote because Presenter stands in that place.
  changeLayerModel(['Keynote', 'Presenter'].map(shown).map(({ sn, layerId }) => ({ sn, layerId, serial: 0 })));
  expect(['Keynote', 'Presenter'].map((name) => findLayerNumber(shown(name)))).toEqual([1, 2]);
  expect(findSerialFlaw(shown('Keynote'), 2)).toBe('layer-serial-error-tip');
});

test('a control of the desk may mask as much as the layer has where the description gives no limit', async () => {
  await startLiveLayers();
  // Only the top edge has a limit. The bottom edge must then fall back to the height of the
  // layer's window, and the left and right edges to its width.
  const mask = '<Mask Support="1"><Top Max="50"/><Bottom/><Left/><Right/></Mask>';
  const layer = `<Device><Layers><Layer Type="2">${mask}</Layer></Layers></Device>`;
  deviceManager.changeDeviceSection(A, DeviceStoreKey.xml, () => describedBy({ 'device/layer_2.xml': layer }));
  const { width, height } = shown('Keynote').window;
  const [top] = readFields(maskSection, [shown('Keynote')]);
  expect(top?.relatedBiz?.data).toMatchObject({
    layerMaskXml: { Top: { Max: 50 }, Bottom: { Max: height }, Left: { Max: width }, Right: { Max: width } },
  });
});

test('opposite masks leave one row, a hue keeps to its range, and a crop to its source', async () => {
  await startLiveLayers();
  const layer = shown('Keynote');
  // The lower mask takes 800 rows and the upper one may take 99 at most, which leaves one row of a
  // height of 900.
  const mask = { ...layer.mask, enable: OnOff.on, buttom: 800 };
  const fields = readFields(maskSection, [{ ...layer, mask }]);
  const top = fields.find(({ unique }) => unique === 'maskTop');
  expect(top).toMatchObject({ min: 0, max: 99 });
  // The lower edge may have moved up since a fader was told how far the upper one can go.
  const change = top && changeField<EditorLayer, LayerMask>(top.field, 700);
  // The asked 700 is cut to 99 when the change is applied, not just in the range that the field
  // shows. The ratio follows the cut value: 99 of 900 rows is 11 percent, held as 11,000.
  expect(change?.(mask, layer)).toMatchObject({ top: 99, topRatio: 11_000, buttom: 800 });

  // The clip may not go beyond the ramp, so with a ramp of 30 the asked 80 ends at 30 and the ramp
  // itself stays as it is.
  const cutout = { ...layer.cutout, type: CutoutType.color, hue: { ...layer.cutout.hue, hueRamp: 30 } };
  const clip = readFields(keyingSection, [{ ...layer, cutout }]).find(({ unique }) => unique === 'hueClip');
  const widen = clip && changeField<EditorLayer, EditorLayer['cutout']>(clip.field, 80);
  expect(widen?.(cutout, layer)).toMatchObject({ hue: { hueRamp: 30, hueClip: 30 } });

  const source = { width: 1000, height: 1000 };
  const crop = { enable: OnOff.on, xRatio: 90_000, yRatio: 0, widthRatio: 50_000, heightRatio: 1 };
  // A ratio of 100,000 is the whole side. The crop would start at 900 and be 500 wide, which
  // passes the edge at 1000, so it moves back to 500 and keeps its width. The height would be a
  // hundredth of a row and is raised to 64.
  expect(getCropArea(crop, source)).toEqual({ x: 500, y: 0, width: 500, height: 64 });
  // Both lengths would be rounded up.
  const { xRatio, widthRatio } = toCropRatios(
    { x: 1279, y: 0, width: 641, height: 1080 },
    { width: 1920, height: 1080 },
  );
  // The two lengths fill the 1920 columns exactly, so their ratios must add up to the whole. They
  // are about 66,614.58 and 33,385.42, and rounding both up would give 100,001, a crop that
  // reaches past its source.
  expect(xRatio + widthRatio).toBe(100_000);
  // Ratios that are all zero stand for a crop that was never set. They give the whole source, not
  // an empty area or one of the smallest size.
  const never = { ...crop, xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 };
  expect(getCropArea(never, source)).toEqual({ x: 0, y: 0, ...source });
  const still = { ...layer.source, general: { ...layer.source.general, sourceType: LayerSourceType.BKG } };
  expect(readFields(cropSection, [{ ...layer, source: still }])[0]?.obstacle).toBe('edit-layer-source-crop-msg');
});

test('a source that has lost its signal can still be cropped, by the size that was set', async () => {
  const { service, held } = await startLiveLayers();
  const { sourceId: interfaceId } = shown('Keynote').source.general;
  service.cause(A, 'signal', { interfaceId, signal: 'none' });
  const readInput = () => readDeviceInterfaceList(A).find((input) => input.interfaceId === interfaceId);
  // The loss of the signal reaches the page later than the call that causes it. Without this wait
  // the crop could still be worked out from the live size, and the test would prove nothing.
  await expect.poll(() => readInput()?.actualThumbTiming.width).toBe(0);

  expect(readFields(cropSection, [shown('Keynote')])[0]?.obstacle).not.toBe('edit-layer-source-crop-msg');
  expect(await change(any(cropSection), 'positionWidth', 960, 'Keynote')).toBe(true);
  // With no live width left, 960 can be half the source only if the set width of 1920 is used.
  expect(held('Keynote')?.crop.widthRatio).toBe(50_000);
});

test('shadows that differ in their opacity alone have one colour', async () => {
  await startLiveLayers();
  const layer = shown('Keynote');
  // Only the opacity inside the colour object differs. A comparison of the whole object would mark
  // the colour as mixed too, and the panel would then show two colours where there is one.
  const other = { ...layer, shadow: { ...layer.shadow, color: { ...layer.shadow.color, opacity: 7 } } };
  const mixed = readFields(shadowSection, [layer, other]).flatMap((state) => (state.mixed ? state.unique : []));
  expect(mixed).toEqual(['color.opacity']);
});

test('cut and fill has a layer of its own, and excludes keying', async () => {
  const page = await startLiveLayers();
  const setCutFill = (enable: OnOff) => cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable }));
  const setKeying = (enable: OnOff) => keyingSection.setting.set([shown('Keynote')], (old) => ({ ...old, enable }));
  // Keying and cut and fill exclude each other in both directions. The one that is on has to be
  // switched off first; the attempt to switch on the other gives false and a toast that names what
  // to turn off.
  expect(await setKeying(OnOff.on)).toBe(true);
  expect(await setCutFill(OnOff.on)).toBe(false);
  expect(page.toasts.at(-1)).toMatch(/Turn off keying/);
  expect(await setKeying(OnOff.off)).toBe(true);

  expect(await setCutFill(OnOff.on)).toBe(true);
  expect(await setKeying(OnOff.on)).toBe(false);
  expect(page.toasts.at(-1)).toMatch(/Turn off Cut & Fill/);
  const readCut = () => findCutLayer(shown('Keynote'), useEditorStore.getState().layerList);
  // The cut layer is not there as soon as the switch has been accepted, so the test waits until
  // the layer list contains it before it takes the object.
  await expect.poll(readCut).toBeDefined();
  const place = { x: 10, y: 20, width: 50, height: 40 };
  const cut = readCut() as EditorLayer;
  expect(await cutPlaceSetting.set([cut], (old) => ({ ...old, relative: place }))).toBe(true);
  const readHeld = () => page.device(A).layerList.find(({ layerId }) => layerId === cut.layerId)?.cutFill;
  expect(readHeld()?.relative).toEqual(place);
  // The delay keeps the move on its way while the reset begins. Both report success, and the reset
  // must still have the last word, so the device ends with x 0 and width 100 and not with x 30.
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/relative', delayMs: 300, times: 1 });
  const isMoved = cutPlaceSetting.set([cut], (old) => ({ ...old, relative: { ...place, x: 30 } }));
  expect(await resetCutLayer(cut)).toBe(true);
  expect(await isMoved).toBe(true);
  expect(readHeld()).toMatchObject({ relative: { x: 0, width: 100 }, curve: { end: { x: 255, y: 255 } } });

  expect(await cutPlaceSetting.set([cut], (old) => ({ ...old, relative: place }))).toBe(true);
  // The reset is left running on purpose, so that the references end while it is under way. It
  // then has to give false and leave the place alone, because the id may by now belong to another
  // layer. This is not a lack of capacity either, so that dialog stays closed.
  const isReset = resetCutLayer(cut);
  // A take gives the ids to other layers.
  endRefs(() => true);
  expect(await isReset).toBe(false);
  expect(readHeld()?.relative).toEqual(place);
  expect(cutCapacityDialogAtom.get()).toBe(false);
});

test('a cut keeps its place when the pair is switched off and on, and has its fields where only fills are described', async () => {
  const page = await startLiveLayers();
  const setCutFill = (enable: OnOff) => cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable }));
  const readCut = () => useEditorStore.getState().layerList.find(({ fillId }) => fillId === shown('Keynote').layerId);
  await setCutFill(OnOff.on);
  await expect.poll(readCut).toBeDefined();
  const place = { x: 10, y: 20, width: 50, height: 40 };
  await cutPlaceSetting.set([readCut() as EditorLayer], (old) => ({ ...old, relative: place }));
  await page.expectTruePicture();
  const { sn, layerId, cutFill } = shown('Keynote');
  const whole = { x: 0, y: 0, width: 100, height: 100 };
  for (const enable of [OnOff.off, OnOff.on]) {
    // The page's model is given the opposite switch state, so that there is something to change,
    // and a place that covers the whole layer. The request must nevertheless carry the place set
    // above, so it cannot be built from the fill layer's model alone.
    changeLayerModel([{ sn, layerId, cutFill: { ...cutFill, enable: 1 - enable, relative: whole } }]);
    expect(await setCutFill(enable)).toBe(true);
    expect(page.readSent('PUT layers/cut-fill-switch').at(-1)).toMatchObject([
      { cutFill: { enable, relative: place } },
    ]);
    await page.expectTruePicture();
  }

  // This description has cut and fill for a single layer type and gives no limits for the place.
  // The cut must still have its four rows, in the order x, y, width, height, which is the order of
  // the keys in place.
  const layer = '<Device><Layers><Layer Type="256"><CutFill Support="1"/></Layer></Layers></Device>';
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.xml, () => describedBy({ 'device/layer_256.xml': layer }));
  const rows = readFields(cutPlaceSection, [readCut() as EditorLayer]);
  expect(rows.map(({ value }) => value)).toEqual(Object.values(place));
});

test('a still picture that cuts a layer with key frames is told to cost it these', async () => {
  const { toasts } = await startLiveLayers();
  await keyFrameSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }));
  await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }));
  const readCut = () => findCutLayer(shown('Keynote'), useEditorStore.getState().layerList);
  await expect.poll(readCut).toBeDefined();
  // The cut layer is read again for each call, so the second source is set on the layer as the
  // first call left it.
  const cutBy = (sourceType: LayerSourceType, sourceId: number) =>
    setCutLayerSource(readCut() as EditorLayer, { sourceType, sourceId });
  expect(await cutBy(LayerSourceType.input, 1)).toBe(true);
  expect(toasts).toEqual([]);
  // The change still succeeds, so the toast informs the operator and does not hold the change
  // back. An input as the source gave no toast just before, which ties the message to the still
  // picture.
  expect(await cutBy(LayerSourceType.BKG, 1)).toBe(true);
  expect(toasts).toEqual([expect.stringContaining('still source')]);
});

test('a cut covers its whole fill layer where the description gives no numbers', () => {
  const layer = '<Layer Type="2"><CutFill Support="1"/></Layer>';
  const described = describedBy({ 'device/layer_2.xml': `<Device><Layers>${layer}</Layers></Device>` });
  // A description without numbers and no description at all must lead to the same body: the whole
  // area in percent and a curve from 0 to 255.
  for (const description of [described?.layer('2')?.child('CutFill'), undefined]) {
    expect(buildCutFillBody(description, OnOff.on, undefined, 1, A).cutFill).toEqual({
      enable: OnOff.on,
      relative: { x: 0, y: 0, width: 100, height: 100 },
      curve: { start: { x: 0, y: 0 }, end: { x: 255, y: 255 } },
    });
  }
});

test('a crop, a border, a key or the like that a layer has never had begins with something to see', async () => {
  const { held, readSent } = await startLiveLayers();
  const none = { x: 0, y: 0, width: 0, height: 0 };
  const noCurve = { start: { x: 0, y: 0 }, end: { x: 0, y: 0 } };
  const black = { R: 0, G: 0, B: 0 };
  const { sn, layerId, shadow, cutout } = shown('Keynote');
  const crop = { enable: OnOff.off, xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 };
  const cutFill = { enable: OnOff.off, relative: none, curve: noCurve };
  const keyFrame = { enable: OnOff.off, speedType: 0, startTime: 0, animationTime: 0 };
  const border = { enable: OnOff.off, type: 0, color: black, size: { hWidth: 0, vWidth: 0 } };
  const noKey = { ...cutout, type: 0, hue: { ...cutout.hue, color: black, hueRamp: 0, hueClip: 0 } };
  const untold = { crop, cutFill, keyFrame, border, shadow: { ...shadow, window: none }, cutout: noKey };
  // Only the page's model is overwritten with zeros, which is how a layer looks that never had
  // these attributes. Switched on as they are, they would have no size, no duration or no visible
  // colour.
  changeLayerModel([{ sn, layerId, ...untold }]);

  for (const section of [cropSection, shadowSection, keyFrameSection, borderSection, keyingSection].map(any)) {
    const { switchPath: path = '' as never, completeSwitch: complete, titleId: labelId } = section;
    // The switch is put together from the section's own path and completion. The completion has to
    // fill in usable values in the same change that switches the attribute on, so that the device
    // gets them in one go.
    const switchOn = changeField({ kind: 'switch', path, labelId, complete }, true);
    // If no change can be made from the switch, unreachable throws, so a section without a usable
    // switch fails the test and is not passed over.
    expect(await section.setting.set([shown('Keynote')], switchOn ?? expect.unreachable())).toBe(true);
  }
  expect(held('Keynote')).toMatchObject({
    crop: { enable: OnOff.on, widthRatio: 100_000, heightRatio: 100_000 },
    shadow: { general: { enable: OnOff.on }, window: { width: 100, height: 100 } },
    keyFrame: { enable: OnOff.on, animationTime: 1000 },
    border: { enable: OnOff.on, type: 1, color: { R: 255, G: 255, B: 255 }, size: { hWidth: 4, vWidth: 4 } },
    cutout: {
      enable: OnOff.on,
      type: CutoutType.color,
      hue: { color: { R: 0, G: 255, B: 0 }, hueRamp: 40, hueClip: 20 },
    },
  });

  // A layer is either keyed or shaped.
  expect(await keyingSection.setting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.off }))).toBe(true);
  expect(await cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }))).toBe(true);
  // This takes the first entry of the first request. The default keeps the destructuring from
  // throwing when nothing was sent, and the comparison below then fails on undefined with a
  // clearer message.
  const [[sent] = []] = readSent('PUT layers/cut-fill-switch') as { cutFill: object }[][];
  expect(sent?.cutFill).toEqual({
    enable: OnOff.on,
    relative: { x: 0, y: 0, width: 100, height: 100 },
    curve: { start: { x: 0, y: 0 }, end: { x: 255, y: 255 } },
  });
});

test('cut and fill without a verdict is not sent, and the operator reads the reason, not a lack of resources', async () => {
  const { service, toasts, readSent } = await startLiveLayers();
  const ask = 'PUT system/auxiliary/assess/layers-cutfill';
  // The refusal holds for one request only. The first attempt thus gets no verdict, while the
  // second one is really assessed and fails for the layer limit, which is the case that leaves a
  // resource notice.
  service.faults.add({ kind: 'refusal', endpoint: ask, code: ReplyCode.badParameter, times: 1 });
  const switchOn = () => cutFillSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on }));
  expect(await switchOn()).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('8210')]);
  expect(resourceNoticesAtom.get()).toEqual([]);
  expect(readSent('PUT layers/cut-fill-switch')).toEqual([]);

  service.cause(A, 'layerLimit', { count: 1 });
  expect(await switchOn()).toBe(false);
  expect(resourceNoticesAtom.get()).toMatchObject([{ guid: MAIN }]);
  expect(readSent('PUT layers/cut-fill-switch')).toEqual([]);
});

test('a picked colour becomes the key, and a refused pick keeps the old one', async () => {
  const page = await startLiveLayers();
  const readHue = () => page.held('Keynote')?.cutout.hue;
  const before = readHue()?.color;
  // A point outside the picture and a pick that was aborted beforehand both give false. The colour
  // is compared after both, so neither may have changed it on the device.
  expect(await pickKeyColour([shown('Keynote')], { x: 5000, y: 5 })).toBe(false);
  expect(await pickKeyColour([shown('Keynote')], { x: 5, y: 5 }, AbortSignal.abort())).toBe(false);
  expect(readHue()?.color).toEqual(before);
  expect(await pickKeyColour([shown('Keynote')], { x: 5, y: 5 })).toBe(true);
  expect(readHue()).toMatchObject({ pos: { x: 5, y: 5 } });
  expect(readHue()?.color).not.toEqual(before);
  expect(shown('Keynote').cutout.type).toBe(CutoutType.color);

  // The picker ends with its layer, and a refusal then would only mislead.
  const keynote = shown('Keynote');
  // The layer has to be gone before the cursor is switched off. The call then counts as done,
  // since no picture is left to clear, and the number of toasts stays the same.
  expect(await deleteLayers([{ sn: keynote.sn, id: keynote.layerId }])).toBe(true);
  const toldBefore = page.toasts.length;
  expect(await disableCutoutPickCursor(keynote)).toBe(true);
  expect(page.toasts).toHaveLength(toldBefore);
});

test('a picked colour reaches the selected layers with the same kind of key only', async () => {
  const page = await startLiveLayers();
  const { setting: keying } = keyingSection;
  const setKind = (name: string, type: CutoutType) =>
    keying.set([shown(name)], (cutout) => ({ ...cutout, enable: OnOff.on, type }));
  await setKind('Keynote', CutoutType.color);
  // Keynote is keyed by colour and Presenter by brightness. The picked point may go only to
  // Keynote, and the pick still succeeds although one selected layer is left out.
  await setKind('Presenter', CutoutType.brightness);
  const foreground = page.held('Presenter')?.cutout.brightness.foregroundColor;
  expect(await pickKeyColour([shown('Keynote'), shown('Presenter')], { x: 5, y: 5 })).toBe(true);
  expect(page.held('Keynote')?.cutout.hue.pos).toEqual({ x: 5, y: 5 });
  expect(page.held('Presenter')?.cutout.brightness.foregroundColor).toEqual(foreground);
});

test.for([CutoutType.color, CutoutType.intelligent])(
  'after a pick, no change of a key of kind %i brings the cursor back into the picture',
  async (type) => {
    const { held } = await startLiveLayers();
    const { setting: keying } = keyingSection;
    await keying.set([shown('Keynote')], (cutout) => ({ ...cutout, enable: OnOff.on, type }));
    await pickCutoutKeyColor(shown('Keynote'), { x: 5, y: 5 });
    // The list is read again so that the page's own copy has the cursor switched on. A later
    // change of the key is built from that copy and could send the cursor back to the device,
    // which is what this test rules out.
    readAgain(A, DeviceStoreKey.layerList);
    await expect.poll(() => readCursor(shown('Keynote')).enable).toBe(OnOff.on);
    expect(await disableCutoutPickCursor(shown('Keynote'))).toBe(true);

    await keying.set([shown('Keynote')], (cutout) => ({ ...cutout, hue: { ...cutout.hue, spill: 66 } }));
    expect(held('Keynote')?.cutout).toMatchObject({
      hue: { spill: 66 },
      cursor: { enable: OnOff.off },
      intelligence: { enable: OnOff.off },
    });
  },
);

test('a cancelled pick of smart keying leaves no cursor in the picture', async () => {
  const { held } = await startLiveLayers();
  const smart = { enable: OnOff.on, type: CutoutType.intelligent };
  await keyingSection.setting.set([shown('Keynote')], (cutout) => ({ ...cutout, ...smart }));
  await pickCutoutKeyColor(shown('Keynote'), { x: 5, y: 5 });
  readAgain(A, DeviceStoreKey.layerList);
  await expect.poll(() => readCursor(shown('Keynote')).enable).toBe(OnOff.on);
  // The strength goes back by a request of its own, and either of the two may be the last.
  const layers = [shown('Keynote')];
  // The two run at the same time, so the result must not depend on which answer comes first.
  await Promise.all([disableCutoutPickCursor(shown('Keynote')), resetMattingStrength(layers)]);
  expect(held('Keynote')?.cutout.intelligence.enable).toBe(OnOff.off);
});

// A duration is shown as at least 0.1 s, and the delay gives way so that both fit into the effect.
// In the second row the start is 1.8 s and the length 0.5 s, too much for 2 s, so the delay drops
// to 1.5 s. In the last row 0.01 s becomes 0.1 s and the delay 0.9 s. The third row fits and stays
// as it is.
test.for([
  // Each row: the effect in ms, start and length in thousandths, the shown delay and duration.
  [100, 500, 500, 0, 0.1],
  [2000, 900, 250, 1.5, 0.5],
  [1000, 200, 300, 0.2, 0.3],
  [1000, 1000, 10, 0.9, 0.1],
] as const)(
  'in %i ms, key frames from %i for %i thousandths are shown as %f s and %f s',
  ([effectMs, startTime, animationTime, delay, duration]) => {
    const keyFrame = { enable: OnOff.on, speedType: 0, startTime, animationTime };
    expect(getShownTimes(keyFrame, { effectMs, whole: 1000 })).toEqual({ delay, duration });
  },
);

test('key frames that a shorter effect has made too short are sent as long as they are shown', async () => {
  const { held } = await startLiveLayers();
  const setTimes = (startTime: number, animationTime: number) =>
    keyFrameSetting.set([shown('Keynote')], (old) => ({ ...old, enable: OnOff.on, startTime, animationTime }));
  useEditorStore.setState(({ switchEffect }) => ({ switchEffect: { ...switchEffect, time: 1000 } }));

  // In an effect of 1000 ms a length of 10 is 0.01 s, less than the shortest one shown. Changing
  // only the start must therefore also send the length of 100.
  await setTimes(200, 10);
  expect(await change(any(keyFrameSection), 'startTime', 0.5, 'Keynote')).toBe(true);
  expect(held('Keynote')?.keyFrame).toMatchObject({ startTime: 500, animationTime: 100 });
  await setTimes(1000, 10);
  // Even a change of the speed alone puts the times right: start 1000 and length 10 would end past
  // the effect, so they are sent as 900 and 100.
  expect(await change(any(keyFrameSection), 'speedType', 3, 'Keynote')).toBe(true);
  expect(held('Keynote')?.keyFrame).toMatchObject({ speedType: 3, startTime: 900, animationTime: 100 });
});

test('the lowest number leads key frames, and their preview keeps edits off until it ends', async () => {
  await startLiveLayers();
  const layers = ['Presenter', 'Keynote'].map(shown);
  // The layers are passed with Presenter first, so Keynote can only come first by being sorted.
  // The fields then show its value and mark it as mixed where Presenter differs.
  const [first] = orderKeyFrameLayers(layers);
  expect(first?.general.name).toBe('Keynote');
  expect(readFields(keyFrameSection, orderKeyFrameLayers(layers))[2]).toMatchObject({ value: 0.5, mixed: true });
  expect(resetKeyFrame(shown('Presenter').keyFrame, shown('Presenter')).enable).toBe(OnOff.off);

  const findHold = () => findLayerObstacle(shown('Presenter'));
  const preview = previewKeyFrames([shown('Presenter')]);
  // The hold is checked before the preview is awaited, so it has to be set in the same step that
  // starts the preview. Its end is polled because it may come after the promise has settled.
  expect(findHold()).toBe('keyFrame-previewing');
  await preview;
  await expect.poll(findHold).toBeUndefined();

  // The end of this preview comes too late for the next project.
  await previewKeyFrames([shown('Presenter')]);
  expect(findHold()).toBe('keyFrame-previewing');
  // Without a project the hold must be gone at once, which is why this is checked directly and not
  // polled.
  useProjectDeviceStore.setState({ project: undefined });
  expect(findHold()).toBeUndefined();
});

test('a section is there when all selected layers can have it, alone and together', async () => {
  await startLiveLayers();
  const [one, two] = [shown('Keynote'), shown('Presenter')];
  expect(getLayerAttrSupport([one])).toMatchObject({ isSupportCutout: true, isSupportMask: true, isSupportName: true });
  // A section stays only if both layers can have it. Keying is lost although Keynote alone has it,
  // masks stay, and the name goes because it belongs to a single layer.
  expect(getLayerAttrSupport([one, two])).toMatchObject({
    isSupportCutout: false,
    isSupportCutAndFill: false,
    isSupportMask: true,
    isSupportName: false,
    layerSerialNumberFeature: { support: true, editable: true },
  });
  // An empty selection supports nothing. A plain check that every layer has the feature would be
  // true for no layers, so this case needs its own answer.
  expect(getLayerAttrSupport([])).toMatchObject({ isSupportMask: false });
  // Both devices say that pictures can be transparent, but on a switcher that means nothing.
  const offersPictureOpacity = (name: string) => getLayerAttrSupport([shown(name)]).isSupportOsdImgOpacity;
  expect([offersPictureOpacity('Keynote'), offersPictureOpacity('Lower third')]).toEqual([false, true]);
});

test('the number of a layer can be changed only if it is of the kind that is shown', async () => {
  await startLiveLayers();
  const keynote = shown('Keynote');
  const isEditable = (numbers: string) => {
    const feature = `<Device><Features><Layer>${numbers}</Layer></Features></Device>`;
    const description = describedBy({ 'device/feature.xml': feature });
    deviceManager.changeDeviceSection(keynote.sn, DeviceStoreKey.xml, () => description);
    return getLayerAttrSupport([keynote]).layerSerialNumberFeature.editable;
  };
  const serial = '<Serial Support="1" Editable="1"/>';
  // The serial may be edited in both descriptions. In the first one the layer id is not supported,
  // so the serial decides; in the second the layer id is the number shown, and its own Editable of
  // 0 decides.
  expect(isEditable(`<LayerId Support="0" Editable="0"/>${serial}`)).toBe(true);
  expect(isEditable(`<LayerId Support="1" Editable="0"/>${serial}`)).toBe(false);
});

test('a picture over a programme can be transparent where the device says so of nothing but pictures', async () => {
  const { device } = await startLiveLayers();
  const { sn, layerId } = shown('Lower third');
  // Opacity is described for the picture component alone and not for the layer itself, yet the row
  // must still get the full range of 0 to 100.
  const element = '<OSD><Picture><PictureComponent><Opacity Support="1"/></PictureComponent></Picture></OSD>';
  const layer = `<Device><Layers><Layer Type="512">${element}</Layer></Layers></Device>`;
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.xml, () => describedBy({ 'device/layer_512.xml': layer }));
  // The screen is switched to editing the programme directly before the opacity is changed, so the
  // value has to reach the layer on the device in that mode as well.
  changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.on }));
  const [row] = readFields(osdOpacitySection, [shown('Lower third')]);
  expect(row).toMatchObject({ min: 0, max: 100, default: 100 });
  expect(await change(any(osdOpacitySection), 'opacity', 40, 'Lower third')).toBe(true);
  expect(device(sn).layerList.find((one) => one.layerId === layerId)?.opacity).toBe(40);
});
