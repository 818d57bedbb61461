/*
 * Checks the lookups that pick layers by screen, scene, driving mode, device and id. The lists
 * hold near misses that differ from the wanted layer in one property, so that dropping a single
 * condition makes a test fail.
 */
import { expect, it, vi } from 'vitest';
import { ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { filterLayersById, findScreenLogoLayer, getLayerClearList } from './layerLookup';

const { PGM, PVW } = RegionFlag;
const layerOn = (screenGuid: string, sceneType: RegionFlag) => ({ layerIdObj: { screenGuid, sceneType } });

it('clears one scene and mode of one screen, and nothing when either of the first two is unknown', () => {
  const { VIDEO_CTRL, INDEPENDENT_CTRL } = ScreenControlMode;
  // Layer 4 has no screenMode and so matches whichever mode is asked for; layers 1, 2 and 3 fail
  // on mode, scene and screen in turn.
  const layers = [
    { ...layerOn('wall', PVW), sn: 'A', layerId: 0, screenMode: VIDEO_CTRL },
    { ...layerOn('wall', PVW), sn: 'A', layerId: 1, screenMode: INDEPENDENT_CTRL },
    { ...layerOn('wall', PGM), sn: 'A', layerId: 2, screenMode: VIDEO_CTRL },
    { ...layerOn('side', PVW), sn: 'A', layerId: 3, screenMode: VIDEO_CTRL },
    { ...layerOn('wall', PVW), sn: 'B', layerId: 4 },
  ];
  const report = vi.fn();
  expect(getLayerClearList(layers, { guid: 'wall', sceneType: PVW }, VIDEO_CTRL, report)).toEqual([
    { sn: 'A', layerId: 0 },
    { sn: 'B', layerId: 4 },
  ]);
  // The unknown scene is passed on as [undefined], which matches none of these layers. A bare
  // undefined would select the default, preview and programme together.
  expect(getLayerClearList(layers, { guid: 'wall' }, undefined, report)).toEqual([]);
  expect(getLayerClearList(layers, { sceneType: PVW }, undefined, report)).toBeUndefined();
  expect(report).toHaveBeenCalledOnce();
});

it('picks layers by device and id, in the order of the list', () => {
  const layers = ['A', 'B'].flatMap((sn) => [1, 2].map((layerId) => ({ sn, layerId })));
  const keys = [
    { sn: 'B', id: 1 },
    { sn: 'A', id: 2 },
  ];
  // Keys come as B1, A2, but the result keeps the order of the list: A2, then B1.
  expect(filterLayersById(keys, layers)).toEqual([layers[1], layers[2]]);
});

it('finds the logo that is switched on in one scene of a screen', () => {
  const layer = (sceneType: RegionFlag, type: LayerTypeBit, enable: OnOff) => ({
    layerIdObj: { screenGuid: 'wall', sceneType, type },
    enable,
  });
  const others = [
    layer(PVW, LayerTypeBit.normal, OnOff.on),
    layer(PVW, LayerTypeBit.logo, OnOff.off),
    layer(PGM, LayerTypeBit.logo, OnOff.on),
  ];
  const logo = layer(PVW, LayerTypeBit.logo, OnOff.on);
  expect(findScreenLogoLayer([...others, logo], 'wall', PVW)).toBe(logo);
});
