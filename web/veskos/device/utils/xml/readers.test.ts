import { beforeEach, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../../tests/support/describedDevice';
import { logger } from '../../../foundation/logging/logger';
import { subcardCategoryByModel } from './cardCategories';
import { parseDeviceConfigFiles } from './parseListing';
import { DeviceXmlConsumeReader } from './readers';

vi.mock('../../../foundation/logging/logger');
beforeEach(() => void vi.clearAllMocks());

const file = (path: string, data: string) => `<File path="${path}"><data>${data}</data></File>`;
const card = (content: string) => `<Subcards><Subcard>${content}</Subcard></Subcards>`;
const connector = (content: string) => `<Connectors><Connector>${content}</Connector></Connectors>`;

test('a listing is keyed by the tail of its paths, with typed values', () => {
  const files = [
    file('C:\\box\\deviceconfig\\device\\a.xml', '<DCS A="1"/><Vexhub A="0x1F" B="007" C="+8613800000000"/>'),
    file('/opt/deviceconfig/b.xml', '<DCS A="1"/>'),
    file('/home/deviceconfig/b.xml', '<?xml version="1.0"?><DCS><A>2</A><A>3</A></DCS>'),
    file('other/c.xml', '<Vexhub A="text"/>'),
  ];
  expect(parseDeviceConfigFiles(`<?xml version="1.0"?><Files>${files.join('')}</Files>`)).toEqual({
    'deviceconfig/device/a.xml': { A: 31, B: 7, C: '+8613800000000' },
    'deviceconfig/b.xml': { A: [2, 3] },
    'other/c.xml': { A: 'text' },
  });
});

test('a single file makes a map too, and a listing without a sound one makes none', () => {
  const map = { 'a.xml': { A: 1 } };
  expect(parseDeviceConfigFiles(file('a.xml', '<DCS A="1"/>'))).toEqual(map);
  expect(parseDeviceConfigFiles('{"Files":{"File":{"path":"a.xml","data":{"DCS":{"A":1}}}}}', true)).toEqual(map);
  for (const listing of ['', '<Files/>', 'busy', file('a.xml', '<Other/>')]) {
    expect(parseDeviceConfigFiles(listing)).toBeNull();
  }
  expect(() => parseDeviceConfigFiles('<Files><File path="a.xml"/></Files>')).toThrow('a.xml');
});

const SOUND = file('b.xml', '<DCS A="1"/>');

test.for([
  `<Files>${file('a.xml', '<DCS><Device')}${SOUND}</Files>`,
  `<Files>${file('a.xml', '<DCS><Device>')}${SOUND}</Files>`,
  `<Files>${SOUND}<File path="c.xml"><data><DCS><Device A="1">`,
  `<Files>${SOUND}<File path="c`,
  `<Files>${SOUND}`,
])('the damaged listing %s is refused, not read in part', (listing) => {
  expect(() => parseDeviceConfigFiles(listing)).toThrow();
});

test('a listing is read in spite of slips that lose nothing', () => {
  const map = parseDeviceConfigFiles(file('a.xml', '<DCS A="1" A="1"><Name>Cut & fill</Name></DCS>') + SOUND);
  expect(map).toEqual({ 'a.xml': { A: 1, Name: 'Cut & fill' }, 'b.xml': { A: 1 } });
});

test('one occurrence reads like several, and a path that leads nowhere gives nothing', () => {
  const feature = describedBy({
    'device/feature.xml': `<Device><On Support="1" Name="4"><Enum>2</Enum></On><Empty/>
      <Off Support="0"><Enum Value="2"/><Enum Value="8" Extra="5"/></Off></Device>`,
  }).feature();
  expect(['On', 'Off', 'Empty', 'On.Name.Deeper', 'Absent'].filter((path) => feature?.supports(path))).toEqual(['On']);
  expect(['On', 'Off', 'Absent'].map((name) => feature?.numbers(`${name}.Enum`))).toEqual([[2], [2, 8], []]);
  expect(['On.Enum[0]', 'Off.Enum[1].Value', 'Off.Enum[2]'].map((path) => feature?.getData(path))).toEqual([
    2,
    8,
    undefined,
  ]);
  expect(feature?.text('On.Name')).toBe('4');
  expect(feature?.find('Off.Enum', 8)?.number('Extra')).toBe(5);
  expect(feature?.find('Off.Enum', undefined, 'Extra')).toBeUndefined();
});

test('a missing section is null, and is logged once however often it is asked for', () => {
  const description = describedBy({ 'device/layer_2.xml': '<Device Support="1"/>' });
  const ask = () => [description.layer(2), description.screen('undefined'), description.subcard(1), description.slot()];
  expect([...ask(), ...ask()]).toEqual(Array(8).fill(null));
  expect(vi.mocked(logger.warn).mock.calls).toEqual([
    ['未获取到图层数据', { type: 2 }],
    ['[XML] screen(type) 参数为空，业务侧请检查调用参数来源'],
    ['未获取到子卡数据', { type: 1 }],
  ]);
  expect(new DeviceXmlConsumeReader(undefined).feature()).toBeNull();
});

test('the slots are named by what fits into them, and a card tells how its connectors are grouped', () => {
  const description = describedBy({
    'device/slot.xml': `<Device><Slots>
      <InputCardSlots InterfaceType="2"><Slot Index="0"/><Slot Index="1"/>
        <Subcards><Subcard ModelId="30976"/></Subcards></InputCardSlots>
      <FanCardSlots><Subcards/></FanCardSlots>
      <OutputCardSlots InterfaceType="0"><Slot Index="6"/>
        <Slot Index="7"><Subcards><Subcard ModuleId="31559"/></Subcards></Slot></OutputCardSlots>
    </Slots></Device>`,
    'subcard/inputcard/30976.xml': card(`<Name>Quad</Name>
      <NetConnectors><Connector Type="3" InterfaceType="4" Index="1"/></NetConnectors>
      <Connectors><Connector Position="0" Type="6" InterfaceType="2"/></Connectors>
      <ConnectorGroups><Capacity>
        <ConnectorGroup><Connector Position="0"/><Connector Position="1"/></ConnectorGroup>
        <ConnectorGroup><Connector Position="9"/></ConnectorGroup>
      </Capacity></ConnectorGroups>`),
  });
  const connector = { position: 0, type: 6, interfaceType: 2, backUpPosition: undefined };
  expect(description.getBackBoard()).toEqual({
    slots: [
      { index: 0, name: 'IN 1', slotType: 2, subCards: [30976] },
      { index: 1, name: 'IN 2', slotType: 2, subCards: [30976] },
      { index: 7, name: 'MixCard', slotType: 0, subCards: [31559] },
    ],
    subCards: {
      30976: {
        name: 'Quad',
        connectors: [connector],
        connectorGroups: [
          { name: '', InterfaceType: 2, position: [0, 1] },
          { name: '', InterfaceType: undefined, position: [9] },
        ],
        netConnectors: [{ type: 3, interfaceType: 4, index: 1 }],
      },
    },
  });
  expect(describedBy({}).getBackBoard()).toEqual({});
  expect(subcardCategoryByModel.size).toBe(130);
});

test('the table of resolutions lies among the connectors', () => {
  const description = describedBy({
    'connector/resolutionratio.xml': `${connector('')}<ResolutionRatios><CapacityMode Value="0"/><CapacityMode Value="1"/></ResolutionRatios>`,
  });
  expect(description.connector('resolutionratio')?.numbers()).toEqual([0, 1]);
});

test('the connectors with a choice of colour depth are found among all', () => {
  const description = describedBy({
    'connector/6.xml': connector('<ColorDepths Support="1"/>'),
    'connector/9.xml': connector('<ColorDepths Support="0"/>'),
    'device/slot.xml': '<Device Name="a"><Slots/></Device>',
    'device/internalsource.xml': '<Connector Type="1"/>',
  });
  expect(description.connectorList()).toHaveLength(2);
  expect(description.colorDepthsSupportList()).toEqual([description.connector(6)]);
  expect([description.slotAll()?.text('Name'), description.internalSource()?.number('Type')]).toEqual(['a', 1]);
});
