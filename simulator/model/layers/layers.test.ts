import { describe, expect, it } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { EditTargetKind, LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { LayerScaleMode, LayerTemplateType, LayerZOrderType } from '../../../web/veskos/foundation/enums/layer';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { AssessCheckResult, LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerPresetContent } from '../../../web/veskos/foundation/types/layerPreset';
import type { Report } from '../command';
import { factoryCutout } from '../interfaces/factorySettings';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, transact, UNASKED } from '../transact';
import { addOsdLayer } from './addLayer';
import { getLayer, isStacked, listLayers } from './findLayers';
import { BACKGROUND_NUMBER, composeLayerId, OSD_NUMBER } from './layerIds';
import { refreshLayerSources } from './layerReports';
import { copyRegionLayers, swapRegionLayers } from './regionLayers';

const { PGM, PVW } = RegionFlag;
const sn = 'SIM30006A';
const OTHER = 'SIM30006B';
const MAIN = 'SIM30006A-1';
const layerId = composeLayerId(1, PVW, 0);
const backgroundId = composeLayerId(1, PVW, BACKGROUND_NUMBER);
const window = { x: 100, y: 100, width: 1000, height: 500 };

const tagsOf = (reports: Report[]) => reports.map(({ tag }) => tag);
const input = (sourceId: number) => ({ general: { sourceId, sourceType: LayerSourceType.input } });
const namesIn = (device: DeviceState, region: RegionFlag, screenId = 1) =>
  listLayers(device, screenId, region)
    .filter(isStacked)
    .sort((a, b) => a.zorder - b.zorder)
    .map(({ general }) => general.name);

const newLayer = (type = LayerTypeBit.normal) => ({
  layerIdObj: { type, sceneType: PVW, attachScreenId: 1 },
  namePrefix: 'Ebene ',
  general: { name: '' },
  source: input(2),
  window,
});

function start() {
  const model = startModel();
  const layer = (id = layerId) => getLayer(model.device(sn), id);
  const pair = () => model.send('PUT layers/cut-fill-switch', { sn, body: [{ layerId, cutFill: { enable: 1 } }] });

  /** Runs a rule that other parts of the model call. */
  function run(rule: (step: Step, device: DeviceState) => void) {
    const { state, reports } = transact(model.service.state, undefined as never, UNASKED, (step) => {
      rule(step, step.getDevice(sn));
    });
    return { device: state.devices[sn] as DeviceState, reports };
  }
  return { ...model, layer, pair, run };
}

describe('the seeded show', () => {
  it('has eight layers on air and three in preview, and both devices carry the one across the middle', () => {
    const { send } = start();
    const { data } = send('GET vexhub/layers/list-detail', { body: [MAIN], seq: 7 });
    const layers = data.list.flatMap(({ layerDetailInfo }) => layerDetailInfo.list).filter(isStacked);
    const count = (region: RegionFlag) =>
      new Set(layers.filter(({ layerIdObj }) => layerIdObj.sceneType === region).map(({ general }) => general.name))
        .size;
    expect([count(PGM), count(PVW), data.seq]).toEqual([8, 3, 7]);

    const [left, right] = layers.filter(({ general }) => general.name === 'Speaker');
    expect(left?.window).toEqual(right?.window);
    expect(left?.layerId).not.toBe(right?.layerId);
  });

  it('shows only sources that exist', () => {
    const layers = Object.values(start().service.state.devices).flatMap(({ layerList }) => layerList.filter(isStacked));
    expect(layers.filter(({ source }) => !source.general.sourceName)).toEqual([]);
  });
});

