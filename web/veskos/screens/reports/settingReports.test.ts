import { expect, test, vi } from 'vitest';
import { emitReport } from '../../../../tests/support/liveReports';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { deviceManager } from '../../device/core/DeviceManager';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { toPhysicalRect } from '../../device/geometry/physicalRect';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { ScreenControlMode } from '../../foundation/enums/device';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';

vi.mock('../../foundation/logging/logger');

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];
const [MAIN, LEFT, RIGHT, WALL] = [`${A}-1`, `${A}-2`, `${B}-2`, `${BOX}-1`];

test('a physical size scales the whole screen, and switching it off frees the ratios of its layers', async () => {
  const { other, service } = await startLiveScreens();
  const setSize = (guid: string, enable: 0 | 1) =>
    other('POST vexhub/screen/physical-size', {
      body: { guid, reqScreenPhysicalSize: [{ physicalSize: { enable, width: 960, height: 540 } }] },
    });
  setSize(MAIN, 1);
  await expect.poll(() => findScreen(MAIN)?.physicalSize).toMatchObject({ enable: 1, scale: { width: 0.25 } });
  const { mosaic, physicalSize } = findScreen(MAIN) ?? {};
  expect(mosaic?.outputs.map((output) => toPhysicalRect(getOutputVisibleRect(output), physicalSize))).toEqual(
    [0, 480].map((x) => ({ x, y: 0, width: 480, height: 540 })),
  );

  const countFixed = (sn: string, guid: string) =>
    service.state.devices[sn]?.layerList.filter(
      ({ layerIdObj, enable, aspectRatio }) =>
        layerIdObj.screenGuid === guid && enable && aspectRatio.aspectRatio !== LayerAspectRatio.Custom,
    ).length;
  const onLeft = countFixed(A, LEFT);
  expect(Math.min(onLeft ?? 0, countFixed(B, RIGHT) ?? 0)).toBeGreaterThan(0);
  setSize(RIGHT, 0);
  await expect.poll(() => countFixed(B, RIGHT)).toBe(0);
  expect(countFixed(A, LEFT)).toBe(onLeft);
});

test.for([
  ['is switched on again', Tag.screenPhysicalSizeTag],
  ['is followed by another ratio of a layer', Tag.layerAspectRatioTag],
] as const)('a late report of a physical size that %s leaves the ratios of layers alone', async ([, later]) => {
  const { readSent } = await startLiveScreens();
  const report = (seq: number, enable: 0 | 1) =>
    emitReport(B, Tag.screenPhysicalSizeTag, [{ guid: RIGHT, physicalSize: { enable } }], SOURCE_ID, seq);
  const seq = tagSequence.next();
  const newer = tagSequence.next(later);
  if (later === Tag.screenPhysicalSizeTag) report(newer, 1);
  report(seq, 0);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(readSent('PUT layers/aspect-ratio')).toEqual([]);
  report(tagSequence.next(), 0);
  await expect.poll(() => readSent('PUT layers/aspect-ratio')).toHaveLength(1);
});

test('what another console has switched off is off, also where the report leaves out its zeros', async () => {
  const { other, simulator } = await startLiveScreens();
  const readSwitches = () => {
    const { edgeFusion, edgeFusionFlag, threeD, ...others } = readShare(findScreen(MAIN)) ?? expect.unreachable();
    const { physicalSize, edge, testPattern, audio } = others;
    const switches = [edgeFusion.enable, edgeFusion.mode, edgeFusionFlag.enable, threeD.threeDEnable];
    return [...switches, physicalSize?.enable, edge.enable, testPattern.enable, audio.isMute];
  };
  const color = { R: 0, G: 0, B: 255 };
  const size = { width: 960, height: 540 };
  const broadcast = (tag: Tag, fields: object) => {
    for (const sn of [A, B]) {
      const body = [{ screenId: 1, ...fields }];
      simulator.sockets.broadcast({ tag, header: { sn, seq: 0, source: '' }, body });
    }
  };
  other('POST vexhub/screen/edge-fusion-mode', { body: [{ guid: MAIN, enable: 1, mode: 1 }] });
  other('POST vexhub/screen/edge-fusion-flag', { body: [{ guid: MAIN, enable: 1, color }] });
  broadcast(Tag.screenThreeDTag, { threeDEnable: 1 });
  broadcast(Tag.screenPhysicalSizeTag, { physicalSize: { enable: 1, ...size } });
  broadcast(Tag.screenEdgeTag, { edge: { enable: 1, ...size } });
  broadcast(Tag.screenTestPatternTag, { testPattern: { enable: 1, type: 2 } });
  broadcast(Tag.screenAudioTag, { audio: { volume: 30, isMute: 1 } });
  await expect.poll(readSwitches).toEqual([1, 1, 1, 1, 1, 1, 1, 1]);

  broadcast(Tag.screenEdgeFusionModeTag, {});
  broadcast(Tag.screenEdgeFusionFlagTag, {});
  broadcast(Tag.screenThreeDTag, {});
  broadcast(Tag.screenPhysicalSizeTag, { physicalSize: size });
  broadcast(Tag.screenEdgeTag, { edge: size });
  broadcast(Tag.screenTestPatternTag, { testPattern: { type: 2 } });
  broadcast(Tag.screenAudioTag, { audio: { volume: 30 } });
  await expect.poll(readSwitches).toEqual([0, 0, 0, 0, 0, 0, 0, 0]);
  expect(readShare(findScreen(MAIN))?.edgeFusionFlag.color).toEqual(color);
});

