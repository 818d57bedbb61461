import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { rect } from '../../../../tests/support/rect';
import type { EndpointName } from '../../api/contract/index';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import type { SourceItem } from '../../device/sources/sourceItems';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { activateScreen } from '../actions/activateScreen';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { selectLayers } from '../actions/selectLayers';
import { changeLayerModel } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';
import { layerLayouts } from '../layouts/layoutLibrary';
import { resourceNoticesAtom } from '../resourceNotices';
import { DragChecks } from './DragChecks';
import { dropSourceOnScreen } from './dropSource';
import { type DropPlace, planDrop } from './planDrop';
import { putSourceOnPreview } from './putSourceOnPreview';

const [A, B, SENDER] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];
const [MAIN, WING, AUX, LED] = [`${A}-1`, `${A}-2`, `${A}-3`, `${SENDER}-1`];
const { PVW, PGM } = RegionFlag;
const ASSESS = 'PUT system/auxiliary/assess/layers-create';

function input(sn: string, sourceId: number, sourceType = LayerSourceType.input): SourceItem {
  return { sn, sourceId, sourceType, name: '', width: 1920, height: 1080 };
}

const BACKUP_OF_CAMERA_1: SourceBackupRecord = {
  id: 1,
  primarySourceId: 1,
  primarySourceType: LayerSourceType.input,
  backupSourceId: 2,
  backupSourceType: LayerSourceType.input,
  usingSourceId: 0,
  usingSourceType: 0,
  switchMode: 0,
  primaryFirst: 0,
};

const at = (guid: string, x: number, y: number, sceneType = PVW): DropPlace => ({ guid, sceneType, point: { x, y } });

const readLayers = (guid: string, sceneType = PVW) =>
  getScreenLayers(guid, useEditorStore.getState().layerList, [sceneType]).filter(({ enable }) => enable);

function on(sn: string, name: string, sceneType = PVW) {
  const layer = readLayers(MAIN, sceneType).find((each) => each.sn === sn && each.general.name === name);
  if (!layer) throw new Error(`There is no layer ${name}.`);
  const { x, y } = layer.window;
  return { ...at(MAIN, x + 5, y + 5, sceneType), layer: { sn, id: layer.layerId } };
}

const readNotices = () => resourceNoticesAtom.get().map(({ msg }) => msg);
const readSelected = () => useEditorStore.getState().selectedLayerData;
const editProgramme = (sn: string) => changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.on }));

async function start() {
  const page = await startLiveReports();
  onTestFinished(() => resourceNoticesAtom.set([]));
  const answer = vi.spyOn(page.service, 'answer');
  return {
    ...page,
    countSent: (name: EndpointName) => answer.mock.calls.filter(([one]) => one.name === name).length,
    readSources: (sn: string) => page.device(sn).layerList.map(({ source }) => source.general.sourceId),
  };
}

