/*
 * Runs requests and outside events against a simulated model and checks the answer, the reports
 * and what can be read afterwards. Two tables cover the plain cases, one row per request: SETTERS
 * for changes that must be reported and read back, REFUSALS for requests that must leave no trace.
 * The single tests below them follow effects that reach beyond one request, such as cabling,
 * projects, cards and the network port. There, send plays the console, cause plays an event from
 * outside, and device gives a direct look at the record.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import type { EndpointName } from '../../../web/veskos/api/contract/index';
import { SubcardOnlineState } from '../../../web/veskos/foundation/enums/cards';
import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import type { DeviceRecord } from '../../../web/veskos/foundation/types/device';

/**
 * A and B are of one model and BOX is of another. The Link group tests depend on this, since a
 * group of different models is refused.
 */
const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];
/**
 * Spread into request bodies, because a card is addressed by its slot together with its model.
 */
const BOX_CARD = { slotId: 100, modelId: 25116 };
/**
 * The model has to fit the slot: a row in REFUSALS overrides it with 1 and expects that no such
 * card is found.
 */
const MVR_CARD = { slotId: 10, modelId: 31559 };
const RECORD = 'GET node/list-detail';

type Model = ReturnType<typeof startModel>;

/** Sends any request, for tables whose rows name different endpoints. */
const sendAny = (model: Model, name: EndpointName, request: object) => model.send(name, request as never);
const readRecord = (model: Model, sn: string) => model.send(RECORD, { sn }).data as DeviceRecord;

// biome-ignore format: one setter to a line
const SETTERS: [EndpointName, sn: string, body: unknown, Tag[], read: EndpointName, expected: object, query?: object][] = [
  ['PUT node/beacon', A, { enable: 1 }, [Tag.deviceBaseInfoTag], RECORD, { deviceBeacon: 1, location: 0 }],
  ['POST vexhub/node/beacon', B, { enable: true, snList: [A, B] }, [Tag.deviceBaseInfoTag, Tag.deviceBaseInfoTag], RECORD, { deviceBeacon: 1 }],
  ['PUT node/interface-location', A, { enable: 1 }, [Tag.deviceBaseInfoTag], RECORD, { location: 1 }],
  ['POST node/bit/rate', BOX, { bitRate: 10 }, [Tag.bitRateTag], RECORD, { bitRate: 10 }],
  ['POST node/topology/route-mode', BOX, { routeMode: 1 }, [Tag.deviceBaseInfoTag], RECORD, { senderCapacityInfo: { topologyRouteMode: 1 } }],
  ['POST node/fec', BOX, { ...BOX_CARD, fecEnable: 1 }, [Tag.subcardFecTag], RECORD, { subcards: [{ fecEnable: 1 }] }],
  ['PUT node/ptp', BOX, { ...BOX_CARD, groupId: 0, syncEnable: 1, region: 5 }, [Tag.subcardPtpTag], RECORD, { subcards: [{ ptpInfo: [{ region: 5, syncStatus: 2 }] }] }],
  ['PUT node/sender-fiber/mode', BOX, { fiberPortId: 2, workMode: 2 }, [Tag.interfaceTag, Tag.deviceBaseInfoTag], RECORD, { fibers: [0, 2, 0, 0].map((workMode) => ({ workMode })) }],
  ['POST node/nmos', BOX, { ...BOX_CARD, controlInterface: 1, registerMode: 1 }, [Tag.subcardNmosTag], RECORD, { subcards: [{ nmos: { registerMode: 1 } }] }],
  ['PUT node/subcard/mode', A, { list: [{ ...MVR_CARD, mode: 2 }] }, [Tag.subcardStatusTag, Tag.subcardTag, Tag.interfaceTag], 'GET node/subcard/mode', [{ slotId: 10, mode: 2 }], { startSlotId: 10, endSlotId: 10 }],
  ['POST node/vpu/resource', A, { relations: [{ slotId: 6, mode: 1, relatedSlotId: 9 }] }, [Tag.vpuRelationTag], 'GET node/vpu/resource', { relations: [{ relatedSlotId: 9, valid: 1 }] }],
  ['POST node/one-ctrl-multiple/sync-source', A, { list: [{ interfaceId: 1, modelId: 30006 }] }, [Tag.uniformControlTag], 'GET node/one-ctrl-multiple/sync-source', { list: [{ interfaceId: 1 }] }],
  ['PUT node/standby-mode', A, { enable: 1 }, [Tag.BLOCK_STATUS_TAG, Tag.blockStateInfoTag, Tag.deviceBaseInfoTag], 'GET node/status', { status: 35 }],
  ['PUT device/serial-com', A, { baudRate: 19200, dataBits: 8, parity: 0, stopBits: 1 }, [Tag.serialPortTag], 'GET device/serial-com', { baudRate: 19200, waitTime: 200 }],
  ['POST node/fan/mode', A, { mode: 1 }, [], 'GET node/fan/mode', { mode: 1 }],
  ['PUT node/login-control', A, { mode: 1, status: 1 }, [], 'GET node/security-info', { securityInfo: { deviceUseMode: 1 } }],
  ['PUT node/clock', A, { time: { timestamp: 1000 } }, [], 'GET node/clock', { time: { timestamp: 1025 } }],
  ['POST node/mvr/mode', A, { ...MVR_CARD, mode: 1 }, [Tag.subcardTag, Tag.interfaceTag], 'GET node/mvr/card', { mode: 1 }, MVR_CARD],
  ['POST node/dante-mode', A, { interfaceId: 301, danteMode: 1 }, [], 'GET node/dante', [{ danteMode: 1 }], { interfaceId: '301' }],
  ['PUT node/backup/screen', A, { screens: [{ screenId: 2, slave: { sn: B, screenId: 2 } }] }, [Tag.deviceBaseInfoTag], 'GET node/backup/screen', [{ slave: { sn: B } }]],
  ['POST device/central-cmd', BOX, { name: 'Lights', type: 1, cmd: '0A ff' }, [Tag.serialCommandCreateTag], 'GET device/central-cmd', [{ id: 1, cmd: '0A ff' }]],
  ['DELETE device/central-cmd', A, { ids: [1] }, [Tag.serialCommandDeleteTag], 'GET device/central-cmd', [{ id: 2 }]],
  ['PUT vexhub/project/union-switch', B, { projectId: 'PRJ1', advanceCtrl: [{ modelId: 30006, enable: 1, masterDevice: A }] }, Array(4).fill(Tag.uniformControlTag), 'GET node/one-ctrl-multiple/config', [{ advanceCtrl: [{ enable: 1, master: A }] }]],
];

