// These tests cover the descriptions that no simulated model has.
import { expect, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { ModelId } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { ScreenSortWay, ScreenType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getAudioSwitchSupport } from './audioSwitch';
import { getScreenTypeColorOptions } from './colourFeatures';
import { getHdcpOptions } from './hdcpOptions';
import { getCheckBlankSupport, getImageQualityInterface } from './interfaceFeatures';
import { isLayerRoamSupported, isLayerStillSupported, readKeyframeDisabled } from './layerFeatures';
import { readConnectRotateLimit } from './rotateLimit';
import {
  getFtbTimeRange,
  isCustomScreenDeleteSupported,
  readCustomScreenDeleteSupport,
  readScreenFeatureSupport,
  readScreenSortWay,
} from './screenFeatures';

vi.mock('../../foundation/logging/logger');

const withFeatures = (content: string) =>
  describedBy({ 'device/feature.xml': `<Device><Features>${content}</Features></Device>` });

const withScreen = (content: string) =>
  describedBy({ 'device/screen_2.xml': `<Device><Screens><Screen>${content}</Screen></Screens></Device>` });

test('a screen type without modes offers nothing of them, and its switches may stand among its features', () => {
  const description = withScreen(`<SourceList Support="0"><Enum>2</Enum></SourceList>
    <Features><Capture Support="1"/><Custom Support="0"><Delete Support="1"/></Custom></Features>`);
  expect(readScreenFeatureSupport(description, ScreenType.normal, 1)).toEqual({
    resourceDisplay: false,
    capture: true,
    PGMEdit: false,
    layerTypes: [],
    sourceTypes: [],
  });
  expect(readCustomScreenDeleteSupport(description, ScreenType.normal)).toBe(false);
});

test('a screen of a type that is not described can be deleted, and the log says once what is missing', () => {
  const ask = () => isCustomScreenDeleteSupported('A', ScreenType.AUX, withScreen(''));
  expect([ask(), ask()]).toEqual([true, true]);
  const warnings = vi.mocked(logger.warn).mock.calls.map(([text]) => text);
  expect(warnings.filter((text) => text === `未找到设备 A 屏幕类型 ${ScreenType.AUX} 的XML配置`)).toHaveLength(1);
});

test('a type of screen that names the colours of its outputs leaves out what it does not name', () => {
  const description = withScreen(`<Features><Mosaic><RefOutputPara><ColorDepths Support="1" Editable="0">
    <PresetColorDepth><Enum>10</Enum><Enum>8</Enum></PresetColorDepth></ColorDepths></RefOutputPara></Mosaic></Features>`);
  const read = (field: 'colorDepth' | 'colorGamut', type = ScreenType.normal) =>
    getScreenTypeColorOptions(field, type, description);
  expect(read('colorDepth')).toMatchObject({
    options: [{ value: 8 }, { value: 10 }],
    isSupport: true,
    isEditable: false,
  });
  expect(read('colorGamut')).toEqual({ options: [], isSupport: false, isEditable: false });
  expect(read('colorDepth', ScreenType.AUX)).toBeUndefined();
});

test.for([
  ['Support="1" Value="1"', ScreenSortWay.createTime],
  ['Support="1" Value="createTime"', ScreenSortWay.createTime],
  ['Support="0" Value="1"', ScreenSortWay.default],
] as const)('screens with the sort %s are sorted in the way %i', ([sort, way]) => {
  expect(readScreenSortWay(withFeatures(`<Screen><Sort ${sort}/></Screen>`), ModelId.Morv)).toBe(way);
});

test.for([
  ['<Still Support="0"/>', ModelId.Tavik, false],
  ['<Still Support="1"/>', ModelId.Yorv2, true],
  ['', ModelId.Tavik, true],
  ['', ModelId.Yorv2, false],
] as const)('with "%s" the model %i has still layers: %s', ([still, modelId, isSupported]) => {
  expect(isLayerStillSupported(withFeatures(`<Layer>${still}</Layer>`), modelId)).toBe(isSupported);
});

test('a description can forbid roaming and key frames', () => {
  const layer = '<Device><Layers><Layer><Roam Support="0"/></Layer></Layers></Device>';
  expect(isLayerRoamSupported(describedBy({ 'device/layer_2.xml': layer }), LayerTypeBit.normal)).toBe(false);
  expect(readKeyframeDisabled(withFeatures('<Device><VPU><Keyframe Disable="1"/></VPU></Device>'))).toBe(true);
});

test.for([
  ['Support="1"', false, 'input', 30],
  ['Support="1"', false, 'camera', 0],
  ['', true, 'input', 30],
  ['', false, 'input', 0],
] as const)(
  'the blank check "%s" (forced: %s) limits a source "%s" to %i',
  ([support, isFyrn2DS, type, limitValue]) => {
    const consume = withFeatures(`<CheckBlank ${support} Value="30"><Enum>2</Enum></CheckBlank>`);
    expect(getCheckBlankSupport({ consume, isFyrn2DS, type, mapParams: { input: 2, camera: 7 } })).toEqual({
      isSupport: limitValue > 0,
      limitValue,
    });
  },
);

test('picture settings go by the mask of categories, and sound by the card in the slot', () => {
  const consume = describedBy({
    'subcard/inputcard/30976.xml': `<Subcards><Subcard><Connectors><Types><Connector Type="6">
      <ImageQuality><Interface Type="16"/><Interface Type="6"/></ImageQuality><Audio Support="1" Value="2"/>
    </Connector></Types></Connectors></Subcard></Subcards>`,
  });
  const maskFor = (interfaceType: number) => {
    const asked = { modelId: 30976, auxiliaryInfo: { connectorInfo: { type: 6, interfaceType } } } as InterfaceRecord;
    return getImageQualityInterface(consume, asked)?.number('Type');
  };
  expect([2, 4, 8].map(maskFor)).toEqual([6, 6, undefined]);
  const deviceBaseInfo = { subcards: [{ slotId: 1, modelId: 30976 }] };
  expect(
    [1, 2].map((slotId) => getAudioSwitchSupport({ consume, xmlType: 'interface', type: 6, slotId, deviceBaseInfo })),
  ).toEqual([
    { isSupport: true, audioChannelDefVal: 2 },
    { isSupport: false, audioChannelDefVal: 0 },
  ]);
});

test('a connector has the protections of its category', () => {
  const description = describedBy({
    'connector/6.xml': `<Connectors><Connector><HDCP>
      <Interface><Type Value="2"><Enum Value="1"/><Enum Value="2"/></Type></Interface>
      <Interface Type="4"><Enum Value="3"/></Interface></HDCP></Connector></Connectors>`,
  });
  const labelsOf = (category: number) => getHdcpOptions(description, 6, category).map(({ label }) => label);
  expect([2, 4, 8].map(labelsOf)).toEqual([['HDCP 1.4', 'HDCP 1.3'], ['HDCP 2.2'], []]);
});

test('the last device with a whole rotation limit decides', () => {
  const limits = ['HLimit="1" VLimit="2"', 'HLimit="3" VLimit="4"', 'HLimit="5" VLimit="0"'].map((limit) =>
    describedBy({ 'device/feature.xml': `<Device><ConnectRotate Support="1" ${limit}/></Device>` }),
  );
  expect(readConnectRotateLimit([...limits, undefined])).toEqual({
    isCheckLimit: true,
    limit: { hLimit: 3, vLimit: 4 },
  });
});

test('a fade to black has the times of its screen type, in seconds', () => {
  const time = '<Time Min="100" Max="8000" Value="2000"/>';
  const description = describedBy({
    'device/screen_2.xml': `<Device><Screens><Screen><Features><FTB>${time}</FTB></Features></Screen></Screens></Device>`,
  });
  expect(getFtbTimeRange(description, ScreenType.normal)).toEqual({ defaultValue: 2, min: 0.1, max: 8 });
  for (const range of [getFtbTimeRange(description), getFtbTimeRange(undefined, ScreenType.normal)]) {
    expect(range).toEqual({ defaultValue: 0.5, min: 0, max: 10 });
  }
});
