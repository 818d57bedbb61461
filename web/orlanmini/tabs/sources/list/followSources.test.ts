/*
 * Sends commands to a simulated switcher, feeds the resulting reports into the page's store, and
 * compares the source list that comes of them with one described from a fresh read. Where the
 * simulator is not asked for a state, tests pass handmade reports to `hear` or change the store
 * directly. The store is shared between tests, so a test either starts with openPage, which fills
 * it from a new model, or builds a state of its own from the initial one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Report } from '../../../../../simulator/model/command';
import { toDeviceRecord } from '../../../../../simulator/model/state';
import { startModel } from '../../../../../tests/support/modelBench';
import type { Body, EndpointName } from '../../../../veskos/api/contract/index';
import { TakeDirection } from '../../../../veskos/foundation/enums/presets';
import { DeviceReportTag } from '../../../../veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../../../veskos/foundation/enums/source';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { CropSourceRecord } from '../../../../veskos/foundation/types/source';
import { formatMessage } from '../../../messages/lookup';
import { findSignalWindow, findSourceEchoParams } from '../../../sources/cards/describeSignal';
import type { GroupNode } from '../../../sources/model/records';
import { toSignalRecord, toSourceUnit } from '../../../sources/model/signalRecords';
import { listBackups, type SectionName } from '../switcher/readSections';
import { takeInReport } from '../switcher/switcherReports';
import { changeSection, type OriginDevice, type SwitcherSections, useSwitcherStore } from '../switcher/switcherStore';
import { describeSources } from './describeSources';
import { listEchoParams } from './echoParams';

const SN = 'SIM30006A';

// The stub returns a handle and drops the callback, so work put off to the next frame does not run
// in these tests.
beforeEach(() => void vi.stubGlobal('requestAnimationFrame', () => 1));

/** Opens a page that has read the switcher once, and has followed its reports since. */
function openPage() {
  const model = startModel();
  const { send, device } = model;
  // Takes the switcher's present state under the names of the store's sections. findDifferences
  // goes through these same keys, so a section left out here is not compared.
  const read = () => {
    const { screenList, layerList, interfaceList, inputSourceGroupList, ipCameraList, sourceBackup } = device(SN);
    return {
      screens: screenList,
      layers: layerList,
      interfaces: interfaceList,
      groups: inputSourceGroupList,
      cameras: ipCameraList,
      backups: listBackups(sourceBackup),
    } satisfies Partial<SwitcherSections>;
  };
  useSwitcherStore.setState({ ...read(), device: toDeviceRecord(device(SN)) as DeviceRecord, streams: [] });
  // Collects the sections that a report marks for reading again. Nothing here reads them or clears
  // the set, so a section once marked is excused by findDifferences for the rest of that page's
  // life.
  const reread = new Set<string>();
  let exchangeCount = 0;

  // By default this describes the live store. The list used for comparison passes a function that
  // lays a fresh read over the store instead. What `read` returns changes only with `show`.
  function openList(readState = useSwitcherStore.getState) {
    let shown: readonly GroupNode[] = [];
    // Reduces each group to its name, parent, members and nested groups, in that order. Ids and
    // order numbers are left out, so the sorting shows in the positions alone. As text, a group
    // comes before those inside it, which the patterns in the tests rely on.
    const listAll = (groups: readonly GroupNode[]): unknown[] =>
      groups.map(({ groupName, parentId, sourceList = [], children = [] }) => [
        ...[groupName, parentId, sourceList.map(({ name, state, crops }) => [name, state, crops?.length])],
        listAll(children),
      ]);
    return {
      show() {
        shown = describeSources(readState(), { formatMessage, locale: 'en-US' }).groups;
      },
      read: () => listAll(shown),
    };
  }
  const list = openList();
  list.show();

  // The list is described after each report and not just after the last, so the states in between
  // have to be describable too.
  function hear(reports: readonly Pick<Report, 'tag' | 'body'>[]): void {
    for (const { tag, body } of reports) {
      takeInReport(
        { tag, protocolHeader: { sn: SN }, protocolData: body },
        {
          // The store is asked at the time of the call, so each report builds on what the one
          // before it changed.
          read: (name) => useSwitcherStore.getState()[name],
          change: changeSection,
          // Changes of the device are dropped: the store keeps the record from openPage, and
          // findDifferences does not compare it.
          changeDevice() {},
          reread: (name) => reread.add(name),
          noteExchange: () => exchangeCount++,
          noteDeletion() {},
        },
      );
      list.show();
    }
  }
  return {
    ...model,
    hear,
    // Fails with the switcher's message if the command is refused. The reports are taken in before
    // this returns, so the next line can rely on both the model and the page.
    ask<Name extends EndpointName>(name: Name, body: Body<Name>): void {
      const { code, message, reports } = send(name, { sn: SN, body });
      expect(code, message).toBe(0);
      hear(reports);
    },
    /** Which parts of the page differ from the switcher, and were not marked to be read again. */
    findDifferences: () =>
      Object.entries(read()).flatMap(([name, value]) => {
        // The comparison as text heeds the order of records and of their keys, but ignores keys
        // whose value is undefined.
        const shown = useSwitcherStore.getState()[name as SectionName];
        return reread.has(name) || JSON.stringify(shown) === JSON.stringify(value) ? [] : name;
      }),
    list,
    /** Opens the list of a page that reads the switcher only now. */
    openList: () => openList(() => ({ ...useSwitcherStore.getState(), ...read() })),
    getExchangeCount: () => exchangeCount,
  };
}

