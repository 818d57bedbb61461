import { expect, test } from 'vitest';
import { A, B, bodyOf, MAIN, startShow, storyOf } from '../../../tests/support/showBench';
import type { Body, EndpointName } from '../../../web/veskos/api/contract/index';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { AssessFailType } from '../../../web/veskos/foundation/enums/screen';
import { findInterface } from '../interfaces/lookups';

const BOX = 'SIM25116A';
const WALL = 'SIM25116A-1';
const TO_MAIN = { sn: A, headers: { guid: MAIN } };
const screenId = 1;
const size = { enable: 1 as const, width: 12, height: 8 };
const color = { R: 0, G: 9, B: 0 };
const audio = { volume: 20, isMute: 1, source: [] };
const feather = [{ type: 2, enable: 1 as const, gamma: 22, width: 200 }];

const setter = <Name extends EndpointName>(name: Name, body: Body<Name>, tags: string, record: object) => ({
  name,
  body,
  tags,
  record,
});

test.for([
  setter('POST vexhub/screen/pgm-edit', [{ screenGuid: MAIN, pgmEdit: 1 }], 'screenPgmEditTag', { pgmEdit: 1 }),
  setter('POST vexhub/screen/audio', [{ screenGuid: MAIN, audio }], 'screenAudioTag', { audio }),
  setter(
    'POST vexhub/screen/edge',
    { guid: MAIN, reqScreenEdge: [{ edge: size }] },
    'screenEdgeTag screenMosaicTag screenListTag layerListTag screenResourceTag',
    { edge: size },
  ),
  setter(
    'POST vexhub/screen/physical-size',
    { guid: MAIN, reqScreenPhysicalSize: [{ physicalSize: size }] },
    'screenPhysicalSizeTag',
    { physicalSize: size },
  ),
  setter('POST vexhub/screen/edge-fusion-mode', [{ guid: MAIN, enable: 1 }], 'screenEdgeFusionModeTag', {
    edgeFusion: { enable: 1, mode: 0 },
  }),
  setter('POST vexhub/screen/edge-fusion-flag', [{ guid: MAIN, enable: 1, color }], 'screenEdgeFusionFlagTag', {
    edgeFusionFlag: { enable: 1, color },
  }),
  setter(
    'PUT vexhub/screen/mosaic/feather',
    [{ guid: MAIN, mosaicList: [{ sn: B, mosaic: { outputs: [{ interfaceId: 101, feather }] } }] }],
    'screenFeatherTag',
    { mosaic: { outputs: [{ feather, pos: { x: 1920 } }] } },
  ),
  setter('PUT screen/test-pattern', [{ screenId, testPattern: { enable: 1 } }], 'screenTestPatternTag', {
    testPattern: { enable: 1, bright: 4 },
  }),
  setter('PUT screen/image-quality', { hue: 30 }, 'screenImageQualityTag', {
    imageQuality: { hue: 30, saturation: 50 },
  }),
  setter('PUT screen/three-d', [{ screenId, threeDEnable: 1 }], 'screenThreeDTag', { threeD: { threeDEnable: 1 } }),
  setter('PUT screen/color-depth', [{ screenId, colorDepth: { preset: 10 } }], 'screenColorTag interfaceTag', {
    colorDepth: { actual: 10 },
  }),
  setter('PUT screen/color-space', [{ screenId, colorSpace: { preset: 2 } }], 'screenColorTag interfaceTag', {
    colorSpace: { actual: 2 },
  }),
  setter('PUT screen/color-gamut', [{ screenId, colorGamut: { preset: 255 } }], 'screenColorTag interfaceTag', {
    colorGamut: { preset: 255, actual: 0 },
  }),
  setter(
    'PUT screen/color-dynamic-range',
    [{ screenId, colorDynamicRange: { preset: 1 } }],
    'screenColorTag interfaceTag',
    {
      dynamicRange: { actual: 1 },
    },
  ),
  setter('PUT screen/hdr', [{ screenId, hdr: { hlg: { peakLuminance: 600 } } }], 'screenColorTag interfaceTag', {
    hdr: { hlg: { peakLuminance: 600, envLuminance: 30 } },
  }),
  setter('PUT screen/hdcp', [{ screenId, hdcp: { enable: 1, preset: 3 } }], 'screenHdcpTag interfaceTag', {
    hdcp: { actual: 3 },
  }),
])(
  '$name reaches the second device of the screen, which reports it and gives it back',
  ({ name, body, tags, record }) => {
    const { send } = startShow();
    const { code, reports } = send(name as EndpointName, { ...TO_MAIN, body });
    expect([code, storyOf(reports, B).join(' ')]).toEqual([0, tags]);
    expect(send('GET screen/detail', { sn: B, query: { screenId } }).data.list).toMatchObject([record]);
  },
);

test('a selection and a setting without the header guid concern one device only', () => {
  const { send, device } = startShow();
  const { reports } = send('PUT screen/select', { sn: B, body: [{ screenId, select: 0 }] });
  send('PUT screen/color-depth', { sn: B, body: [{ screenId, colorDepth: { preset: 10 } }] });
  expect(bodyOf(reports, DeviceReportTag.screenSelectTag, B)).toMatchObject([{ screenId, select: 0 }]);
  expect(
    [A, B].map((sn) => [device(sn).screenList[0]?.select, findInterface(device(sn), 101)?.colorDepth.actual]),
  ).toEqual([
    [1, 8],
    [0, 10],
  ]);
});

