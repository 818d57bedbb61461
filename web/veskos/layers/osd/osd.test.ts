import { describe, expect, it, test, vi } from 'vitest';
import { makeOsdComponent, OSD_CONTENTS } from '../../../../simulator/model/layers/osdComponents';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { findUnanswered } from '../../device/reread/drawnAhead';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import {
  AttachScreenType,
  type OsdComponentType,
  OsdTimeSource,
  OsdType,
  TextLineMode,
} from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import type { OsdPresetReference } from '../../foundation/types/osd';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { enqueueLayerEdit, layerEditsSettled } from '../actions/editsUnderWay';
import { sendLayerWindowChange } from '../actions/layerWindows';
import { selectLayers } from '../actions/selectLayers';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { resourceNoticesAtom } from '../resourceNotices';
import { applyOsdTextChange } from './applyOsdTextChange';
import { dropOsd, getDeviceOsdLayer, planOsdDrop } from './dropOsd';
import { listComponents } from './listComponents';
import { osdSections } from './osdSections';
import { clearOsd, componentSetting, holdComponents } from './osdSetting';
import { isOsdPresetDisabled, isSupportQWeather } from './osdSupport';
import { placeTemplate, withPresetReference } from './osdTemplate';
import { buildOsdTextBox, buildTimeTexts } from './osdTextBox';
import { clockDiffAtom, refreshServiceClockOffset } from './serviceClock';
import { toTimeZoneOptions } from './timeZones';

const A = 'SIM30006A';
const B = 'SIM30006B';
const LED = 'SIM25116A';
const [MAIN, WING] = [`${A}-1`, `${A}-2`];
const { PGM, PVW } = RegionFlag;
const place = { x: 10, y: 20, width: 300, height: 100 };

describe('a text box', () => {
  it('has the lines of a text, and one line of a moving text', () => {
    const text = makeOsdComponent(1, OSD_CONTENTS.text('One\nTwo'), place);
    const box = buildOsdTextBox({ ...text, fontSize: 20, lineSpace: 30 }, A);
    expect(box).toMatchObject({ texts: ['One', 'Two'], lineHeight: 1.5, letterSpacing: 0, width: 300, background: '' });
    const ticker = makeOsdComponent(1, OSD_CONTENTS.ticker('One \r\nTwo\n Three'), place);
    expect(buildOsdTextBox(ticker, A)).toMatchObject({ texts: ['One Two Three'], moveSpeed: 120 });
  });

  it('has the time of the service in a time zone, in two languages', () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 0, 31, 23, 59, 30) });
    clockDiffAtom.set(15_000);
    const online = { timeSource: OsdTimeSource.online, timeOffset: 60 };
    expect(buildTimeTexts(online, undefined, A)).toEqual(['2026-02-01', 'Sunday', '00:59:45']);
    expect(buildTimeTexts({ timeSource: OsdTimeSource.local, timeOffset: -210 }, 0, A)).toEqual([
      '2026-01-31',
      '星期六',
      '20:29:30',
    ]);
    vi.useRealTimers();
    clockDiffAtom.set(0);
  });

  it('is in Chinese where the device has left out the language, which is zero', () => {
    const { language: _, ...weather } = makeOsdComponent(1, OSD_CONTENTS.weather(), place);
    expect(buildOsdTextBox(weather, A).texts.at(-1)).toContain('湿度');
  });

  it('keeps what a change of its text leaves out', () => {
    const ticker = makeOsdComponent(1, OSD_CONTENTS.ticker('Word'), place);
    expect(applyOsdTextChange(ticker, { textSpeed: 0 }).dynamicText).toEqual({ word: 'Word', speed: 0, direction: 0 });
    const clock = makeOsdComponent(1, OSD_CONTENTS.clock(), place);
    expect(applyOsdTextChange(clock, { content: 'No' })).toBe(clock);
    expect(buildOsdTextBox(clock, A).isMultiLine).toBe(clock.date?.isMultiLine === TextLineMode.multipleLine);
  });
});