describe('creating and deleting', () => {
  it('puts the one record of a desk key in front, and reports it with the seq and the resources', () => {
    const { send, device } = start();
    const { data, reports } = send('PUT layers/create', { sn, body: { ...newLayer(), keyPosition: [4] }, seq: 9 });
    const created = { layerId: 0x18002, serial: 3, keyPosition: [4], source: { general: { sourceName: 'Camera 2' } } };
    expect(data).toMatchObject([created]);
    expect(namesIn(device(sn), PVW)).toEqual(['Keynote', 'Presenter', 'Ebene 3']);
    expect(reports).toMatchObject([
      { tag: Tag.createLayerTag, header: { seq: 9 }, body: [created] },
      { tag: Tag.screenResourceTag },
    ]);
    expect(reports[1]?.body).toContainEqual(
      expect.objectContaining({
        screenGuid: MAIN,
        resources: [5, 3].map((usedCount) =>
          expect.objectContaining({ subcards: [expect.objectContaining({ slotId: 6, usedCount })] }),
        ),
      }),
    );
  });

  it('creates none of a list that goes beyond the layer limit', () => {
    const { send, cause, device } = start();
    cause(sn, 'layerLimit', { count: 3 });
    expect(send('PUT layers/create', { sn, body: [newLayer(), newLayer()] })).toMatchObject({
      code: ReplyCode.badParameter,
      reports: [],
    });
    expect(namesIn(device(sn), PVW)).toHaveLength(2);
    expect(send('PUT layers/create', { sn, body: [newLayer()] }).code).toBe(0);
  });

  it('gives the id and serial of a deleted layer to the next one', () => {
    const { send } = start();
    const { reports } = send('DELETE layers', { sn, body: [{ layerId, id: layerId, sn }] });
    expect(reports).toMatchObject([{ tag: Tag.deleteLayerTag, body: [{ layerId }] }, { tag: Tag.screenResourceTag }]);
    expect(send('PUT layers/create', { sn, body: [newLayer()] }).data).toMatchObject([
      { layerId, serial: 1, zorder: 3 },
    ]);
  });

  it('clears a region on all devices or, when one is strict, on none, and only switches the background off', () => {
    const { send, cause, device, layer } = start();
    const clear = () => send('POST vexhub/layers/clear', { body: [{ screenGuid: MAIN, sceneType: PVW }] });
    const { reports } = send('PUT vexhub/layers/switch', { body: [{ layerId: backgroundId, sn, enable: 1 }] });
    expect(tagsOf(reports)).toEqual([Tag.selectBkgLayerTag]);

    cause(OTHER, 'condition', { status: DeviceBusinessState.underUpgrade, isStrict: true });
    expect(clear().code).toBe(ReplyCode.busy);
    expect(namesIn(device(sn), PVW)).toHaveLength(2);

    cause(OTHER, 'condition', { status: DeviceBusinessState.businessFree });
    const deletions = clear().reports.filter(({ tag }) => tag === Tag.deleteLayerTag);
    expect(deletions.map(({ header }) => header.sn)).toEqual([sn, OTHER]);
    expect([namesIn(device(sn), PVW), namesIn(device(sn), PGM).length, layer(backgroundId).enable]).toEqual([[], 5, 0]);
  });
});

