/*
 * Drives the source requests through a simulated model and checks the replies, the reports and the
 * state left behind. Each test starts its own model, so ids and lists do not leak from one to the
 * next. Many expectations build on what startModel already contains, such as a first group, some
 * crops and a live background with serial 1. Expected reports are matched as whole arrays, so
 * their number and order count too.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType, LiveBkgType, SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import type { DeviceState } from '../state';
import { greetWithLiveBkgs } from './liveBackgrounds';
import { getInterface, listCrops } from './lookups';

const A = 'SIM30006A';
const B = 'SIM30006B';
const { input, crop: cropType } = LayerSourceType;

const CROP = { xRatio: 0, yRatio: 0, widthRatio: 50_000, heightRatio: 50_000 };

/**
 * The source stands twice in an entry, at the top and under primary, and both must name the same
 * id and type.
 */
const source = (id: number, type: LayerSourceType, outputId: number) => ({
  id,
  type,
  outputId,
  primary: { sourceId: id, sourceType: type },
});

/**
 * Serial 2 is free in a new model, and input 1 on output 102 is accepted. The refusal cases
 * further down each spoil one of these fields.
 */
const BACKGROUND = {
  serial: 2,
  screenGuid: `${A}-2`,
  type: LiveBkgType.interface,
  name: 'Walk-in',
  isUsed: 0 as const,
  sourceList: [source(1, input, 102)],
};

/**
 * Collects the ids of crops that layers show. Layers with another kind of source add nothing, as
 * flatMap drops the empty arrays.
 */
const listShownCrops = ({ layerList }: DeviceState) =>
  layerList.flatMap(({ source: { general } }) => (general.sourceType === cropType ? [general.sourceId] : []));

test('a crop is made and renamed, and the id of a deleted one is not given out again', () => {
  const { send, device } = startModel();
  const create = (name: string, crop = CROP) =>
    send('POST interface/crop-source', { sn: A, body: { name, crop, cropIdObj: { sourceId: 3 } } });
  // Reads the state anew on each call, and relies on new crops being added at the end.
  const newestId = () => getInterface(device(A), 3).crops.at(-1)?.cropId ?? 0;

  // The argument of toMatchObject is evaluated after the request has run, so newestId already
  // gives the id of the new crop.
  expect(create('Slides').reports).toMatchObject([
    { tag: Tag.interfaceCropTag, body: [{ cropId: newestId(), crop: CROP }] },
  ]);
  expect(create('Slides').message).toBe('name Slides already exist');
  // A crop that starts at 60,000 and is 50,000 wide would end at 110,000, past the edge of the
  // picture.
  expect(create('Edge', { ...CROP, xRatio: 60_000 }).message).toContain('outside');

  const cropId = newestId();
  const { reports } = send('PUT interface/crop-source', { sn: A, body: { cropId, name: 'Notes' } });
  // Only the name was sent, so the crop area and its source must come back unchanged.
  expect(reports).toMatchObject([{ body: [{ cropId, name: 'Notes', crop: CROP, cropIdObj: { sourceId: 3 } }] }]);
  send('DELETE interface/crop-source', { sn: A, body: { cropId } });
  create('Notes');
  // The name Notes is free again after the deletion, but the id is not: the new crop must get a
  // higher one.
  expect(newestId()).toBeGreaterThan(cropId);
});

test('a deleted crop leaves the layers, groups and live backgrounds that held it', () => {
  const { send, device } = startModel();
  const cropId = listCrops(device(A))[0]?.cropId ?? 0;
  const layerId = device(A).layerList.find(({ source }) => source.general.sourceType === input)?.layerId ?? 0;
  // The next three requests put the same crop in a layer, a group and a live background, so that a
  // single deletion has to clear all of them.
  send('PUT layers/source', {
    sn: A,
    body: [{ layerId, source: { general: { sourceId: cropId, sourceType: cropType } } }],
  });
  send('POST interface/group', {
    sn: A,
    body: { groupName: 'Mixed', sourceList: [{ sourceId: cropId, sourceType: cropType }, { sourceId: 1 }] },
  });
  send('POST interface/live-bkg/create', {
    sn: A,
    body: { ...BACKGROUND, sourceList: [source(cropId, cropType, 102)] },
  });

  // The holders stay and lose only the crop: the group keeps input 1, and the live background
  // remains with an empty list.
  expect(send('DELETE interface/crop-source', { sn: A, body: { cropId } }).reports).toMatchObject([
    { tag: Tag.interfaceCropDeleteTag, body: [{ cropId }] },
    { tag: Tag.layerSourceTag },
    { tag: Tag.layerResourceTag },
    { tag: Tag.screenResourceTag },
    { tag: Tag.sourceGroupEditTag, body: [{ groupName: 'Mixed', sourceList: [{ sourceId: 1 }] }] },
    { tag: Tag.liveBkgEditTag, body: [{ name: 'Walk-in', sourceList: [] }] },
  ]);
  expect(listShownCrops(device(A))).not.toContain(cropId);
  // Both devices are counted to show that the deletion on A leaves the crops of B alone.
  expect([A, B].map((sn) => listCrops(device(sn)).length)).toEqual([2, 3]);
});

