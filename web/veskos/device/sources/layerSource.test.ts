import { describe, expect, it } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { SourceBackupSwitchMode } from '../../foundation/enums/interface';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType, LINKED_SOURCE_TYPE } from '../../foundation/enums/source';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { findLayerForSource, isPictureSourceOnKeyFrameLayer, isSameLayerSource, sourceTypeOf } from './layerSource';
import { layerSourceMatches } from './sourceKeying';
import { getLayerTypeForSource } from './sourceKinds';

const { input, crop, BKG, Logo, pictureOSD } = LayerSourceType;
const source = (sourceType: LayerSourceType, sourceId: number) => ({ sourceType, sourceId });

describe('a source switch', () => {
  it('goes to the top-most selected layer of the device that has the source', () => {
    const layerIdObj = { screenGuid: 'main', sceneType: RegionFlag.PVW, type: LayerTypeBit.normal };
    const selected = [3, 5, 4].map((zorder) => ({ sn: 'A', layerId: zorder * 10, zorder, layerIdObj }));
    const onOther = { sn: 'B', layerId: 30, zorder: 9, layerIdObj };
    expect(findLayerForSource([...selected, onOther], 'A', [])?.layerId).toBe(50);
    expect(findLayerForSource([], 'A', [])).toBeUndefined();
  });

  it.each([
    [LayerSourceType.bkgPicture, undefined, BKG],
    [LINKED_SOURCE_TYPE, 4, crop],
    [LINKED_SOURCE_TYPE, undefined, input],
    [77, 4, input],
  ])('turns type %i with parent %s into %i', (type, parentId, sourceType) => {
    expect(sourceTypeOf({ type, id: 2, parentId })).toBe(sourceType);
  });

  const shown = { general: source(input, 1), primary: source(input, 2) };
  it.each([
    ['the shown source', LayerTypeBit.normal, source(input, 1), true, true],
    ['the primary source', LayerTypeBit.normal, source(input, 2), true, true],
    ['what the namesake on another device shows', LayerTypeBit.normal, source(input, 3), true, false],
    ['a logo', LayerTypeBit.normal, source(Logo, 1), true, true],
    ['an OSD picture', LayerTypeBit.osd, source(pictureOSD, 1), false, false],
    ['a picture without still layers', LayerTypeBit.normal, source(BKG, 1), false, true],
    ['a picture with still layers', LayerTypeBit.normal, source(BKG, 1), true, false],
    ['a picture on a model with still layers', LayerTypeBit.normal, source(BKG, 1), ModelId.Morv, false],
    ['a picture on another model', LayerTypeBit.normal, source(BKG, 1), ModelId.Selm1, true],
    ['a picture on the background', LayerTypeBit.bkg, source(BKG, 1), false, false],
  ])('to %s is skipped or not', (_, type, general, stillLayers, isSkipped) => {
    const layers = [
      { sn: 'B', layerId: 1, layerIdObj: { type }, source: { general: source(input, 3) } },
      { sn: 'A', layerId: 1, layerIdObj: { type }, source: shown },
    ];
    expect(isSameLayerSource({ sn: 'A', layerId: 1, source: { general } }, layers, stillLayers)).toBe(isSkipped);
  });

  it('meets keying on the source, its input, its backup or its primary', () => {
    const interfaces = [
      { interfaceId: 1, cutout: { enable: OnOff.on }, crops: [{ cropId: 8 }] },
      { interfaceId: 2, cutout: { enable: OnOff.off }, crops: [{ cropId: 1 }] },
    ];
    const pair: SourceBackupRecord = {
      primarySourceId: 2,
      primarySourceType: input,
      backupSourceId: 1,
      backupSourceType: input,
      switchMode: SourceBackupSwitchMode.auto,
      usingSourceId: 2,
      usingSourceType: input,
      primaryFirst: OnOff.off,
    };
    const matches = (general: typeof shown.general, backup: SourceBackupRecord[] = [], primary = general) =>
      layerSourceMatches({ general, primary }, interfaces, { sourceBackup: { backup } });
    expect([source(input, 1), source(crop, 8)].map((general) => matches(general))).toEqual([true, true]);
    expect([source(input, 2), source(crop, 1), source(BKG, 1)].some((general) => matches(general))).toBe(false);
    expect(matches(source(input, 2), [pair])).toBe(true);
    expect(matches(source(input, 2), [], source(input, 1))).toBe(true);
  });
});

it.each([
  [Logo, ScreenType.AUX, undefined, LayerTypeBit.logo],
  [LayerSourceType.liveBKG, ScreenType.normal, undefined, LayerTypeBit.bkg],
  [BKG, ScreenType.normal, LayerSourceTabLabel.Bkg, LayerTypeBit.bkg],
  [BKG, ScreenType.normal, LayerSourceTabLabel.Gallery, LayerTypeBit.normal],
  [input, ScreenType.AUX, LayerSourceTabLabel.Bkg, LayerTypeBit.aux],
])('source type %i on screen type %i from tab %s makes layer type %i', (sourceType, screenType, sourceTab, type) => {
  expect(getLayerTypeForSource({ sourceType, screenType, sourceTab })).toBe(type);
});

it.each([
  [input, BKG, OnOff.on, true],
  [input, BKG, OnOff.off, false],
  [Logo, BKG, OnOff.on, false],
  [input, pictureOSD, OnOff.on, false],
])('a switch from type %i to %i with key frames at %i costs them: %s', (shown, wanted, enable, isLost) => {
  const layer = { source: { general: source(shown, 1) }, keyFrame: { enable } };
  expect(isPictureSourceOnKeyFrameLayer({ source: { general: source(wanted, 2) } }, layer)).toBe(isLost);
});