describe('attributes', () => {
  const mask = {
    enable: 1,
    top: 90,
    buttom: 0,
    left: 0,
    right: 0,
    topRatio: 10_000,
    buttomRatio: 0,
    leftRatio: 0,
    rightRatio: 0,
  } as const;

  it.each([
    ['PUT layers/opacity', Tag.layerOpacityTag, { opacity: 0 }],
    ['PUT layers/lock', Tag.layerLockTag, { isLock: 1 }],
    ['PUT layers/switch', Tag.layerEnableTag, { enable: 0 }],
    ['PUT layers/window', Tag.layerWindowTag, { window }],
    ['PUT layers/general', Tag.renameLayerTag, { general: { name: 'Title' } }],
    ['PUT layers/serial', Tag.layerSerialTag, { serial: 9 }],
    [
      'PUT layers/source',
      Tag.layerSourceTag,
      { source: { general: { sourceId: 1001, sourceType: LayerSourceType.crop } } },
    ],
    ['PUT layers/border', Tag.layerBorderTag, { border: { enable: 1, size: { hWidth: 9 } } }],
    ['PUT layers/shadow', Tag.layerShadowTag, { shadow: { general: { enable: 1, feather: 3 } } }],
    ['PUT layers/mask', Tag.layerMaskTag, { mask }],
    ['PUT layers/crop', Tag.layerCropTag, { crop: { enable: 1, xRatio: 1, yRatio: 2, widthRatio: 3, heightRatio: 4 } }],
    ['PUT layers/image-quality', Tag.layerImageQualityTag, { imageQuality: { hue: -20, contrast: { R: 7 } } }],
    ['PUT layers/key-frame', Tag.layerKeyFrameTag, { keyFrame: { enable: 1, startTime: 200 } }],
    ['PUT layers/cutout', Tag.layerCutoutTag, { cutout: { enable: 1, type: 3, brightness: { gain: 5 } } }],
    ['POST layers/threed-enable', Tag.layerThreeDTag, { threeD: { enable: 1 } }],
    ['PUT layers/flip', Tag.layerFlipTag, { flipType: 3 }, { general: { flipType: 3 } }],
    ['PUT layers/inverse', Tag.layerInverseTag, { isInverse: 1 }, { general: { isInverse: 1 } }],
    ['PUT layers/monochrome', Tag.layerMonochromeTag, { isMonochrome: 1 }, { general: { isMonochrome: 1 } }],
  ] as const)('%s is stored and reported by its own tag alone', (name, tag, sent, stored?: object) => {
    const { send } = start();
    const { reports } = send(name, { sn, seq: 5, body: [{ layerId, ...sent }] as Body<typeof name> });
    expect(reports).toMatchObject([{ tag, header: { sn, seq: 5 }, body: [{ layerId, ...sent }] }]);
    expect(send('GET layers/list-detail', { sn, query: { layerId } }).data.list).toMatchObject([stored ?? sent]);
  });

  it('keeps what a change leaves out, and the share of the mask when the window changes', () => {
    const { send, layer } = start();
    send('PUT layers/border', { sn, body: [{ layerId, border: { size: { hWidth: 9 } } }] });
    send('PUT layers/mask', { sn, body: [{ layerId, mask }] });
    send('PUT layers/window', { sn, body: [{ layerId, window }] });
    expect(layer()).toMatchObject({ border: { size: { hWidth: 9, vWidth: 4 } }, mask: { top: 50 } });
  });

  it.each<[string, Body<'PUT layers/source'>[number]]>([
    ['an unknown layer', { layerId: 5, source: input(1) }],
    ['an entry of another device', { layerId, sn: OTHER, source: input(1) }],
    ['an unknown input', { layerId, source: input(99) }],
    ['an output as source', { layerId, source: input(101) }],
    ['a locked layer', { layerId: layerId + 1, source: input(2) }],
  ])('refuses the whole request for %s', (_, entry) => {
    const { send, layer } = start();
    send('PUT layers/lock', { sn, body: [{ layerId: layerId + 1, isLock: 1 }] });
    const reply = send('PUT layers/source', { sn, body: [{ layerId, source: input(6) }, entry] });
    expect(reply).toMatchObject({ code: ReplyCode.badParameter, reports: [] });
    expect(layer().source.general.sourceId).toBe(3);
  });

  it.each([
    ['a background that always covers its screen', sn, false],
    ['one that is placed by hand', 'SIM28942M', true],
  ])('takes %s to air where it belongs', (_, holder, isKept) => {
    const { send, device } = start();
    send('PUT layers/window', { sn: holder, body: [{ layerId: backgroundId, window }] });
    const state = structuredClone(device(holder));
    copyRegionLayers(state, getScreen(state, 1), PVW, PGM);
    const onAir = getLayer(state, composeLayerId(1, PGM, BACKGROUND_NUMBER));
    expect(onAir.window).toEqual(isKept ? window : getScreen(state, 1).mosaic.window);
  });

  it('gives a background a solid colour, on all devices of its screen', () => {
    const source = {
      general: { sourceId: 0, sourceType: LayerSourceType.solidColorBKG },
      colorInfo: { R: 1, G: 2, B: 3 },
    };
    const { reports } = start().send('PUT layers/source', { sn, body: [{ layerId: backgroundId, source }] });
    expect(reports).toMatchObject([
      { tag: Tag.layerSourceTag, header: { sn }, body: [{ source }] },
      { tag: Tag.layerSourceTag, header: { sn: OTHER }, body: [{ source }] },
    ]);
  });

  it('exchanges a serial that another layer has', () => {
    const { reports } = start().send('PUT layers/serial', { sn, body: [{ layerId, serial: 2 }] });
    expect(reports[0]?.body).toEqual([
      { layerId, serial: 2 },
      { layerId: layerId + 1, serial: 1 },
    ]);
  });

  it('picks the colour that the preview shows there, and keeps it when the pick ends', () => {
    const { send, layer } = start();
    const guest = { general: { sourceId: 10, sourceType: LayerSourceType.input } };
    send('PUT layers/source', { sn, body: [{ layerId, source: guest }] });
    const pick = (x: number, y: number, enable: OnOff) =>
      send('PUT layers/cutout/color', { sn, body: { layerId, cursor: { pos: { x, y }, enable } } }).data?.cursor?.color;
    const GREEN = { R: 26, G: 204, B: 51 };
    expect(pick(500, 700, OnOff.on)).toEqual({ R: 38, G: 51, B: 128 });
    expect(pick(5, 5, OnOff.on)).toEqual(GREEN);
    expect(pick(1281, 5, OnOff.on), 'outside the picture').toBeUndefined();
    expect(pick(500, 700, OnOff.off)).toEqual(GREEN);
    expect(layer().cutout.cursor).toMatchObject({ enable: OnOff.off, color: GREEN });
  });

  it('is busy with a preview of key frames for the time of the effect', () => {
    const { send, advance, device } = start();
    const { isBusy, isPreviewKeyFraming, businessFree } = DeviceBusinessState;
    send('PUT layers/key-frame/play', { sn, body: [{ layerId }] });
    expect(device(sn).baseInfo).toMatchObject({ status: isBusy, subStatus: [isPreviewKeyFraming] });
    advance(device(sn).switchEffectInfo.time);
    expect(device(sn).baseInfo).toMatchObject({ status: businessFree, subStatus: [] });
  });

  it('gives a text OSD a component, which can be changed and moved', () => {
    const { send, layer } = start();
    const source = { general: { sourceId: 0, sourceType: LayerSourceType.textOSD } };
    const [osd] = send('PUT layers/create', { sn, body: { ...newLayer(LayerTypeBit.osd), source } }).data;
    expect(osd?.components).toEqual([{ componentId: 1 }]);
    const changedValue = { fontSize: 20, offset: { x: 5, y: -5 } };
    const osdId = osd?.layerId ?? -1;
    send('PUT layers/osd/component', { sn, body: [{ layerId: osdId, componentId: 1, changedValue }] });
    expect(layer(osdId).osd?.osdInfo.text?.components).toMatchObject([{ fontSize: 20, position: { x: 105, y: 95 } }]);
  });
});