test('copy protection for one type of connector leaves the others alone', () => {
  const { send, device } = startShow();
  const readHeld = () => findInterface(device(B), 101)?.hdcp.actual;
  const protect = (connectorType: InterfaceType) =>
    send('PUT screen/hdcp', { ...TO_MAIN, body: [{ screenId, hdcp: { enable: 1, preset: 3 }, connectorType }] });
  protect(InterfaceType.DP_1_2);
  expect(readHeld()).toBe(0);
  protect(InterfaceType.HDMI_2_0);
  expect(readHeld()).toBe(3);
});

test('a timing resizes the outputs so that they still meet, and fails on a frozen screen', () => {
  const { send, device } = startShow();
  const retime = (width: number, height: number) =>
    send('PUT screen/thumb-timing', { ...TO_MAIN, body: [{ screenId, thumbTiming: { width, height, frame: 50 } }] });
  expect(retime(3840, 2160).data).toEqual([]);
  expect(device(B).screenList[0]?.mosaic.window).toEqual({ x: 3840, y: 0, width: 3840, height: 2160 });
  expect(findInterface(device(B), 101)?.actualThumbTiming).toMatchObject({ width: 3840, frame: 50 });

  send('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } });
  const { data, reports } = retime(1280, 720);
  expect([data?.[0]?.failType, reports]).toEqual([AssessFailType.screenFreeze, []]);
});

test('the brightness of an LED screen reaches its cabinets', () => {
  const { send, device } = startShow();
  const brightness = { ratio: 250, ratioScale: 1000, nit: 300 };
  const { reports } = send('POST vexhub/screen/brightness', { body: { brightness, guidList: [WALL] } });
  expect(storyOf(reports, BOX)).toEqual(['screenBrightnessTag', 'cabinetBrightnessTag']);
  expect(bodyOf(reports, DeviceReportTag.screenBrightnessTag, BOX)).toMatchObject([
    { screenGuid: WALL, ...brightness },
  ]);
  expect(device(BOX).cabinetList[0]?.cabinetDisplayParam.brightness).toEqual(brightness);
});

test('an LED screen follows the size of its canvas, and a new one gets the canvas of a deleted one', () => {
  const { send, device } = startShow();
  const canvasID = device(BOX).canvasList[0]?.canvasID ?? 0;
  const canvasInfo = [{ canvasID, canvasSize: { canvasWidth: 3840, canvasHeight: 1080 } }];
  const { reports } = send('POST vexhub/screen/update-canvas', { body: [{ sn: BOX, canvasInfo }] });
  expect(bodyOf(reports, DeviceReportTag.screenMosaicTag, BOX)).toMatchObject([
    { mosaic: { window: { width: 3840 } } },
  ]);

  send('POST vexhub/screen/normal-delete', { body: { guidList: [WALL] } });
  send('POST vexhub/screen/normal-create', { body: { snList: [BOX], name: 'New wall', type: 32 } });
  expect(device(BOX).screenList).toMatchObject([
    { canvasInfoList: [{ canvasID }], mosaic: { window: { width: 3840 } } },
  ]);
});

test('the general settings of an LED screen rename it and keep what they leave out', () => {
  const { send, device } = startShow();
  const { reports } = send('PUT screen/base/general', { sn: BOX, body: { guid: WALL, screenName: 'Banner', mode: 1 } });
  expect(bodyOf(reports, DeviceReportTag.ledScreenGeneralTag, BOX)).toMatchObject({
    screenName: 'Banner',
    mode: 1,
    lowDelayEnable: 0,
  });
  expect(device(BOX).screenList[0]).toMatchObject({
    name: 'Banner',
    screenWorkMode: 1,
    ledScreenBaseInfo: { mode: 1 },
  });
});

test('net ports stand by as long as they are in a pair', () => {
  const { send, device } = startShow();
  const [masterNetportId = 0, backupNetportId = 0] = device(BOX).netPortList.map(({ netportID }) => netportID);
  const pairUp = (...list: { masterNetportId: number; backupNetportId: number }[]) => [
    bodyOf(
      send('PUT vexhub/screen/netport-backup', { body: { sn: BOX, list } }).reports,
      DeviceReportTag.netportBackupTag,
      BOX,
    ),
    device(BOX)
      .netPortList.slice(0, 2)
      .map(({ backupState }) => backupState),
  ];
  expect(pairUp({ masterNetportId, backupNetportId })).toMatchObject([[{ enableType: 1 }], [0, 1]]);
  expect(pairUp()).toMatchObject([[{ enableType: 0 }], [0, 0]]);
});

test('a screen switches its net port backup off and on without losing the pairs', () => {
  const { send, device } = startShow();
  const [masterNetportId = 0, backupNetportId = 0] = device(BOX).netPortList.map(({ netportID }) => netportID);
  const screenId = device(BOX).screenList[0]?.screenId ?? 0;
  const put = (wish: object) => send('PUT vexhub/screen/netport-backup', { body: { sn: BOX, ...wish } });
  expect(put({ screenId, enableType: 1 }).message).toBe('no net port stands by for another one');
  put({ list: [{ masterNetportId, backupNetportId }] });
  const tell = (wish: object) => bodyOf(put({ screenId, ...wish }).reports, DeviceReportTag.netportBackupTag, BOX);
  expect(tell({ verify: 2 })).toMatchObject([{ screenId, enableType: 1, verify: 2 }]);
  expect(tell({ enableType: 0 })).toMatchObject([{ screenId, enableType: 0, verify: 2 }]);
  expect(device(BOX).netportBackupPairs).toEqual([{ masterNetportId, backupNetportId }]);
  expect(put({ list: [] }).reports.at(-1)?.body).toMatchObject([{ enableType: 0, verify: 0 }]);
});