test('time zones are named by their distance from UTC, in Chinese where that is known', () => {
  const zones = [330, -210, 0].map((Offset, at) => ({
    Name: ['Mumbai', 'Newfoundland', 'Atlantis'][at] ?? '',
    Value: 'x',
    Offset,
  }));
  const labels = (language: string) => toTimeZoneOptions(zones, language).map(({ label }) => label);
  expect(labels('en-US')).toEqual(['(UTC+05:30) Mumbai', '(UTC-03:30) Newfoundland', '(UTC+00:00) Atlantis']);
  expect(labels('zh-CN')).toEqual(['(UTC+05:30) 孟买', '(UTC-03:30) 纽芬兰', '(UTC+00:00) Atlantis']);
});

test('a preset is placed from the corner of its screen, and stays as it is', () => {
  const osdInfo = { text: { components: [makeOsdComponent(1, OSD_CONTENTS.text('One'), place)] } };
  const template = { id: 7, name: 'One', preset: { osdType: OsdType.TEXT, osdInfo } };
  const placed = placeTemplate(template, { x: 1920, y: 100 });
  expect(placed).toMatchObject({
    osdInfo: { text: { components: [{ position: { ...place, x: 1930, y: 120 } }] } },
    preset: { id: 7, name: 'One' },
  });
  expect(osdInfo.text.components[0]?.position).toEqual(place);
});

test('a record names its preset, and takes over only the new name of another', () => {
  const record = withPresetReference<{ text: number; preset?: OsdPresetReference }>({ text: 1 }, { id: 3 });
  expect(record).toEqual({ text: 1, preset: { id: 3, isUsed: 0, name: '' } });
  expect(withPresetReference(record, { id: 9, isUsed: 1, name: 'New' })?.preset).toEqual({
    id: 3,
    isUsed: 0,
    name: 'New',
  });
  expect(withPresetReference(undefined, { id: 3 })).toBeUndefined();
});

test('a device without moving texts is offered no preset that holds one', async () => {
  const { device } = await startLiveReports();
  const offers = (sn: string) =>
    device(sn)
      .osdTemplateList.filter((template) => !isOsdPresetDisabled(sn, template))
      .map(({ name }) => name);
  expect(offers(LED)).toEqual(['Headline', 'Clock']);
  expect(offers(A)).toHaveLength(4);
  expect([A, LED].map(isSupportQWeather)).toEqual([true, false]);
});

test('a preset of newer firmware, with a part that the console does not know, can be used', async () => {
  const { device } = await startLiveReports();
  const template = structuredClone(device(LED).osdTemplateList[0]) ?? expect.unreachable();
  const unknown = 99 as OsdComponentType;
  for (const component of template.preset.osdInfo.text?.components ?? []) component.componentType = unknown;
  expect(isOsdPresetDisabled(LED, template)).toBe(false);
  const { font, content } = osdSections(1, unknown);
  expect([font.titleId, content.fields]).toEqual(['osd-content', []]);
});

