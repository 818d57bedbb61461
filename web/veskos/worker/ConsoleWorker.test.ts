import { expect, onTestFinished, test, vi } from 'vitest';
import { startCommandWorker, WORKER_INIT, workerDevice } from '../../../tests/support/commandWorker';
import { PortMessageType } from '../device/protocol/socketMessages';
import { FuncCommandCode as Code, NumPadKeyCode } from '../foundation/enums/commands';
import { DeviceBusinessState as State } from '../foundation/enums/device';
import { EditorAttrKind } from '../foundation/enums/editor';
import { BizDataTag, DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { REPORT_PRECEDENCE_MS } from './BlockStates';
import { shouldBlockBusinessCommand } from './keyGate';
import { WorkerMessageType } from './protocol';

type Worker = ReturnType<typeof startCommandWorker>;

const goTo = ({ receive }: Worker, payload: string) =>
  receive({
    type: WorkerMessageType.DATA_CHANGE_MSG,
    payload: { command: DataChangeCommandTag.setIsClearConsoleData, payload },
  });
const reportState = ({ report }: Worker, data: object) => report({ tag: DeviceReportTag.BLOCK_STATUS_TAG, data });
const edit = ({ tell }: Worker, curEditorAttr: EditorAttrKind) => tell(BizDataTag.editorModel, { curEditorAttr });

// biome-ignore format: one gate to a line
const GATES: [string, close: (worker: Worker) => void, open: (worker: Worker) => void, line: string, told?: string][] = [
  ['a settings page', (w) => [goTo(w, '/device-upgrade'), goTo(w, '/device-setting')], (w) => goTo(w, '/editor'), '当前页面: /device-setting'],
  ['the live background editor', (w) => edit(w, EditorAttrKind.LiveBKGAttr), (w) => edit(w, EditorAttrKind.LayerAttr), 'LiveBKG编辑模式屏蔽', 'desk-key-live-bkg'],
  ['an upgrade of all devices', (w) => ['A', 'B'].map((sn) => reportState(w, { sn, status: State.underUpgrade })), (w) => reportState(w, { sn: 'A' }), '设备阻塞', 'device-upgrade-status'],
];

test.for(GATES)('%s refuses a key for good, and lets a custom key pass', ([, close, open, line, told]) => {
  const worker = startCommandWorker();
  close(worker);
  worker.press(Code.take);
  // This small console works for another computer.
  worker.pressMini(Code.take);
  expect(worker.readLog()).toContain(line);
  // The keys are dark on a settings page, and otherwise the operator is told.
  expect(
    worker.posted.flatMap((one) => (one.type === WorkerMessageType.KeyDropped ? one.payload.reasonId : [])),
  ).toEqual(told ? [told] : []);
  // The number pad types into the page, and sends nothing to a device.
  worker.press(NumPadKeyCode.num5);
  expect(worker.readResults().map(({ tag }) => tag)).toEqual([NumPadKeyCode.num5]);
  worker.report({ tag: DeviceReportTag.customKeyTag, data: { command: Code.PGMEdit } });
  open(worker);
  worker.press(Code.screenFTB);
  expect(worker.service.requests.map(({ path }) => path)).toEqual(['vexhub/screen/pgm-edit', 'vexhub/screen/ftb']);
});

test.for(GATES)('a desk that starts during %s is heard', ([, close]) => {
  const worker = startCommandWorker();
  close(worker);
  worker.press(DataChangeCommandTag.miniConsoleReady);
  expect(worker.posted).toContainEqual({ type: WorkerMessageType.SyncAllDataToConsole });
});

test('a settings page refuses the keys of the show, and no others', () => {
  const codes = [101, 201, 401, 517, 523, 531, 532, 551, 554, 568, 586, 592, 596];
  expect(codes.filter((code) => !shouldBlockBusinessCommand('/external-setting', code))).toEqual([523, 586, 592, 596]);
  expect(codes.filter((code) => shouldBlockBusinessCommand('/device', code))).toEqual([]);
});

test('the page cannot undo a fresh report of a state, but it ends one whose end was lost', () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0);
  const worker = startCommandWorker();
  reportState(worker, { sn: 'A', status: State.underUpgrade });
  worker.tell(BizDataTag.deviceTag, {
    deviceList: [workerDevice('A', { status: State.businessFree })],
    currentSn: 'A',
  });
  worker.press(Code.take);
  // What is needed in trouble goes out in any state.
  worker.press(Code.screenFTB);
  now.mockReturnValue(REPORT_PRECEDENCE_MS);
  reportState(worker, { sn: 'B', status: State.underUpgrade });
  worker.press(Code.cut);
  expect(worker.service.requests.map(({ path }) => path)).toEqual(['vexhub/screen/ftb']);
  expect(worker.readResults().map(({ tag }) => tag)).toEqual([Code.cut]);
});