test.for(SETTERS)('%s is reported and read back', ([name, sn, body, tags, read, expected, query]) => {
  // Each row starts its own model, so the rows do not see one another's changes and may stand in
  // any order.
  const model = startModel();
  const { code, reports } = sendAny(model, name, { sn, body });
  // The tags are compared exactly, in number and order. A handler that gains, loses or reorders a
  // report fails here until its row is adapted.
  expect([code, reports.map(({ tag }) => tag)]).toEqual([0, tags]);
  // The expected object names only the fields that matter, but arrays must still agree in length.
  // After command 1 is deleted, [{ id: 2 }] therefore also proves that exactly one command is
  // left.
  expect(sendAny(model, read, { sn, query }).data).toMatchObject(expected);
});

// biome-ignore format: one refusal to a line
const REFUSALS: [EndpointName, body: unknown, message: string][] = [
  ['POST node/fec', { slotId: 0, modelId: 30976, fecEnable: 1 }, 'carries no IP streams'],
  ['POST node/mvr/mode', { ...MVR_CARD, modelId: 1, mode: 1 }, 'no such card'],
  ['POST device/central-cmd', { name: 'Wrong', type: 1, cmd: '0x0A' }, 'not hexadecimal'],
  ['DELETE device/central-cmd', { ids: [1, 99] }, 'no command 99'],
  ['PUT node/genlock', { genlock: { type: 4, interfaceId: 101 } }, 'is no input'],
  ['PUT node/subcard/connector-copy', [{ interfaceId: 101, copyInterfaceId: 102, enable: 1 }], 'in use'],
  ['POST node/vpu/resource', { relations: [{ slotId: 6, mode: 1, relatedSlotId: 0 }] }, 'no output card in slot 0'],
  ['PUT node/link/group', { linkId: 'L', name: 'Pair', list: [{ sn: A }, { sn: BOX }] }, 'different models'],
  ['PUT vexhub/project', { identify: '', name: 'Foyer', snList: [] }, 'already exist'],
  ['PUT vexhub/project', { identify: '', name: 'Half', snList: [B] }, 'must stay in one project'],
];