describe('the OSD of a programme', () => {
  const osdOf = (show: ReturnType<typeof start>) => show.layer(composeLayerId(1, PGM, OSD_NUMBER));

  it('takes a template onto its screen, and shows the weather of another city', () => {
    const run = start();
    const { layerId } = osdOf(run);
    const source = { general: { sourceId: 4, sourceType: LayerSourceType.textOSD } };
    run.send('PUT layers/source', { sn, body: [{ layerId, source }] });
    const { osd } = osdOf(run);
    const types = osd?.osdInfo.text?.components.map(({ componentType }) => componentType);
    expect([osd?.preset, types]).toEqual([{ id: 4, isUsed: 1, name: 'Event board' }, [0, 2, 3, 1]]);

    const weather = osd?.osdInfo.text?.components[2]?.weather;
    if (!weather) throw new Error('The template has no weather.');
    const changedValue = { weather: { ...weather, city: { id: '8', name: 'Tokyo', country: 'Japan' } } };
    run.send('PUT layers/osd/component', { sn, body: [{ layerId, componentId: 3, changedValue }] });
    const shown = osdOf(run).osd?.osdInfo.text?.components[2]?.weather;
    expect(shown?.temperatureCelsius).not.toBe(weather.temperatureCelsius);
  });

  it('stays on air in a cut, unless the preview brings another one', () => {
    const { run, device } = start();
    const idsOf = (held: DeviceState) =>
      held.layerList
        .filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.osd)
        .map((layer) => layer.general.name);
    const cut = run((_, draft) => swapRegionLayers(draft, getScreen(draft, 1))).device;
    expect(idsOf(cut)).toEqual(idsOf(device(sn)));

    const exchanged = run((_, draft) => {
      const screen = getScreen(draft, 1);
      addOsdLayer(draft, screen, PVW, { window: screen.mosaic.window, name: 'New' });
      swapRegionLayers(draft, screen);
    }).device;
    expect(getLayer(exchanged, composeLayerId(1, PGM, OSD_NUMBER)).general.name).toBe('New');
  });
});