describe('over a programme', () => {
  const preset = (sourceId: number) => ({
    sn: A,
    sourceId,
    sourceType: LayerSourceType.textOSD,
    name: '',
    width: 1920,
    height: 1080,
  });
  const at = (guid: string, sceneType = PGM) => ({ guid, sceneType, point: { x: 5, y: 5 } });
  const editProgramme = (...guids: string[]) => {
    for (const sn of [A, B]) {
      changeScreenShares(sn, (share) => (guids.includes(share.guid) ? { ...share, pgmEdit: OnOff.on } : share));
    }
  };

  /** Keeps the edits of the first device waiting, until the function that this gives is called. */
  function holdEdits() {
    let end = () => {};
    const held = new Promise<boolean>((resolve) => {
      end = () => resolve(true);
    });
    void enqueueLayerEdit(() => held, [A]);
    return end;
  }

  async function start() {
    const page = await startLiveReports();
    const osdOnDevice = () =>
      page.device(A).layerList.filter(({ osd, layerIdObj }) => osd && layerIdObj.sceneType === PGM);
    return { ...page, osdOnDevice };
  }

  it('a text needs PGM Edit, and moves from screen to screen only where both are open', async () => {
    const { osdOnDevice } = await start();
    resourceNoticesAtom.set([]);
    expect([await dropOsd(preset(1), at(MAIN)), await dropOsd(preset(1), at(MAIN, PVW))]).toEqual([false, false]);
    expect(osdOnDevice()).toMatchObject([{ enable: 0, layerIdObj: { screenGuid: MAIN } }]);

    editProgramme(WING);
    expect(planOsdDrop(preset(1), at(WING)).refusal).toMatch(/^Main: .*PGM edit/);
    expect(await dropOsd(preset(1), at(WING))).toBe(false);
    editProgramme(MAIN, WING);
    expect(await dropOsd(preset(2), at(WING))).toBe(true);
    expect(osdOnDevice()).toMatchObject([
      { enable: 1, layerIdObj: { screenGuid: WING }, osd: { preset: { id: 2, name: 'Clock' } } },
    ]);
    expect(useEditorStore.getState().selectedLayerIdData).toEqual([{ sn: A, id: osdOnDevice()[0]?.layerId }]);
  });

  it('a text stays where it is seen when it is dropped on a screen without an output of its device', async () => {
    const { send, osdOnDevice, readSent } = await start();
    editProgramme(MAIN, WING);
    expect(await dropOsd(preset(1), at(WING))).toBe(true);
    const deletions = readSent('DELETE layers').length;
    send(A, 'PUT vexhub/screen/mosaic', [{ guid: MAIN, mosaicList: [{ sn: A, mosaic: { outputs: [] } }] }]);
    await expect.poll(() => findEditorScreen(MAIN)?.mosaic.outputs.some(({ sn }) => sn === A)).toBe(false);
    // The page has read the screens anew meanwhile.
    editProgramme(MAIN, WING);
    expect(await dropOsd(preset(2), at(MAIN))).toBe(false);
    // It was never taken off air, not even until the device had refused the new place.
    expect(readSent('DELETE layers')).toHaveLength(deletions);
    expect(osdOnDevice()).toMatchObject([{ enable: 1, layerIdObj: { screenGuid: WING } }]);
  });

  it('a text that waits for another edit stays off a programme that is protected meanwhile', async () => {
    const { osdOnDevice, readSent } = await start();
    editProgramme(MAIN);
    const before = osdOnDevice();
    const endEarlier = holdEdits();
    const dropping = dropOsd(preset(1), at(MAIN));
    for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.off }));
    endEarlier();
    expect(await dropping).toBe(false);
    expect([readSent('PUT layers/source'), osdOnDevice()]).toEqual([[], before]);
  });

  it('a text that waits takes nothing away that another console has put over another screen since', async () => {
    const { send, osdOnDevice, untilReported, toasts } = await start();
    editProgramme(MAIN, WING);
    const endEarlier = holdEdits();
    const dropping = dropOsd(preset(1), at(MAIN));
    send(
      A,
      'DELETE layers',
      osdOnDevice().map(({ layerId }) => ({ layerId, sn: A })),
    );
    const layerIdObj = {
      type: LayerTypeBit.osd,
      sceneType: PGM,
      attachScreenId: 2,
      attachScreenType: AttachScreenType.LCD,
    };
    const source = { sourceId: 2, sourceType: LayerSourceType.textOSD };
    const rest = { general: { name: '' }, window: place, keyPosition: null };
    send(A, 'PUT layers/create', [{ layerIdObj, source: { general: source, primary: source }, ...rest }]);
    await untilReported(A);
    const theirs = osdOnDevice();
    expect(theirs).toMatchObject([{ layerIdObj: { screenGuid: WING } }]);
    endEarlier();
    expect([await dropping, osdOnDevice(), toasts]).toEqual([
      false,
      theirs,
      [expect.stringContaining('has just changed')],
    ]);
  });

  it('of two texts that are dropped on two screens at once, the second is there', async () => {
    const { osdOnDevice } = await start();
    editProgramme(MAIN, WING);
    expect(await Promise.all([dropOsd(preset(1), at(WING)), dropOsd(preset(2), at(MAIN))])).toEqual([true, true]);
    expect(osdOnDevice()).toMatchObject([{ layerIdObj: { screenGuid: MAIN }, osd: { preset: { id: 2 } } }]);
  });

  it.each([
    ['place', 'PUT layers/osd/component', ['1440x240']],
    ['source', 'PUT layers/source', []],
  ] as const)(
    'a picture is seen in its own place only, though no answer tells of its %s',
    async (_, endpoint, seen) => {
      const { service, device, osdOnDevice } = await start();
      editProgramme(MAIN);
      await dropOsd(preset(1), at(MAIN));
      const { pictureId = 0 } =
        device(A).pictureList.find(({ pictureObj }) => pictureObj.type === PictureType.OSD) ?? expect.unreachable();
      const shown = new Set<string>();
      let areAnswersLost = false;
      service.watch(() => {
        const [{ enable, source, window } = expect.unreachable()] = osdOnDevice();
        if (enable === OnOff.on && source.general.sourceType === LayerSourceType.pictureOSD)
          shown.add(`${window.width}x${window.height}`);
        if (enable === OnOff.on || areAnswersLost) return;
        areAnswersLost = true;
        service.faults.add({ kind: 'cutOff', endpoint, times: 2 });
      });
      const picture = { ...preset(pictureId), sourceType: LayerSourceType.pictureOSD, width: 1440, height: 240 };
      expect(await dropOsd(picture, at(MAIN))).toBe(seen.length > 0);
      expect([[...shown], osdOnDevice()[0]?.enable]).toEqual([seen, OnOff.on]);
    },
  );

  it('a picture that vanishes while it is dragged is let go, so that its device can be read again', async () => {
    const { send } = await start();
    editProgramme(MAIN);
    const picture = { ...preset(1), sourceType: LayerSourceType.pictureOSD, width: 400, height: 200 };
    expect(await dropOsd(picture, at(MAIN))).toBe(true);
    const { layerId, window } = getDeviceOsdLayer(A) ?? expect.unreachable();
    const step = (phase: 'move' | 'cancel') =>
      sendLayerWindowChange({ data: [{ sn: A, layerId, window: { ...window, x: window.x + 5 } }], phase });
    step('move');
    send(A, 'DELETE layers', [{ layerId, sn: A }]);
    await expect.poll(() => getDeviceOsdLayer(A)).toBeUndefined();
    expect(findUnanswered(A)).toBeDefined();
    step('cancel');
    await expect.poll(() => findUnanswered(A)).toBeUndefined();
  });

  it('a text does not take the selection from a layer that was chosen before the device answered', async () => {
    await start();
    editProgramme(MAIN);
    const other = useEditorStore
      .getState()
      .layerList.find(({ layerIdObj, osd }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === PGM && !osd);
    const chosen = [{ sn: other?.sn ?? '', id: other?.layerId ?? 0 }];
    const dropping = dropOsd(preset(1), at(MAIN));
    selectLayers(chosen);
    expect([await dropping, useEditorStore.getState().selectedLayerIdData]).toEqual([true, chosen]);
  });

  it('a text that cannot come to another screen leaves the old one on air', async () => {
    const { service, osdOnDevice } = await start();
    editProgramme(MAIN, WING);
    await dropOsd(preset(1), at(MAIN));
    const words = () => osdOnDevice().map(({ osd }) => osd?.osdInfo.text?.components[0]?.staticText?.word);
    service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT layers/create', times: 1 });
    expect(await dropOsd(preset(2), at(WING))).toBe(false);
    await layerEditsSettled();
    expect([osdOnDevice()[0]?.layerIdObj.screenGuid, words()]).toEqual([MAIN, ['Welcome']]);
  });

  it('one text changes alone, all move together, and a refused change is taken back', async () => {
    const { service, osdOnDevice, toasts } = await start();
    editProgramme(MAIN);
    await dropOsd(preset(4), at(MAIN));
    expect(useEditorStore.getState().selectedComponentIds).toEqual([1, 2, 3, 4]);
    const layer = () => getDeviceOsdLayer(A) ?? expect.unreachable();
    const held = () => osdOnDevice()[0]?.osd?.osdInfo.text?.components ?? [];
    const answer = vi.spyOn(service, 'answer').mockClear();
    const sent = () =>
      answer.mock.calls.flatMap(([{ name, body }]) => (name === 'PUT layers/osd/component' ? [body] : []));

    await componentSetting(2).set([layer()], (clock) => ({ ...clock, fontSize: 30 }));
    // Only the changed text is sent, since another operator may be changing the rest.
    expect(sent()).toEqual([[{ layerId: layer().layerId, componentId: 2, changedValue: { fontSize: 30 } }]]);
    expect(held().map(({ fontSize }) => fontSize === 30)).toEqual([false, true, false, false]);

    const before = held().map(({ position }) => position.x);
    const gesture = holdComponents(layer(), undefined);
    gesture.move({ x: 3, y: 1 });
    gesture.move({ x: 7, y: -2 });
    await gesture.end();
    expect(sent()[1]).toMatchObject([{ changedValue: { offset: { x: 7, y: -2 } } }]);
    expect(held().map(({ position }) => position.x)).toEqual(before.map((x) => x + 7));

    // A device that has moved them and whose answer is lost does not move them again.
    service.faults.add({ kind: 'cutOff', endpoint: 'PUT layers/osd/component', times: 1 });
    const unanswered = holdComponents(layer(), undefined);
    unanswered.move({ x: 5, y: 0 });
    expect(await unanswered.end()).toBe(true);
    expect(held().map(({ position }) => position.x)).toEqual(before.map((x) => x + 12));

    service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT layers/osd/component', times: 1 });
    await componentSetting(1).set([layer()], (text) => applyOsdTextChange(text, { content: 'Wrong' }));
    expect(toasts.length).toBe(1);
    expect(listComponents(layer())[0]?.staticText?.word).toContain('Main stage');

    await clearOsd(layer());
    expect([held(), listComponents(layer())]).toEqual([[], []]);
  });

  it('a box gets its place from the corner of its screen, and its size up to the edge', async () => {
    const { osdOnDevice } = await start();
    editProgramme(MAIN, WING);
    expect(await dropOsd(preset(2), at(WING))).toBe(true);
    const layer = () => getDeviceOsdLayer(A) ?? expect.unreachable();
    const held = () => osdOnDevice()[0]?.osd?.osdInfo.text?.components[0];
    const { componentId = 0, componentType = 0 } = held() ?? {};
    const { place: section } = osdSections(componentId, componentType);
    const window = { x: 1920, y: 100, width: 1920, height: 1080 };
    useEditorStore.setState(({ screenListModel }) => ({
      screenListModel: screenListModel.map(({ mosaic, ...screen }) => ({ ...screen, mosaic: { ...mosaic, window } })),
    }));

    for (const [path, shown] of [['position.x', 40] as const, ['position.width', 500] as const]) {
      const change = changeField(section.fields.find((field) => field.path === path) ?? expect.unreachable(), shown);
      expect(await section.setting.set([layer()], change ?? expect.unreachable())).toBe(true);
    }
    expect(held()?.position).toMatchObject({ x: 1960, width: 500 });
    const [x, width] = readFields(section, [layer()]);
    expect(x).toMatchObject({ value: 40, min: 0, max: 1420 });
    expect(width).toMatchObject({ value: 500, min: held()?.fontSize, max: 1880 });

    // The text goes, as when another operator has deleted it.
    await clearOsd(layer());
    expect(readFields(section, [layer()])).toEqual([]);
  });

  it('a clock follows the clock of the service', async () => {
    const { service } = await start();
    await refreshServiceClockOffset();
    const before = clockDiffAtom.get();
    service.cause(A, 'serviceClock', { shiftMs: 3_600_000 });
    await refreshServiceClockOffset();
    expect(clockDiffAtom.get() - before).toBeGreaterThan(3_590_000);
  });
});
