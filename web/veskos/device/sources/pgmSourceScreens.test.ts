import { expect, it } from 'vitest';
import { blankScreen } from '../../../../simulator/model/screens/blankScreen';
import { describedBy } from '../../../../tests/support/describedDevice';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getPgmSourceScreens } from './pgmSourceScreens';

/** Makes a screen over two devices. Its id is 1 on the main device A, and 7 on device B. */
function screen(guid: string, changes = {}, type = ScreenType.normal) {
  const info = blankScreen({ screenId: 1, guid, name: guid, type, snList: ['A', 'B'], createTime: 1 });
  // Two of its outputs stand side by side on device B. The timing is that of a single one.
  const window = { x: 1920, y: 0, width: 3840, height: 1080 };
  const deviceList = [{ sn: 'B', screenInfo: { ...info, screenId: 7, mosaic: { ...info.mosaic, window } } }];
  return {
    ...info,
    deviceList,
    mosaic: { ...info.mosaic, outputs: [{ sn: 'B' }] },
    ...changes,
  } as unknown as ScreenRecord;
}

it('offers the screens that the device can show, under the id that it knows them by', () => {
  const sources = '<SourceList Support="1"><Enum>3</Enum></SourceList>';
  const document = `<Device><Screens><Screen>${sources}</Screen></Screens></Device>`;
  const device = { sn: 'B', description: describedBy({ 'device/screen_2.xml': document }) };
  const screens = [
    screen('wall'),
    screen('off', { enable: OnOff.off }),
    screen('super', { isSuperScreen: true }),
    screen('elsewhere', { snList: ['A'] }),
    screen('empty', { mosaic: { outputs: [] } }),
    screen('shown by the other device', { mosaic: { outputs: [{ sn: 'A' }] } }),
    screen('aux', {}, ScreenType.AUX),
  ];

  expect(getPgmSourceScreens(device, screens, 'wall')).toMatchObject([
    { name: 'wall', sourceId: 7, width: 3840, height: 1080 },
  ]);
  expect(getPgmSourceScreens(device, screens, 'aux')).toEqual([]);
});
