import { expect, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { PROJECT, PUT_SNAPSHOT, startSnapshotBench } from '../../../tests/support/snapshotBench';
import { unansweredReply } from '../api/client/serviceReply';
import { LayerCommandCode, ScreenCommandCode } from '../foundation/enums/commands';
import { DeviceWorkMode } from '../foundation/enums/device';
import { CommandCategory } from '../foundation/enums/keyArea';
import { DataChangeCommandTag as Tag } from '../foundation/enums/messages';
import type { KeyPositionBinding } from '../foundation/types/deskConfig';
import type { MiniFeature } from '../worker/modelTypes';
import type { MiniPayload } from './payload/miniPayload';

const MINI = 'SIM29711A';
const pressSmall = () => ({ isOrlanMini: true, miniSn: MINI, keyAtMs: performance.now() });

/** The small console works the first switcher. No screen is active, and no other desk is there. */
async function startSmall(feature: MiniFeature = { SaveSceneSync: { Support: 1 } }) {
  const bench = startSnapshotBench();
  const { model, activate, send, device } = bench;
  send('POST video-station/client-binding', { sn: MINI, body: { sn: MINI, uuid: 'here' } });
  model.setIsVirtualConsoleReady(false);
  model.setOrlanminiDeviceList([device(MINI).baseInfo]);
  model.setMiniFeatureXmlMap({ [MINI]: feature });
  activate(undefined);
  const bind = (deviceSn = A, bindingStatus = true) =>
    model.setMiniBindingConfigMap({
      [MINI]: { switcherBinding: { deviceSn }, pcBinding: { uuid: 'here', bindingStatus } },
    });
  bind();
  const settle = async () => {
    const { small } = await bench.settle();
    const puts = small.filter(({ name }) => name === PUT_SNAPSHOT);
    return { small, seqs: puts.map(({ headers }) => headers.seq), payload: puts.at(-1)?.body as MiniPayload };
  };
  return { ...bench, bind, settle, first: await settle() };
}

test('a small console gets the screens and layers of its switcher, whatever is active', async () => {
  const { first, device, service } = await startSmall();
  const { screens = [], layers = [], funcs } = first.payload;
  expect(screens.map(({ name }) => name)).toEqual(['Main', 'Left wing', 'Confidence']);
  expect(new Set(layers.map(({ deviceSn }) => deviceSn))).toEqual(new Set([A]));
  expect(layers.every(({ index }) => index.length === 0)).toBe(true);
  expect(funcs.map(({ funcName, state }) => [funcName, state])).toEqual([
    ['SWAP', 1],
    ['LOAD PGM', 0],
    ['SAVE TO', 0],
  ]);
  expect(first.small.map(({ headers }) => [headers.ip, headers.seq, headers.authorization])).toEqual([
    [device(MINI).baseInfo.ip, '0', 'here'],
    [device(MINI).baseInfo.ip, '0', undefined],
  ]);
  expect(first.small[1]?.body).toMatchObject({
    command: ScreenCommandCode.screenSelectActive,
    additionInfos: [{ content: JSON.stringify([MAIN]) }],
  });
  expect(service.state.devices[MINI]?.desk?.businessSnapshot).toEqual(first.payload);
});

test('it hears nothing twice, and begins anew with another switcher', async () => {
  const { tell, bind, settle, readPanel, model, device } = await startSmall();
  model.setPanelModel(readPanel());
  expect((await settle()).seqs).toEqual([]);
  tell(Tag.rePutDataChangeTag, undefined);
  expect((await settle()).seqs).toEqual(['1']);
  bind(B);
  const moved = await settle();
  expect([moved.seqs, new Set(moved.payload.layers?.map(({ deviceSn }) => deviceSn))]).toEqual([['0'], new Set([B])]);

  const { baseInfo } = device(MINI);
  for (const [seq, away] of [[{ ...baseInfo, online: 0 }], []].entries()) {
    model.setOrlanminiDeviceList(away);
    expect((await settle()).seqs).toEqual([]);
    // The small console has come back. It may have been restarted and have forgotten all, so it is told everything.
    model.setOrlanminiDeviceList([baseInfo]);
    expect((await settle()).seqs).toEqual([String(seq + 1)]);
  }
  bind(B, false);
  tell(Tag.rePutDataChangeTag, undefined);
  expect((await settle()).seqs).toEqual([]);
});

test('it goes on showing the show while the page is on the settings of the large desk', async () => {
  const { tell, settle, rename } = await startSmall();
  tell(Tag.setIsClearConsoleData, '/device-setting');
  expect((await settle()).seqs).toEqual([]);
  rename(MAIN, 'Renamed');
  expect((await settle()).payload.screens?.[0]?.name).toBe('Renamed');
});

test('what has not reached a small console is sent to it again, though nothing has changed', async () => {
  const { tell, settle, webFetch } = await startSmall();
  vi.mocked(webFetch.send).mockResolvedValueOnce(unansweredReply());
  tell(Tag.rePutDataChangeTag, undefined);
  expect((await settle()).seqs).toEqual([]);
  expect((await settle()).seqs).toEqual(['2']);
  expect((await settle()).seqs).toEqual([]);
});

test('what it has selected itself is not told to it again, and what the page selects is', async () => {
  const { tell, settle, first, model } = await startSmall();
  const [one, other] = first.payload.layers ?? [];
  const select = (id: number | undefined, isOwn: boolean) =>
    tell(Tag.selectLayerTag, {
      selectedLayerIds: [{ sn: A, id: id ?? 0 }],
      ...(isOwn && { shownBy: pressSmall() }),
    });
  select(one?.id, true);
  // The page has followed the small console, and says so.
  select(one?.id, false);
  expect((await settle()).seqs).toEqual([]);
  select(other?.id, false);
  const { small } = await settle();
  expect(small.at(-1)?.body).toMatchObject({
    command: LayerCommandCode.layerselectAndActive,
    payload: { id: other?.id },
  });
  tell(Tag.selectScreenTag, { guidList: [], shownBy: pressSmall() });
  model.setEditorModel({ screenEditSelectEdit: { selectScreenslist: [] } });
  expect((await settle()).seqs).toEqual([]);
});

test('its own habit says on which key a screen lies, and a splicer always loads to programme', async () => {
  const { tell, settle, model, device } = await startSmall({});
  const binding = { businessType: CommandCategory.screen, businessId: MAIN, originId: PROJECT, positions: [3] };
  const keyPositions = [binding as KeyPositionBinding];
  model.setDeviceList([
    { ...device(A).baseInfo, mode: { ...device(A).baseInfo.mode, workMode: DeviceWorkMode.splicer } },
  ]);
  tell(Tag.setMiniBindingPosition, { [MINI]: { activeHabitConfig: { keyPositions } } });
  const { payload } = await settle();
  expect(payload.screens?.find(({ uid }) => uid === MAIN)?.index).toEqual([3]);
  expect(payload.funcs.map(({ state }) => state)).toEqual([1, 1]);
});

test('a slow one gets one request at a time, and then the newest state', async () => {
  const { manager, model, settle, webFetch, rename } = await startSmall();
  let answers: ((reply: unknown) => void)[] = [];
  const fetch = vi
    .mocked(webFetch.send)
    .mockClear()
    .mockImplementation(() => new Promise<never>((resolve) => answers.push(resolve as never)));
  const listNames = () =>
    fetch.mock.calls.flatMap(([, options]) => (options?.body as MiniPayload | undefined)?.screens?.[0]?.name ?? []);
  rename(MAIN, 'Slow');
  await settle();
  rename(MAIN, 'Skipped');
  await settle();
  expect(fetch).toHaveBeenCalledOnce();
  rename(MAIN, 'Newest');
  for (let count = 0; count < 6; count++) {
    for (const answer of answers) answer({ code: 0 });
    answers = [];
    await settle();
  }
  expect(listNames()).toEqual(['Slow', 'Newest']);

  // A key of its own does not mean that it has heard of what another console has changed.
  rename(MAIN, 'Renamed elsewhere');
  model.settingsAhead.propose({ enableSwap: 0 });
  manager.startDataChange(pressSmall());
  await settle();
  expect(listNames().at(-1)).toBe('Renamed elsewhere');
});