test.for(REFUSALS)('%s refuses %j', ([name, body, message]) => {
  const model = startModel();
  // Keeps a reference, not a copy, for the comparison by identity at the end.
  const before = model.service.state;
  // The reports must be empty as well, or the console would hear of a change that was then
  // refused.
  expect(sendAny(model, name, { sn: A, body })).toMatchObject({
    message: expect.stringContaining(message),
    reports: [],
  });
  // toBe asks for the same object, so even a state with equal content fails. This matters for rows
  // such as the deletion of ids 1 and 99, where the first id exists and only the second is
  // unknown.
  expect(model.service.state).toBe(before);
});

test('a card lists the interfaces of its slot as they are now', () => {
  const model = startModel();
  // Only the card is pulled out here; the change of its connectors has to follow from that.
  model.cause(A, 'card', { slotId: 1, online: SubcardOnlineState.pullOut });
  const [first, second] = readRecord(model, A).subcards;
  // The index counts from 0 within the card, while interface ids run on across cards: the first
  // card has 1 and 2, the second 3 and 4.
  expect(first?.connectors).toMatchObject([0, 1].map((index) => ({ interfaceId: index + 1, index, state: 1 })));
  // The neighbouring card must stay online with its connectors in state 0, so the event may not
  // spread beyond its slot.
  expect(second).toMatchObject({ online: 0, connectors: [3, 4].map((interfaceId) => ({ interfaceId, state: 0 })) });
});

test('a new project takes its devices out of their old one', () => {
  const { send } = startModel();
  const { data, reports } = send('PUT vexhub/project', { body: { identify: '', name: 'Bar', snList: [BOX] } });
  // The single report comes from the device that moved and carries the same project as the answer.
  expect(reports).toMatchObject([{ header: { sn: BOX }, body: { projectInfo: data } }]);
  const { list } = send('GET vexhub/project').data;
  // Filters for every project that lists the device. If it had stayed in its old project too, two
  // entries would come back and the comparison would fail.
  expect(list.filter(({ snList }) => snList.includes(BOX))).toEqual([{ ...data, name: 'Bar', snList: [BOX] }]);
});

test('a device that another controller holds cannot be taken', () => {
  const { send, cause } = startModel();
  // Asks for the lock and then reads it. The elements of the array are evaluated in order, so the
  // second one shows the state after the attempt.
  const take = () => [send('POST node/lock', { sn: A, body: { lock: 1 } }).code, send('GET node/lock', { sn: A }).data];
  expect(take()).toEqual([0, { status: 0 }]);
  cause(A, 'otherController', { holdsDevice: 1 });
  // The attempt must fail and also leave the lock as it was, so the status is read again after the
  // refusal.
  expect(take()).toEqual([8210, { status: 1 }]);
});

test('the genlock is locked only while its reference is there', () => {
  const { send, cause } = startModel();
  // Choosing the source gives two reports in this order, first the setting and then whether the
  // device is locked to it.
  expect(send('PUT node/genlock', { sn: A, body: { genlock: { type: 3 } } }).reports).toMatchObject([
    { tag: Tag.genlockTag, body: { genlock: { type: 3, frame: 6000 } } },
    { tag: Tag.genlockStatusTag, body: { genlockStatus: 1 } },
  ]);
  // A frame of 0 takes the reference away. Only the last report is checked, because the event may
  // send others before it.
  expect(cause(A, 'genlockInput', { frame: 0 }).at(-1)?.body).toEqual({ genlockStatus: 0 });
});

test('a Link group lives on all its members, and ends on all', () => {
  const model = startModel();
  const body = { linkId: 'L1', name: 'Stage', list: [{ sn: A }, { sn: B }] };
  // The request goes to one device, but the report has to list both members.
  expect(model.send('PUT node/link/group', { sn: A, body }).reports[0]?.body).toMatchObject([{ sn: A }, { sn: B }]);
  expect(readRecord(model, B).linkInfo).toMatchObject({ linkId: 'L1', mode: 1, groupInfo: { linkName: 'Stage' } });
  // Deleted through B and checked on A, so the test fails if only the addressed device drops the
  // group.
  model.send('DELETE node/link/group', { sn: B, body: { linkId: 'L1' } });
  expect(readRecord(model, A).linkInfo).toBeUndefined();
});