test('groups nest without circles, and go with the group around them', () => {
  const { send } = startModel();
  const list = () => send('GET interface/group', { sn: A }).data.sourceGroupList ?? [];
  // The new model already has one group, which serves as the outer one. The group created next
  // follows it in the list.
  const outer = list()[0]?.groupId ?? 0;
  send('POST interface/group', { sn: A, body: { groupName: 'Handheld', parentId: outer } });
  const inner = list()[1]?.groupId ?? 0;

  // Going up from outer leads to inner and back to outer, which closes the circle.
  expect(send('PUT interface/group', { sn: A, body: { groupId: outer, parentId: inner } }).message).toContain('itself');
  // changeSourceGroups writes before it checks, so this rename succeeds only if the refused move
  // has been undone. Otherwise inner would still lie in a circle.
  expect(send('PUT interface/group', { sn: A, body: [{ groupId: inner, groupName: 'Roving' }] }).reports).toMatchObject(
    [{ tag: Tag.sourceGroupEditTag, body: [{ groupName: 'Roving', parentId: outer }] }],
  );
  // Only outer is named, but the report lists inner too, after the group that contains it.
  expect(send('DELETE interface/group', { sn: A, body: { groupId: outer } }).reports).toMatchObject([
    { tag: Tag.sourceGroupDeleteTag, body: [{ groupId: outer }, { groupId: inner }] },
  ]);
  expect(list()).toEqual([]);
});

test('only siblings need names that differ', () => {
  const { send, device } = startModel();
  // The cast lets one helper send both kinds of request with partial bodies, so the compiler does
  // not check the fields given here.
  const takes = (request: 'POST interface/group' | 'PUT interface/group', body: object) =>
    send(request, { sn: A, body: body as { groupName: string; groupId: number } }).code === ReplyCode.success;
  expect(takes('POST interface/group', { groupName: 'Hall' })).toBe(true);
  const { groupId: hall } = device(A).inputSourceGroupList.at(-1) ?? {};
  expect(takes('POST interface/group', { groupName: 'Hall' })).toBe(false);
  // The same name is accepted one level down, because the siblings there are other groups.
  expect(takes('POST interface/group', { groupName: 'Hall', parentId: hall })).toBe(true);
  const { groupId: inner } = device(A).inputSourceGroupList.at(-1) ?? {};
  // The move itself would be fine, but at the top level inner would meet the first Hall. Names are
  // therefore checked on a move, not just on a rename.
  expect(takes('PUT interface/group', { groupId: inner, parentId: -1 })).toBe(false);
});

test('a live background is made, changed, renamed and deleted, and a console that connects is told the list', () => {
  const { send, service } = startModel();
  // Builds the greeting afresh from the current state, as for a console that connects at that
  // moment.
  const greeting = () => greetWithLiveBkgs(service.state).find(({ header }) => header.sn === A)?.body;
  const created = send('POST interface/live-bkg/create', { sn: A, body: BACKGROUND });
  expect(created.data.list).toMatchObject([{ serial: 1 }, BACKGROUND]);
  const id = created.data.list[1]?.id ?? 0;

  const sourceList = [source(2, input, 102)];
  const updated = send('POST interface/live-bkg/update', { sn: A, body: [{ ...BACKGROUND, id, sourceList }] });
  const renamed = send('POST interface/live-bkg/general', { sn: A, body: [{ id, general: { name: 'Break' } }] });
  // The update replaced the sources and the later rename touched only the name, so the greeting
  // must show both changes together.
  expect(greeting()).toMatchObject([{ serial: 1 }, { id, name: 'Break', sourceList }]);

  const deleted = send('DELETE interface/live-bkg', { sn: A, body: [{ id }] });
  // Four requests must give exactly four reports in this order, each about the same id.
  expect([created, updated, renamed, deleted].flatMap(({ reports }) => reports)).toMatchObject(
    [Tag.liveBkgCreateTag, Tag.liveBkgEditTag, Tag.liveBkgRenameTag, Tag.liveBkgDeleteTag].map((tag) => ({
      tag,
      body: [{ id }],
    })),
  );
  expect(greeting()).toHaveLength(1);
});