describe('placing', () => {
  it.each([
    [LayerZOrderType.Forward, 0, [2, 1, 3, 4, 5]],
    [LayerZOrderType.Forward, 4, [1, 2, 3, 4, 5]],
    [LayerZOrderType.Backward, 2, [1, 3, 2, 4, 5]],
    [LayerZOrderType.Backward, 0, [1, 2, 3, 4, 5]],
    [LayerZOrderType.Top, 1, [1, 5, 2, 3, 4]],
    [LayerZOrderType.Bottom, 3, [2, 3, 4, 1, 5]],
  ])('order %i of layer %i reports the whole region', (para, number, order) => {
    const body = [{ layerId: composeLayerId(1, PGM, number), zorder: { type: 1, para } as const }];
    const { reports } = start().send('PUT layers/zorder', { sn, body });
    expect(reports).toMatchObject([
      { tag: Tag.layerZOrderTag, body: [...order, 0].map((place) => ({ zorder: { para: place } })) },
    ]);
  });

  it.each([
    [LayerScaleMode.fullScreen, { x: 0, y: 0, width: 1920, height: 1080 }],
    [LayerScaleMode.ptp, { x: 160, y: 90, width: 1280, height: 720 }],
  ])('scale mode %i places the layer until it is moved by hand', (mode, placed) => {
    const { send, layer } = start();
    send('PUT layers/source', { sn, body: [{ layerId, source: input(10) }] });
    const { reports } = send('PUT layers/scale-mode', { sn, body: [{ layerId, mode }] });
    expect(reports).toMatchObject([{ tag: Tag.layerScaleModeTag, body: [{ mode }] }, { body: [{ window: placed }] }]);
    send('PUT layers/window', { sn, body: [{ layerId, window }] });
    expect(layer().scale.mode).toBe(LayerScaleMode.custom);
  });

  it('tells of resources when a layer leaves its output', () => {
    const { reports } = start().send('PUT layers/window', { sn, body: [{ layerId, window: { ...window, x: 1920 } }] });
    expect(tagsOf(reports)).toEqual([Tag.layerWindowTag, Tag.layerResourceTag, Tag.screenResourceTag]);
  });
});

describe('cut and fill', () => {
  const relative = { x: 10, y: 10, width: 50, height: 5 };

  it('lets the cut layer follow its fill layer, and keeps it while the pair is off', () => {
    const { send, layer, pair } = start();
    expect(tagsOf(pair().reports)).toEqual([Tag.layerCutFillSwitchTag, Tag.layerListTag]);
    const { cutId } = layer();
    send('PUT layers/relative', { sn, body: [{ layerId: cutId, relative }] });
    send('PUT layers/cut-fill-switch', { sn, body: [{ layerId, cutFill: { enable: 0 } }] });
    pair();
    const { reports } = send('PUT layers/window', { sn, body: [{ layerId, window }] });
    expect(reports[0]?.body).toEqual([
      { layerId, window },
      { layerId: cutId, window: { x: 200, y: 150, width: 500, height: 64 } },
    ]);
  });

  it('refuses a keyed source for a pair', () => {
    const { send, pair } = start();
    send('PUT interface/cutout', { sn, body: [{ interfaceId: 6, cutout: { ...factoryCutout(), enable: 1 } }] });
    pair();
    const { code } = send('PUT layers/source', { sn, body: [{ layerId, source: input(6) }] });
    expect(code).toBe(ReplyCode.sourceAgainstCutFill);
  });

  it('copies and deletes a pair as one', () => {
    const { send, layer, pair } = start();
    pair();
    const { cutId } = layer();
    send('PUT layers/source', { sn, body: [{ layerId: cutId, source: input(6) }] });
    const body = [layerId, cutId].map((id) => ({ layerId: id, flipType: 1, window }));
    expect(send('PUT layers/copy', { sn, body }).reports[0]?.body).toMatchObject([
      { layerId: layerId + 2, cutId: cutId + 2, window, general: { name: 'Layer 3', flipType: 1 }, source: input(3) },
      { layerId: cutId + 2, fillId: layerId + 2, window, source: input(6) },
    ]);
    expect(send('DELETE layers', { sn, body: [{ layerId }] }).reports[0]?.body).toEqual([
      { layerId },
      { layerId: cutId },
    ]);

    send('DELETE layers', { sn, body: [{ layerId: cutId + 2 }] });
    expect(layer(layerId + 2)).toMatchObject({ cutId: 0, cutFill: { enable: 0 } });
  });
});