describe('a drop', () => {
  it('makes a selected layer of half the size on the device of the source', async () => {
    const { device, readSources } = await start();
    const ofA = readSources(A);
    expect(await dropSourceOnScreen(input(B, 6), at(MAIN, 2000, 20))).toBe(true);

    const layer = { window: rect(2000, 20, 960, 540), source: { general: { sourceId: 6 } } };
    expect(device(B).layerList.at(-1)).toMatchObject({ ...layer, layerIdObj: { screenGuid: MAIN, sceneType: PVW } });
    expect(readSelected()).toMatchObject([{ ...layer, sn: B, general: { name: 'Layer 2' } }]);
    expect(readSources(A)).toEqual(ofA);
  });

  it('replaces the source of the layer of its own device, of two in one place', async () => {
    const { readSources } = await start();
    for (const sn of [A, B]) editProgramme(sn);
    const ofA = readSources(A);
    expect(await dropSourceOnScreen(input(B, 6), on(A, 'Speaker', PGM))).toBe(true);
    expect(readSelected()).toMatchObject([{ sn: B, general: { name: 'Speaker' } }]);
    expect(readSources(B)).toContain(6);
    expect(readSources(A)).toEqual(ofA);
  });

  it('makes a new layer over a locked one, which may fill the screen', async () => {
    const { device } = await start();
    const place = on(A, 'Keynote');
    const { source } = readLayers(MAIN).find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
    changeLayerModel([{ sn: A, layerId: place.layer.id, isLock: OnOff.on }]);
    const count = device(A).layerList.length;
    expect([await dropSourceOnScreen(input(A, 1), place), device(A).layerList.length]).toEqual([true, count + 1]);
    expect(device(A).layerList.find(({ layerId }) => layerId === place.layer.id)?.source.general.sourceId).toBe(
      source.general.sourceId,
    );
  });

  it('fits the kind of screen, and the cell of a layout', async () => {
    const { device } = await start();
    editProgramme(SENDER);
    await dropSourceOnScreen(input(A, 1), at(AUX, 1800, 1000));
    expect(readLayers(AUX)).toMatchObject([
      { layerIdObj: { type: LayerTypeBit.aux }, window: rect(960, 540, 960, 540) },
    ]);
    await dropSourceOnScreen(input(SENDER, 4), at(LED, 30, 40, PGM));
    expect(device(SENDER).layerList.at(-1)).toMatchObject({ window: rect(30, 40, 960, 540) });

    changeScreenShares(A, (share) => ({ ...share, template: { ...share.template, id: 4, type: 0 } }));
    await layerLayouts.load(A);
    await dropSourceOnScreen(input(A, 1), at(WING, 640, 400));
    expect(readLayers(WING)).toMatchObject([{ window: rect(640, 360, 640, 360) }]);
    // On a screen over two devices, the layout divides the share of the main device only.
    const planWindow = (sn: string, x: number) => planDrop(input(sn, 5), at(MAIN, x, 900)).window;
    expect(planWindow(A, 1000)).toEqual(rect(640, 720, 640, 360));
    expect(planWindow(B, 2000)).toEqual(rect(2000, 900, 960, 540));
  });

  it('is refused with its reason before the device is asked', async () => {
    const { countSent } = await start();
    const cases: [SourceItem, DropPlace, RegExp, (() => void)?][] = [
      [input(A, 1), at(MAIN, 20, 20, PGM), /PGM edit/],
      [input(A, 6), on(A, 'Audience', PGM), /PGM edit/],
      [input(A, 1), at(MAIN, 1920, 20), /Only sources of Stage right/],
      [input(B, 1), at(WING, 20, 20), /Only sources of/],
      [input(B, 1), on(A, 'Keynote'), /Only sources of Stage left/],
      [input(A, 3), on(A, 'Keynote'), /already has/],
      [input(A, 1, LayerSourceType.PGM), at(MAIN, 20, 20), /itself/],
      [input(A, 3, LayerSourceType.PGM), at(MAIN, 20, 20), /cannot be shown/],
      [input(A, 1), at(AUX, -10, 20), /outside the screen/],
      [input(A, 1), at(WING, 20, 20), /screen is locked/, () => useEditorStore.getState().setScreenSenseLock(true)],
    ];
    for (const [source, place, reason, prepare] of cases) {
      resourceNoticesAtom.set([]);
      prepare?.();
      expect(await dropSourceOnScreen(source, place), String(reason)).toBe(false);
      expect(readNotices()).toEqual([expect.stringMatching(reason)]);
    }
    expect(countSent(ASSESS) + countSent('PUT system/auxiliary/assess/layers-source')).toBe(0);
  });

  it('does not close a ring of screens, however long', async () => {
    const { send, device, untilReported } = await start();
    send(A, 'POST vexhub/screen/normal-create', { name: 'Foyer', snList: [A] });
    const frame = rect(0, 0, 1920, 1080);
    const mosaicList = [{ sn: A, mosaic: { outputs: [{ interfaceId: 103, pos: frame, crop: frame }] } }];
    const foyer = `${A}-5`;
    send(A, 'PUT vexhub/screen/mosaic', [{ guid: foyer, mosaicList }]);
    await untilReported(A);
    const show = (screenId: number, guid: string) =>
      dropSourceOnScreen(input(A, screenId, LayerSourceType.PGM), at(guid, 20, 20));

    expect([await show(1, WING), await show(2, foyer), await show(1, foyer)]).toEqual([true, true, true]);
    const count = device(A).layerList.length;
    expect([await show(2, MAIN), await show(5, MAIN), await show(5, WING)]).toEqual([false, false, false]);
    expect([device(A).layerList.length, readNotices()[0]]).toEqual([count, expect.stringContaining('already shows')]);
  });

  it.for([
    ['Camera 2', input(A, 2)],
    ['Left wing', input(A, 2, LayerSourceType.PGM)],
    ['Aurora', input(A, 2, LayerSourceType.BKG)],
    // The camera has no signal, so its backup runs in its place.
    ['Camera 2', input(A, 1)],
  ] as const)('names %s on the layer before the device does', async ([name, source]) => {
    const { send, service, untilReported } = await start();
    send(A, 'PUT system/ctrl/source-backup', { sourceBackup: { enable: OnOff.on, backup: [BACKUP_OF_CAMERA_1] } });
    service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
    await untilReported(A);
    const names = new Set<string | undefined>();
    const read = () => readLayers(MAIN).find(({ general }) => general.name === 'Keynote')?.source.general.sourceName;
    const before = read();
    onTestFinished(useEditorStore.subscribe(() => names.add(read())));
    await dropSourceOnScreen(source, on(A, 'Keynote'));
    names.delete(before);
    expect([...names]).toEqual([name]);
  });

  it('creates nothing without the resources, or without a verdict', async () => {
    const { service, device, countSent, toasts } = await start();
    service.faults.add({ kind: 'refusal', code: 8257, endpoint: ASSESS, times: 1 });
    expect(await dropSourceOnScreen(input(A, 1), at(MAIN, 20, 20))).toBe(false);
    expect(toasts).toEqual([expect.stringContaining('busy')]);

    service.cause(A, 'layerLimit', { count: 2 });
    expect(await dropSourceOnScreen(input(A, 1), at(MAIN, 20, 20))).toBe(false);
    const msg = expect.stringContaining(`limit of ${device(A).baseInfo.deviceName}`);
    expect(resourceNoticesAtom.get()).toMatchObject([{ msg, overResourceOutputs: [{ sn: A, id: 101 }] }]);
    expect(countSent('PUT layers/create')).toBe(0);
  });

  it('is waited for by what follows, and leaves a newer selection alone', async () => {
    const { service } = await start();
    service.faults.add({ kind: 'delay', delayMs: 200, endpoint: ASSESS });
    const drop = dropSourceOnScreen(input(A, 6), at(MAIN, 20, 20));
    selectLayers([on(A, 'Keynote').layer]);
    useEditorStore.getState().setScreenSenseLock(true);
    await layerEditsSettled();
    expect(await drop).toBe(true);
    expect(readSelected()).toMatchObject([{ general: { name: 'Keynote' } }]);
  });

  it('does not hit the layer that has got the id meanwhile', async () => {
    const { service, send, device, readSources } = await start();
    const place = on(A, 'Presenter');
    service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'PUT system/auxiliary/assess/layers-source' });
    const drop = dropSourceOnScreen(input(A, 6), place);
    send(A, 'DELETE layers', [{ layerId: place.layer.id }]);
    const layerIdObj = { type: LayerTypeBit.normal, sceneType: PVW, attachScreenId: 1 };
    send(A, 'PUT layers/create', [{ layerIdObj, source: { general: input(A, 2) }, window: rect(0, 0, 640, 360) }]);
    expect(device(A).layerList.at(-1)?.layerId).toBe(place.layer.id);
    expect(await drop).toBe(false);
    expect(readSources(A)).not.toContain(6);
    expect(readNotices()).toEqual([expect.stringContaining('has just changed')]);
  });
});