test('a dark screen, a template of the device and a seam without blending show as such without their zeros', async () => {
  const { simulator } = await startLiveScreens();
  const { interfaceId } = findScreen(MAIN)?.mosaic.outputs[0] ?? expect.unreachable();
  const read = () => {
    const { adjustment, template, mosaic } = readShare(findScreen(MAIN)) ?? expect.unreachable();
    return [adjustment.brightness.ratio, template.id, template.type, mosaic.outputs[0]?.feather[0]?.enable];
  };
  const report = (told: object, template: object, seam: object) => {
    const bodies = new Map<Tag, object>([
      [Tag.screenBrightnessTag, { ratioScale: 10_000, ...told }],
      [Tag.screenTemplateTag, template],
      [Tag.screenFeatherTag, { outputs: [{ interfaceId, feather: [{ type: 1, width: 9, ...seam }] }] }],
    ]);
    for (const [tag, fields] of bodies) {
      const header = { sn: A, seq: 0, source: '' };
      simulator.sockets.broadcast({ tag, header, body: [{ screenId: 1, ...fields }] });
    }
  };
  report({ ratio: 5000, nit: 300 }, { templateId: 4, templateType: 1 }, { enable: 1 });
  await expect.poll(read).toEqual([5000, 4, 1, 1]);
  report({}, { templateId: 2 }, {});
  await expect.poll(read).toEqual([0, 2, 0, 0]);
});

test('a new name reaches the layers that show the screen, and none of another device', async () => {
  const { simulator } = await startLiveScreens();
  for (const sn of [A, B]) {
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.layerList, (layers) =>
      layers.slice(0, 2).map((layer, at) => {
        const sourceType = at === 0 ? LayerSourceType.PGM : LayerSourceType.input;
        return { ...layer, source: { ...layer.source, general: { sourceId: 2, sourceType, sourceName: 'old' } } };
      }),
    );
  }
  const body = [{ guid: RIGHT, screenId: 2, general: { name: 'East' } }];
  simulator.sockets.broadcast({ tag: Tag.updateNormalScreenNameDataTag, header: { sn: B, seq: 0, source: '' }, body });
  await expect.poll(() => findScreen(RIGHT)?.name).toBe('East');
  const names = [A, B].flatMap(readDeviceLayerList).map(({ source }) => source.general.sourceName);
  expect(names).toEqual(['old', 'old', 'East', 'old']);
});

test('an LED screen is video-controlled again on another console, which reports no zero mode', async () => {
  const { other, service, simulator } = await startLiveScreens();
  const readModes = () => [
    readShare(findScreen(WALL))?.screenWorkMode,
    readShare(findScreen(WALL))?.ledScreenBaseInfo?.mode,
  ];
  const change = { guid: WALL, lowDelayEnable: 1, layout: 2 } as const;
  other('PUT screen/base/general', { sn: BOX, body: { ...change, mode: ScreenControlMode.INDEPENDENT_CTRL } });
  await expect.poll(readModes).toEqual([1, 1]);

  const { ip, port } = service.state.devices[BOX]?.baseInfo ?? expect.unreachable();
  const command = {
    name: 'PUT screen/base/general',
    query: new URLSearchParams(),
    headers: { ip, port: String(port) },
    body: { ...change, mode: ScreenControlMode.VIDEO_CTRL },
  };
  service.carryOut(command, () => true);
  simulator.sockets.broadcast({ tag: Tag.ledScreenGeneralTag, header: { sn: BOX, seq: 0, source: '' }, body: change });
  await expect.poll(readModes).toEqual([0, 0]);
});