test('a device tells behind which one it is cabled, whatever Link groups there are', () => {
  const { cause, send } = startModel();
  const previousDeviceIps = ['127.0.0.11'];
  // The event names the device in front by its serial number, while the report gives that device's
  // address.
  expect(cause(B, 'cascade', { previousSn: A, ptpStatus: 1 })).toMatchObject([
    { tag: Tag.deviceLinkRelationTag, body: [{ sn: B, ptpStatus: 1, previousDeviceIps }] },
  ]);
  // A function, because the status has to be read afresh after each event.
  const read = () => send('GET node/link/status', { sn: A }).data;
  expect(read()).toMatchObject([{ sn: A, linkOutStatus: 0, nextDeviceIps: ['127.0.0.12'] }]);
  // The same cable without ptpStatus: linkOutStatus of the device in front goes from 0 to 1,
  // although the event concerns the one behind it.
  cause(B, 'cascade', { previousSn: A });
  expect(read()).toMatchObject([{ linkOutStatus: 1 }]);
  // A null unplugs the cable, and the device in front must then forget its follower.
  cause(B, 'cascade', { previousSn: null });
  expect(read()).toMatchObject([{ nextDeviceIps: [] }]);
});

test('where nobody chooses the primary device, the head of the cascade leads', () => {
  const { cause, send } = startModel();
  const [first, second] = ['SIM28943P', 'SIM28943Q'];
  const readMaster = () => send('GET node/one-ctrl-multiple/config', { sn: second }).data[0]?.advanceCtrl[0]?.master;
  // Without any cable there is no head to find, so the primary device is an empty string.
  expect(readMaster()).toBe('');
  expect(cause(second, 'cascade', { previousSn: first }).map(({ tag }) => tag)).toContain(Tag.uniformControlTag);
  expect(readMaster()).toBe(first);
  // Now the former head is fed by another device. The search goes on from the first to A, which
  // becomes the head although it is of a different model.
  cause(first, 'cascade', { previousSn: A });
  expect(readMaster()).toBe(A);
  const advanceCtrl = [{ modelId: 28943, enable: 1, masterDevice: A }];
  // A is accepted as the primary device because the cables of this model choose it. For a model
  // with a free choice it would have to belong to the project.
  expect(send('PUT vexhub/project/union-switch', { body: { projectId: 'PRJ5', advanceCtrl } }).code).toBe(0);
});

test('a card that lends its resources leaves its screens, and the relation ends with a card', () => {
  const { send, cause, device } = startModel();
  send('POST node/vpu/resource', { sn: A, body: { relations: [{ slotId: 7, mode: 1, relatedSlotId: 6 }] } });
  // Counts the outputs of each screen: the first two have none left, and the other two still have
  // one each.
  expect(device(A).screenList.map(({ mosaic }) => mosaic.outputs.length)).toEqual([0, 0, 1, 1]);
  // The relation is still listed after the card is gone, but marked as no longer valid.
  expect(cause(A, 'card', { slotId: 7, online: SubcardOnlineState.pullOut }).at(-1)).toMatchObject({
    tag: Tag.vpuRelationTag,
    body: { relations: [{ valid: 0 }] },
  });
});

test('another capacity clears the layers of that input, and the same one clears nothing', () => {
  const { send, device } = startModel();
  // Counts the layers fed by source 1, the interface that both requests name.
  const countLayers = () =>
    device(A).layerList.filter(({ source: { general } }) => general.sourceType === 2 && general.sourceId === 1).length;
  send('PUT node/subcard/capacity', { sn: A, body: { capacityMode: 2, interfaces: [1] } });
  // Shows two things: repeating the present capacity keeps the layers, and there are layers at
  // all, without which the zero below would prove nothing.
  expect(countLayers()).toBeGreaterThan(0);
  send('PUT node/subcard/capacity', { sn: A, body: { capacityMode: 0, interfaces: [1] } });
  expect(countLayers()).toBe(0);
});