it('staggers the layers of the keyboard on the preview, on an output of their device', async () => {
  const { toasts } = await start();
  activateScreen({ guid: MAIN, sceneType: PGM });
  await Promise.all([putSourceOnPreview(input(B, 6)), putSourceOnPreview(input(B, 7))]);
  const windows = readLayers(MAIN).flatMap(({ source, window }) => (source.general.sourceId >= 6 ? window : []));
  expect(windows).toEqual([rect(1920, 0, 960, 540), rect(1930, 10, 960, 540)]);
  expect(readSelected()).toMatchObject([{ source: { general: { sourceId: 7 } } }]);

  // The outputs of the other device have the same ids, and its first layer lies in the corner all the same.
  expect(await putSourceOnPreview(input(A, 7))).toBe(true);
  expect(readSelected()).toMatchObject([{ sn: A, window: { x: 0, y: 0 } }]);

  editProgramme(SENDER);
  activateScreen({ guid: LED, sceneType: PGM });
  expect(await putSourceOnPreview(input(SENDER, 4))).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('no preview')]);
});

it('checks a drag once for each place, and shows only the newest answer', async () => {
  const { service, countSent } = await start();
  service.cause(A, 'layerLimit', { count: 2 });
  const onAnswer = vi.fn();
  const checks = new DragChecks(onAnswer);
  const hover = (place: DropPlace) => checks.follow(planDrop(input(A, 6), place).change);

  hover(at(WING, 20, 20));
  for (const x of [20, 30, 40]) hover(at(MAIN, x, 20));
  await expect.poll(() => checks.refusal).toMatch(/layer limit/);
  // At this place the layer also reaches an output of the other device. That costs this device nothing, so it is not
  // asked again.
  hover(at(MAIN, 1500, 20));
  expect([checks.refusal, countSent(ASSESS)]).toEqual([readNotices()[0], 1]);

  service.faults.add({ kind: 'delay', delayMs: 100, endpoint: ASSESS, times: 1 });
  checks.follow(undefined);
  hover(at(MAIN, 1500, 20));
  await expect.poll(() => countSent(ASSESS), { interval: 1 }).toBe(2);
  hover(at(WING, 20, 20));
  await expect.poll(() => countSent(ASSESS)).toBe(3);
  await expect.poll(() => onAnswer).toHaveBeenCalledTimes(2);
  expect(checks.refusal).toBeUndefined();
});
