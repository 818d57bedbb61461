import { expect, it } from 'vitest';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { getLayersOnLiveScreens, getScreensWithOutputs } from './screenLookup';

it('leaves out screens that are known to have no outputs', () => {
  const { normal, LED } = ScreenType;
  const empty = { outputs: [] };
  const screens = [{ type: normal }, { type: LED, mosaic: empty }, { type: normal, mosaic: empty }];
  expect(getScreensWithOutputs(screens)).toEqual(screens.slice(0, 2));
});

it('counts a screen as live unless it is frozen or has no outputs', () => {
  const screens = [
    { guid: 'untold', type: ScreenType.normal },
    { guid: 'empty', type: ScreenType.normal, mosaic: { outputs: [] } },
    { guid: 'frozen', type: ScreenType.normal, freeze: OnOff.on },
  ];
  const layers = screens.map(({ guid }) => ({ layerIdObj: { screenGuid: guid, sceneType: RegionFlag.PGM } }));
  expect(getLayersOnLiveScreens(layers, screens)).toEqual(layers.slice(0, 1));
});