test('exchanged cards bring connectors with free ids, and the others keep theirs', () => {
  const { send, device } = startModel();
  const subcards = [1, 12].map((slotId) => ({ slotId, modelId: 30976, cardType: 2 }));
  expect(send('PUT virtual/subcards', { sn: A, body: { subcards } }).code).toBe(0);
  const { subcardList, interfaceList, screenList } = device(A);
  // Slot 100 is not in the request and still has its card, so the exchange leaves that slot alone.
  expect(subcardList.map(({ slotId }) => slotId)).toEqual([1, 12, 100]);
  const inputs = interfaceList.filter(({ slotId }) => slotId !== 100);
  // Ids do not follow the order of the slots: slot 1 has 3 and 4 while slot 12 has 1 and 2. What
  // counts is that no id is given twice.
  expect(inputs.map(({ slotId, interfaceId }) => `${slotId}:${interfaceId}`)).toEqual(['1:3', '1:4', '12:1', '12:2']);
  // Gathers the outputs of all screens, so a single one left on any of them fails the test.
  expect(screenList.flatMap(({ mosaic }) => mosaic.outputs)).toEqual([]);
});

test('a card lets as many connectors work as it can drive', () => {
  const { send, device } = startModel();
  // Changes the role of one connector at a time, always on the card in slot 3.
  const choose = (interfaceId: number, workMode: ConnectorBackupRole) =>
    send('PUT node/subcard/mode', {
      sn: 'SIM30006M',
      body: { list: [{ slotId: 3, modelId: 30984, mode: 0, connectors: [{ interfaceId, workMode }] }] },
    });
  // Reads the working connectors from the record itself, so that a refused choice can be seen to
  // have changed nothing.
  const listWorking = () =>
    device('SIM30006M')
      .interfaceList.filter(({ slotId, auxiliaryInfo }) => slotId === 3 && auxiliaryInfo.connectorInfo.workMode === 0)
      .map(({ interfaceId }) => interfaceId);
  expect(choose(32, ConnectorBackupRole.main).message).toContain('only 1');
  expect(listWorking()).toEqual([31, 33]);
  // Connector 31 has to give up its role before 32 can take it. Connector 33 works throughout,
  // untouched by the exchange.
  choose(31, ConnectorBackupRole.none);
  expect(choose(32, ConnectorBackupRole.main).code).toBe(0);
  expect(listWorking()).toEqual([32, 33]);
});

test('a device keeps the address of its port apart from the one on which it answers, and takes none twice', () => {
  const { send, device } = startModel();
  const DESK = 'SIM29711A';
  const readPort = () => send('GET node/ethernet', { sn: DESK }).data.ethernet.infos[0];
  // A complete and valid fixed setting. Each case below changes only the fields it is about, so a
  // refusal can be traced to them.
  const typed = {
    dhcp: 0,
    ip: '192.168.0.99',
    netmask: '255.255.255.0',
    gateway: '',
    autoDNS: 0,
    dns: ['9.9.9.9', ''],
  };
  const put = (changes: Partial<typeof typed>) =>
    send('PUT node/ethernet', { sn: DESK, body: { ethernet: { infos: [{ ...typed, ...changes }] } } });
  const seeded = readPort();
  expect(seeded).toMatchObject({ ip: '192.168.0.14', dns: ['1.1.1.1', '8.8.8.8'] });

  // A clash of addresses has a code of its own and gives the address as its message, unlike the
  // malformed settings in the next loop.
  for (const ip of ['192.168.0.11', '192.168.1.10']) expect(put({ ip })).toMatchObject({ code: 111, message: ip });
  for (const flaw of [{ ip: '' }, { autoDNS: 1 }]) expect(put(flaw).code).toBe(8210);
  // After four refused requests the port must be exactly as it was at the start.
  expect(readPort()).toEqual(seeded);

  for (const changes of [{}, { gateway: '192.168.0.1' }]) {
    expect(put(changes).code).toBe(0);
    // The MAC address is not part of the request and must survive each change. The rest has to
    // come back exactly as typed, including the empty second DNS entry.
    expect(readPort()).toEqual({ mac: seeded?.mac, ...typed, ...changes });
  }
  // With DHCP on, the empty fields are no flaw: the device fills in an address and a DNS server by
  // itself.
  put({ dhcp: 1, ip: '', netmask: '', autoDNS: 1, dns: ['', ''] });
  expect(readPort()).toMatchObject({ dhcp: 1, ip: '10.0.0.14', autoDNS: 1, dns: ['10.0.0.1', ''] });
  // The address on which the device answers has to stay the same through all these changes, or the
  // console would lose it.
  expect(device(DESK).baseInfo.ip).toBe('127.0.0.14');
});