describe('rules for takes, presets and sources', () => {
  it('exchanges the regions with ids and pairs of their new place', () => {
    const { run, pair, device } = start();
    pair();
    const swapped = run((_, draft) => swapRegionLayers(draft, getScreen(draft, 1))).device;
    expect([namesIn(swapped, PGM), namesIn(swapped, PVW)]).toEqual([
      namesIn(device(sn), PVW),
      namesIn(device(sn), PGM),
    ]);
    const fill = getLayer(swapped, composeLayerId(1, PGM, 0));
    expect(getLayer(swapped, fill.cutId)).toMatchObject({ fillId: fill.layerId, layerIdObj: { sceneType: PGM } });
    expect(new Set(swapped.layerList.map((layer) => layer.layerId)).size).toBe(device(sn).layerList.length);
  });

  it('copies a region so that editing the preview leaves the programme alone', () => {
    const { device } = start().run((_, draft) => {
      copyRegionLayers(draft, getScreen(draft, 1), PVW, PGM);
      getLayer(draft, layerId).general.name = 'Edited';
    });
    expect(namesIn(device, PGM)).toEqual(['Keynote', 'Presenter']);
  });

  it('follows a renamed source and empties the layers of one that is gone', () => {
    const { device, reports } = start().run((step, draft) => {
      draft.interfaceList = draft.interfaceList.filter(({ interfaceId }) => interfaceId !== 10);
      for (const { interfaceId, general } of draft.interfaceList) if (interfaceId === 5) general.name = 'Loop';
      refreshLayerSources(step, draft);
    });
    expect(reports).toMatchObject([
      {
        body: [
          { source: { general: { sourceName: 'Loop' } } },
          { source: { primary: { sourceType: LayerSourceType.empty } } },
        ],
      },
      { body: [{ capacity: 0 }] },
      { tag: Tag.screenResourceTag },
    ]);
    expect(namesIn(device, PGM)).toHaveLength(5);
  });
});