test('the reports of groups and inputs keep the list as a new one would be', () => {
  const page = openPage();
  const input = { sourceId: 3, sourceType: LayerSourceType.input, zorder: 0 };
  // The switcher gives out the ids, so they are looked up by name at each use. A renamed group
  // must be looked up by its new name.
  const findGroup = (name: string) =>
    page.device(SN).inputSourceGroupList.find(({ groupName }) => groupName === name)?.groupId ?? 0;
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 50_000, heightRatio: 50_000 };

  page.ask('POST interface/group', { groupName: 'Outer', sourceList: [input] });
  page.ask('POST interface/group', { groupName: 'Inner', parentId: findGroup('Outer'), sourceList: [input] });
  page.ask('POST interface/crop-source', { name: 'Slides', crop, cropIdObj: { sourceId: 3 } });
  // The last crop listed at input 3 is taken as the one just made.
  const { cropId = 0 } =
    page
      .device(SN)
      .interfaceList.find(({ interfaceId }) => interfaceId === 3)
      ?.crops.at(-1) ?? {};
  // Renames the group and puts the crop before the input in one request, so name, members and
  // their order change together.
  page.ask('PUT interface/group', {
    groupId: findGroup('Inner'),
    groupName: 'Innermost',
    sourceList: [
      { sourceId: cropId, sourceType: LayerSourceType.crop, zorder: 0 },
      { ...input, zorder: 1 },
    ],
  });
  page.ask('PUT interface/general', [{ interfaceId: 3, general: { name: 'Laptop' } }]);
  // Moved out of Outer, so that it no longer stands inside the group that is deleted further down.
  page.ask('PUT interface/group', { groupId: findGroup('Innermost'), parentId: -1 });
  // The first check compares what the list shows, the second the stored records, including fields
  // that the list leaves out.
  const expectSame = () => {
    const fresh = page.openList();
    fresh.show();
    expect(page.list.read()).toEqual(fresh.read());
    expect(page.findDifferences()).toEqual([]);
  };
  expectSame();
  // Two lists that both lack the group would be equal as well, so its presence is checked by
  // itself.
  expect(JSON.stringify(page.list.read())).toContain('Innermost');

  // Innermost has this crop as a member, so the deletion concerns the group's members as well as
  // the crops of input 3.
  page.ask('DELETE interface/crop-source', { cropId });
  page.ask('DELETE interface/group', { groupId: findGroup('Outer') });
  expectSame();
});

