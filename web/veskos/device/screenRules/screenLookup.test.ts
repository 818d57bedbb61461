import { expect, it } from 'vitest';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { getLayersOnLiveScreens } from './screenLookup';

const { PGM } = RegionFlag;
const layerOn = (screenGuid: string, sceneType: RegionFlag) => ({ layerIdObj: { screenGuid, sceneType } });

it('counts a screen as live unless it is frozen or known to have no outputs', () => {
  const screens = [
    { guid: 'untold' },
    { guid: 'empty', mosaic: { outputs: [] } },
    { guid: 'led', mosaic: { outputs: [] }, screenIdObj: { type: ScreenType.LED } },
    { guid: 'frozen', freeze: OnOff.on },
  ];
  const layers = screens.map(({ guid }) => layerOn(guid, PGM));
  expect(getLayersOnLiveScreens(layers, screens)).toEqual([layerOn('untold', PGM), layerOn('led', PGM)]);
});