describe('templates and layer presets', () => {
  const { LAYER, MVR } = EditTargetKind;
  const { DEFAULT, CUSTOMER } = LayerTemplateType;

  it.each([
    [{ x: 100, y: 0, width: 960, height: 540 }, 'lies over another'],
    [{ x: 0, y: 0, width: 960, height: 63 }, 'too small'],
    [{ x: -1, y: 0, width: 960, height: 540 }, 'leaves its screen'],
    [{ x: 0, y: 0, width: 100, height: 100 }, undefined],
  ])('a window of the multiviewer at %o is refused: %s', (window, reason) => {
    const { send, device } = start();
    const [first] = listLayers(device(sn), 4, PGM);
    const { message } = send('PUT layers/window', { sn, body: [{ layerId: first?.layerId ?? 0, window }] });
    if (reason) expect(message).toContain(reason);
    else expect(listLayers(device(sn), 4, PGM)[0]).toMatchObject({ window });
  });

  it('a multiviewer keeps the gaps of its template, and each typed cell gets a window of its kind', () => {
    const { send, device } = start();
    const cell = (column: number, sourceType: LayerSourceType) => ({
      row: 0,
      column,
      rowSpan: 1,
      columnSpan: 1,
      sourceType,
    });
    const cells = [cell(0, LayerSourceType.input), cell(1, LayerSourceType.PGM)];
    const margin = { left: 10, top: 10, right: 10, bottom: 10 };
    send('PUT layers/template/create', {
      sn,
      body: { moduleType: MVR, layout: { row: 1, column: 2 }, cells, margin, cellGap: 20 },
    });
    const body = { templateId: 6, templateType: CUSTOMER, moduleType: MVR, guid: `${sn}-4`, sceneType: PGM };
    expect(send('PUT layers/template/select', { sn, body }).code).toBe(0);
    expect(listLayers(device(sn), 4, PGM).sort((a, b) => a.window.x - b.window.x)).toMatchObject([
      { general: { name: 'Window 1' }, window: { x: 10, y: 10, width: 940, height: 1060 } },
      { general: { name: 'Programme' }, window: { x: 970, y: 10, width: 940, height: 1060 } },
    ]);
  });

  it('fills the cells of an own template with the layers that are there, and adds the rest', () => {
    const { send, device } = start();
    const joined = { row: 0, column: 0, rowSpan: 2, columnSpan: 1 };
    const template = { moduleType: LAYER, layout: { row: 2, column: 2 }, cells: [], combinationData: [joined] };
    send('PUT layers/template/create', { sn, body: template });
    const templateId = send('GET layers/template', { sn, query: { moduleType: LAYER } }).data.at(-1)?.templateId ?? 0;
    send('PUT layers/template', { sn, body: { ...template, templateId, margin: { left: 20 } } });
    const body = { templateId, templateType: CUSTOMER, moduleType: LAYER, guid: MAIN, sceneType: PVW };
    const { reports } = send('PUT layers/template/select', { sn, body });

    expect(tagsOf(reports)).toEqual([Tag.screenTemplateTag, Tag.layerListTag, Tag.screenResourceTag]);
    expect(listLayers(device(sn), 1, PVW).filter(isStacked)).toMatchObject([
      { general: { name: 'Keynote' }, window: { x: 20, y: 0, width: 950, height: 1080 } },
      { general: { name: 'Presenter' }, window: { x: 970, y: 0, width: 950, height: 540 } },
      { general: { name: 'Layer 3' }, window: { x: 970, y: 540 } },
    ]);
    expect(send('DELETE layers/template', { sn, body: [{ templateId, moduleType: LAYER }] }).code).toBe(0);
    expect(send('PUT layers/template/select', { sn, body }).code).toBe(ReplyCode.badParameter);
    expect(send('DELETE layers/template', { sn, body: [{ templateId: 1, moduleType: LAYER }] }).code).not.toBe(0);
  });

  it.each([
    [LAYER, 1, 5],
    [MVR, 4, 1],
  ])('a template of module %i with one cell leaves screen %i with %i layers', (moduleType, screenId, count) => {
    const { send, device } = start();
    const body = { templateId: 1, templateType: DEFAULT, moduleType, guid: `${sn}-${screenId}`, sceneType: PGM };
    expect(send('PUT layers/template/select', { sn, body }).code).toBe(0);
    expect(namesIn(device(sn), PGM, screenId)).toHaveLength(count);
  });

  it('applies the items of a layer preset that are switched on, at the origin of the screen', () => {
    const { send, device } = start();
    const listNames = () =>
      send('GET vexhub/layers/layer-preset/list-detail', { query: { projectId: 'PRJ1' } }).data.list.flatMap(
        ({ layerPresetDetailInfo }) => layerPresetDetailInfo.list.map(({ general }) => general.name),
      );
    const preset = {
      general: { name: 'Corner', labelColor: { R: 1, G: 2, B: 3 } },
      posPreset: { enable: 1, x: 10, y: 20 },
      sizePreset: { enable: 0, width: 64, height: 64 },
      effectPreset: { enable: 1, isInverse: 1, opacity: 40 },
    } as LayerPresetContent;
    const seededNames = listNames();
    send('PUT layers/layer-preset/create', { sn: OTHER, body: [preset] });
    const { layerPresetId = 0 } = device(OTHER).layerPresetList.at(-1) ?? {};
    expect(send('PUT layers/layer-preset/create', { sn: OTHER, body: [preset] }).message).toMatch(/already exist/);
    send('PUT layers/switch', { sn: OTHER, body: [{ layerId, enable: 0 }] });
    send('PUT layers/layer-preset/apply', { sn: OTHER, body: [{ layerPresetId, layerIds: [layerId] }] });
    expect(getLayer(device(OTHER), layerId)).toMatchObject({
      enable: 0,
      opacity: 40,
      general: { isInverse: 1 },
      window: { x: 10, y: 20, width: 1600, height: 900 },
    });
    send('PUT layers/layer-preset/apply-modify', {
      sn: OTHER,
      body: [{ layerPresetId, general: { ...preset.general, name: 'Top' } }],
    });
    expect(listNames()).toEqual([...seededNames, 'Top']);
    send('DELETE layers/layer-preset/delete', { sn: OTHER, body: [{ layerPresetId }] });
    expect(listNames()).toEqual(seededNames);
  });

  it('judges a layer preset before it is applied, and changes nothing by that', () => {
    const { send, device, cause } = start();
    const body = [{ layerPresetId: 1, layerIds: [layerId] }];
    const ask = () => send('PUT layers/layer-preset/apply-access', { sn, body }).data;
    const before = device(sn).layerList;
    expect(ask()).toEqual([{ layerId, state: AssessCheckResult.pass }]);
    cause(sn, 'layerLimit', { count: 1 });
    expect(ask()).toEqual([{ layerId, state: AssessCheckResult.countOverLimit }]);
    expect(send('PUT layers/layer-preset/apply', { sn, body }).code).not.toBe(0);
    expect(device(sn).layerList).toEqual(before);
  });
});