test('groups that are moved or sorted anew stand as they would in a new list', () => {
  const page = openPage();
  const make = (groupName: string, parentId?: number) => {
    page.ask('POST interface/group', { groupName, parentId, sourceList: [{ sourceId: 3 }] });
    return page.device(SN).inputSourceGroupList.at(-1)?.groupId ?? 0;
  };
  const [first, second] = [make('First'), make('Second')];
  // Both start inside First, and the steps below take them out one after the other.
  const [left, right] = [make('Left', first), make('Right', first)];
  const expectSame = () => {
    const fresh = page.openList();
    fresh.show();
    expect(page.list.read()).toEqual(fresh.read());
  };
  page.ask('PUT interface/group', { groupId: second, order: 0 });
  expectSame();
  page.ask('PUT interface/group', { groupId: right, order: 1 });
  expectSame();
  // First goes into Second with Right and Left inside it, and comes out again before the lists are
  // compared.
  page.ask('PUT interface/group', { groupId: first, parentId: second });
  page.ask('PUT interface/group', { groupId: first, parentId: -1 });
  expectSame();
  // One request moves Left out of First to the front and sends Second to the back.
  page.ask('PUT interface/group', [
    { groupId: left, parentId: -1, order: 0 },
    { groupId: second, order: 50 },
  ]);
  expectSame();
  // Right still stands inside First and so follows it in the text. Had Left stayed inside First,
  // its name would come after First and the pattern would fail.
  expect(JSON.stringify(page.list.read())).toMatch(/Left.*First.*Right.*Second/);

  // A group can leave another one without passing any group on its way.
  page.ask('PUT interface/group', { groupId: right, parentId: -1 });
  expectSame();
});

test('a group that is reported inside itself stays in the list', () => {
  const { list, hear } = openPage();
  // Group 901 names 902 as its parent and 902 names 901. From 901, findSoundParent goes to 902 and
  // back to 901, which it has passed, so it gives the top level. The same happens from 902.
  const groups = [1, 2].map((id) => ({
    groupId: 900 + id,
    groupName: `Ring ${id}`,
    parentId: 903 - id,
    order: 0,
    sourceList: [],
  }));
  hear([{ tag: DeviceReportTag.sourceGroupCreateTag, body: groups }]);
  // Both have order 0, and the sort is stable, so they keep the order in which they are stored.
  expect(JSON.stringify(list.read())).toMatch(/Ring 1.*Ring 2/);
});

test('a group whose parent is not reported stands at the top', () => {
  const { list, hear } = openPage();
  const lost = { groupId: 901, groupName: 'Lost', parentId: 77_777, order: 0, sourceList: [] };
  hear([{ tag: DeviceReportTag.sourceGroupCreateTag, body: [lost] }]);
  // The parent shown is -1 and not the reported 77777, since findSoundParent replaces one that it
  // cannot find.
  expect(list.read()).toContainEqual(['Lost', -1, [], []]);
});

test('a group that is deleted takes the groups inside it along, also those that the report leaves out', () => {
  const { list, hear } = openPage();
  const before = list.read();
  // Makes a chain: 901 at the top, 902 inside 901, and 903 inside 902.
  const groups = ['Outer', 'Inner', 'Innermost'].map((groupName, at) => ({
    groupId: 901 + at,
    groupName,
    parentId: at === 0 ? -1 : 900 + at,
    order: 50 + at,
    sourceList: [],
  }));
  hear([{ tag: DeviceReportTag.sourceGroupCreateTag, body: groups }]);
  expect(JSON.stringify(list.read())).toMatch(/Outer.*Inner.*Innermost/);
  // Only 901 is named. If 902 stayed in the store, its missing parent would bring it to the top of
  // the list, with 903 inside, and the comparison with the earlier list would fail.
  hear([{ tag: DeviceReportTag.sourceGroupDeleteTag, body: [{ groupId: 901 }] }]);
  expect(list.read()).toEqual(before);
});