test.for([
  ['its own switcher', 'A', true, 'A', 1, ''],
  ['no switcher', '', true, 'A', 0, ''],
  ['another computer', 'A', false, 'A', 0, ''],
  ['an unknown one', undefined, false, 'A', 0, ''],
  ['a switcher outside the project', 'X', true, 'X', 0, '设备X不在当前工程内'],
  ['another switcher than its own', 'A', true, 'B', 0, 'payload deviceSn B 不匹配绑定设备 A'],
] as const)('a small console that works for %s', ([, boundSn, isOurs, deviceSN, requestCount, line]) => {
  const { bindMini, pressMini, service, readLog, readResults } = startCommandWorker();
  if (boundSn !== undefined) bindMini(boundSn, isOurs);
  pressMini(NumPadKeyCode.num5);
  expect(readResults()).toHaveLength(Number(isOurs));
  pressMini(Code.screenFreeze, { payload: { deviceSN } });
  expect(service.requests).toHaveLength(requestCount);
  expect(readLog()).toContain(line);
});

test('a small console works its switcher whatever page the console shows, and whatever other devices do', () => {
  const worker = startCommandWorker();
  worker.bindMini('A');
  goTo(worker, '/device-setting');
  edit(worker, EditorAttrKind.LiveBKGAttr);
  reportState(worker, { sn: 'B', status: State.underUpgrade });
  worker.pressMini(Code.screenFreeze, { payload: { deviceSN: 'A' } });
  expect(worker.service.requests.map(({ path }) => path)).toEqual(['vexhub/screen/freeze']);
});

test('a custom key of a small console acts for the computer that it is bound to alone', () => {
  const { tell, bindMini, report, service } = startCommandWorker();
  const press = () =>
    report({ tag: DeviceReportTag.customKeyTag, header: { sn: 'mini' }, data: { command: Code.screenFreeze } });
  tell(BizDataTag.orlanminiDeviceListTag, [workerDevice('mini')]);
  press();
  bindMini('A', false);
  press();
  expect(service.requests).toEqual([]);
  bindMini();
  press();
  expect(service.requests).toHaveLength(1);
});

test.for([
  ['desk-mini-unbound', { uuid: '' }, {}, {}],
  ['desk-mini-offline', {}, { online: 0 }, {}],
  ['desk-mini-switcher-offline', {}, {}, { online: 0 }],
] as const)('the operator is told %s when a small console does nothing', ([reasonId, pc, mini, switcher]) => {
  const { tell, pressMini, posted, service } = startCommandWorker();
  tell(BizDataTag.orlanminiDeviceListTag, [workerDevice('mini', { deviceName: 'Side desk', ...mini })]);
  tell(BizDataTag.deviceTag, { deviceList: [workerDevice('A', switcher)], currentSn: 'A' });
  const pcBinding = { uuid: 'here', ...pc };
  tell(BizDataTag.miniBindingConfigMapTag, {
    mini: { switcherBinding: { deviceSn: 'A' }, pcBinding: { ...pcBinding, bindingStatus: pcBinding.uuid !== '' } },
  });
  pressMini(Code.screenFreeze, { payload: { deviceSN: 'A' } });
  expect(posted).toContainEqual({ type: WorkerMessageType.KeyDropped, payload: { name: 'Side desk', reasonId } });
  expect(service.requests).toEqual([]);
});

test('a small console may not delete a screen, and an unknown key is logged', () => {
  const { bindMini, press, pressMini, report, receive, readLog } = startCommandWorker();
  bindMini();
  pressMini(104, { payload: { deviceSN: 'A' } });
  for (const command of [0, 12_345]) press(command);
  report({ tag: DeviceReportTag.deskKeyTag, data: null });
  receive(undefined);
  expect(readLog().match(/没有找到.*|failed/g)).toEqual([
    '没有找到指令0所属的模块类型::undefined',
    '没有找到指令12345所属的模块类型::undefined',
  ]);
});

test('after a second start only the new port is heard, and only its reports', async () => {
  const { receive, service } = startCommandWorker();
  const [old, fresh] = [new MessageChannel(), new MessageChannel()];
  onTestFinished(() => [old, fresh].forEach(({ port1 }) => void port1.close()));
  const key = (command: Code) => ({ tag: DeviceReportTag.deskKeyTag, data: { command } });
  for (const { port2 } of [old, fresh]) {
    receive({ type: WorkerMessageType.INIT, payload: { ...WORKER_INIT, sourceId: '' } }, [port2]);
  }
  old.port1.postMessage({ type: PortMessageType.CALLBACK, payload: key(Code.screenFreeze) });
  fresh.port1.postMessage({ type: PortMessageType.LOG, payload: key(Code.matchPGM) });
  fresh.port1.postMessage({ type: PortMessageType.CALLBACK, payload: key(Code.screenFTB) });
  await expect.poll(() => service.requests).toMatchObject([{ path: 'vexhub/screen/ftb', headers: { Source: 'page' } }]);
});