// Each case changes one field of a valid background. Serial 1 is taken by the background of the
// new model, and serial 5 is refused for its slot as well. Input 1 on output 101 and the unknown
// source 77 share one code. test.for hands over the tuple as a single argument, hence the
// destructuring.
test.for([
  [{ name: 'Ambient loop' }, ReplyCode.badParameter, /name\s+.*\s+already\s+exist/],
  [{ serial: 1 }, ReplyCode.badParameter, /slot/],
  [{ serial: 5 }, ReplyCode.badParameter, /slot/],
  [{ sourceList: [source(1, input, 101)] }, ReplyCode.LIVE_BKG_RESOURCE, /missing/],
  [{ sourceList: [source(77, input, 102)] }, ReplyCode.LIVE_BKG_RESOURCE, /missing/],
] as const)('a live background with %j is refused', ([change, code, message]) => {
  const body = { ...BACKGROUND, ...change } as typeof BACKGROUND;
  const reply = startModel().send('POST interface/live-bkg/create', { sn: A, body });
  // The empty list shows that a refused request reports nothing.
  expect(reply).toMatchObject({ code, message: expect.stringMatching(message), reports: [] });
});

test.for([A, B])('a shared input appears once on the other device, and goes when %s asks', (asker) => {
  const { send, device } = startModel();
  const listLinked = () => device(B).interfaceList.filter(({ linkInfo }) => linkInfo.isLink === SourceLinkMode.link);
  const share = () => send('PUT interface/link-share', { sn: A, body: [{ interfaceId: 3, sn: B }] });
  // Shares once before the checked call, so that the second request meets an input that is already
  // shared and must not add another copy.
  share();
  expect(share().reports[0]).toMatchObject({ tag: Tag.linkSharingOnTag, body: { shareIds: [{ shareId: 3 }] } });
  expect(listLinked()).toMatchObject([{ sn: B, linkInfo: { sourceInfo: { identify: '00:00:11', sourceId: 3 } } }]);

  const linkedId = listLinked()[0]?.interfaceId ?? 0;
  // A names its own input 3, while B knows the input only by the id of its linked copy. Both
  // requests must have the same result.
  const body = [{ interfaceId: asker === A ? 3 : linkedId }];
  expect(send('DELETE interface/link-share', { sn: asker, body }).reports).toMatchObject([
    { tag: Tag.linkSharingOffTag, header: { sn: A } },
    { tag: Tag.deleteLinkSourceTag, header: { sn: B }, body: { list: [linkedId] } },
    { tag: Tag.videoEchoLayoutTag, header: { sn: B } },
    { tag: Tag.videoEchoStatusTag, header: { sn: B } },
  ]);
  // The copy is gone from B, and the original on A no longer counts as shared.
  expect([listLinked(), getInterface(device(A), 3).linkInfo.shared]).toEqual([[], 0]);
});

test('connectors that share their bandwidth are one group, led by the one that is no copy', () => {
  const { list } = startModel().send('GET interface/group', { sn: 'SIM30006M' }).data;
  // Connectors that stand alone also form groups, of one, and are left out here.
  const shared = list.filter(({ connectors }) => connectors.length > 1);
  expect(shared.map(({ mainInterfaceId, connectors }) => [mainInterfaceId, connectors])).toEqual([
    [
      53,
      [
        { slot: 5, connector: 2 },
        { slot: 5, connector: 3 },
      ],
    ],
    [
      111,
      [
        { slot: 7, connector: 2 },
        { slot: 7, connector: 3 },
      ],
    ],
    [
      161,
      [
        { slot: 9, connector: 0 },
        { slot: 9, connector: 1 },
      ],
    ],
  ]);
  // Interface 112 must not appear as the leader of a group of its own.
  expect(list.some(({ mainInterfaceId }) => mainInterfaceId === 112)).toBe(false);
});

test('a merged source keeps its cells, and goes when it is left without any', () => {
  const { send, device } = startModel();
  const sn = 'SIM30006M';
  const cell = (interfaceId: number, x: number) => ({
    interfaceId,
    position: { x, y: 0, width: 1920, height: 1080 },
  });
  // The mosaicId stays the same in every call, so later calls act on the source that the first one
  // made.
  const merge = (sources: ReturnType<typeof cell>[]) =>
    send('PUT interface/mosaic-source', { sn, body: { mosaicId: 1, name: 'Panorama', sources } });
  const find = () => device(sn).interfaceList.find(({ general }) => general.name === 'Panorama');
  merge([cell(53, 0), cell(54, 1920)]);
  // Two cells of 1920 side by side give a width of 3840, and the height stays 1080.
  expect(find()).toMatchObject({
    actualThumbTiming: { width: 3840, height: 1080 },
    mosaicSourceList: [{ id: 53 }, { id: 54, pos: { x: 1920 } }],
  });
  // Interface 53 is named twice, and an interface may fill one cell only.
  expect(merge([cell(53, 0), cell(53, 1920)]).message).toContain('one part only');
  merge([]);
  expect(find()).toBeUndefined();
});