test('a crop that does not name its input folds out below the input that lists it', () => {
  openPage();
  const crop = { cropId: 900, name: 'Notes', cropIdObj: { sourceId: 0 } } as CropSourceRecord;
  // Input 3 is replaced by a new object rather than altered, because describeSources remembers
  // sources by their record and would give the old one again.
  changeSection('interfaces', (old) =>
    old.map((input) => (input.interfaceId === 3 ? { ...input, crops: [crop] } : input)),
  );
  const { sources } = describeSources(useSwitcherStore.getState(), { formatMessage, locale: 'en-US' });
  // A missing source fails the test here, instead of passing undefined on.
  const units = [toSourceUnit(sources.get('3-2') ?? expect.unreachable())];
  expect(units.map(({ crops }) => crops.map(({ general }) => general.name))).toEqual([['Notes']]);
});

test('an input that another device shares has the picture of that device alone', () => {
  const { send, device } = startModel();
  const [input, owner] = [3, 'SIM30006B'];
  expect(send('PUT interface/link-share', { sn: owner, body: [{ interfaceId: input, sn: SN }] }).code).toBe(0);
  const { interfaceList, baseInfo } = device(owner);
  const streams = send('GET node/echo-status', { sn: owner }).data.list;
  const own = { device: { ...baseInfo } as DeviceRecord, interfaces: interfaceList, streams };
  // Has the same inputs and streams as the owner and differs only in serial number and MAC
  // address, so the number of the input cannot tell the two apart.
  const other = { ...own, device: { ...own.device, sn: 'OTHER', mac: '00:00:00:00:00:01' } };

  function findPicture(origins: readonly OriginDevice[]) {
    // Starts from the initial state, so nothing that earlier tests left in the store plays a part.
    const state = { ...useSwitcherStore.getInitialState(), origins, interfaces: device(SN).interfaceList };
    state.device = toDeviceRecord(device(SN)) as DeviceRecord;
    const { sources } = describeSources(state, { formatMessage, locale: 'en-US' });
    // The shared input is found by the number it has on its owner, as recorded in its link data,
    // not by its own number here.
    const shared = [...sources.values()].find(({ linkInfo }) => linkInfo?.sourceInfo?.sourceId === input);
    const signal = toSignalRecord(shared ?? expect.unreachable());
    const params = findSourceEchoParams(signal, listEchoParams(state));
    return findSignalWindow(signal, params) && params?.sn;
  }
  // The second case lists the other device first, so taking the first device that has an input 3
  // would give the wrong picture.
  expect([findPicture([own]), findPicture([other, own])]).toEqual([owner, owner]);
  // While that device is not there, no other one stands in for it.
  expect([findPicture([other]), findPicture([])]).toEqual([undefined, undefined]);
});

test('the reports of layers keep the previews like the switcher, and a take is told as an exchange', () => {
  const page = openPage();
  const screenGuid = page.device(SN).screenList[0]?.guid ?? '';
  const layer = page.device(SN).layerList.find(({ layerIdObj }) => layerIdObj.sceneType === 4 && layerIdObj.type === 2);
  const layerId = layer?.layerId ?? 0;
  page.ask('PUT layers/window', [{ layerId, window: { x: 64, y: 32, width: 640, height: 360 } }]);
  page.ask('PUT layers/source', [{ layerId, source: { general: { sourceId: 4, sourceType: 2 } } }]);
  page.ask('PUT layers/lock', [{ layerId, isLock: 1 }]);
  expect(page.findDifferences()).toEqual([]);
  // No exchange has been told so far, so the count after the cut below comes from the cut alone.
  expect(page.getExchangeCount()).toBe(0);

  page.ask('POST vexhub/screen/cut', [{ screenGuid, direction: TakeDirection.PVW2PGM }]);
  expect(page.getExchangeCount()).toBeGreaterThan(0);
});
