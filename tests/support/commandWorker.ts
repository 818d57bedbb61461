import { onTestFinished, vi } from 'vitest';
import { serveCommands } from '../../web/veskos/entry/serveCommands';
import { DeviceWorkMode, ModelId } from '../../web/veskos/foundation/enums/device';
import { BizDataTag } from '../../web/veskos/foundation/enums/messages';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../../web/veskos/foundation/enums/screen';
import type {
  BizData,
  DeskScreen,
  DeskShare,
  WorkerDevice,
  WorkerEditorModel,
} from '../../web/veskos/worker/modelTypes';
import {
  type BizDataMessage,
  type FromCommandWorker,
  type KeyCommand,
  PageMessageKind,
  type PanelCommand,
  WorkerMessageType,
} from '../../web/veskos/worker/protocol';

export const WORKER_INIT = { baseURL: 'http://service/vesko/v1/', sourceId: 'page', runtime: 'pc' };

export const workerDevice = (sn: string, fields: Partial<WorkerDevice> = {}): WorkerDevice => ({
  sn,
  ip: `ip-${sn}`,
  port: 8088,
  protocol: 'http',
  deviceName: sn,
  modelId: ModelId.Selm1,
  projectInfo: { identify: 'show' },
  authorization: `token-${sn}`,
  ...fields,
});

export const deskShare = (
  sn: string,
  fields: Partial<DeskShare['screenInfo']> = {},
  workMode = DeviceWorkMode.switch,
): DeskShare => ({
  sn,
  workMode,
  screenInfo: { guid: '', screenId: 1, freeze: 0, ftb: { enable: 0 }, pgmEdit: 0, ...fields },
});

/** Makes a screen that has these shares. */
export const deskScreen = (guid: string, shares = [deskShare('A')], type = ScreenType.normal): DeskScreen => ({
  guid,
  type,
  name: guid.toUpperCase(),
  isSuperScreen: false,
  fadeTimeMs: 700,
  screenId: 1,
  snList: shares.map(({ sn }) => sn),
  enable: 1,
  createTime: 0,
  hasOutputs: true,
  memberGuids: [],
  deviceList: shares.map((share) => ({ ...share, screenInfo: { ...share.screenInfo, guid } })),
});

/** Notes every request, and answers each with what `reply` gives. */
export function recordRequests() {
  const service = {
    requests: [] as { path: string; headers: Record<string, string>; body: unknown }[],
    reply: async (_signal: AbortSignal) => Response.json({ code: 0, message: '', data: {} }),
  };
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, { headers, body, signal } = {}) => {
    const path = String(url).replace(WORKER_INIT.baseURL, '');
    service.requests.push({ path, headers: headers as Record<string, string>, body: body && JSON.parse(String(body)) });
    return service.reply(signal as AbortSignal);
  });
  return service;
}

/** Starts the command worker alone. Device A is entered, and of the screens "main" and "side" the first is selected. */
export function startCommandWorker(editor: Partial<WorkerEditorModel> = {}) {
  const service = recordRequests();
  const posted: FromCommandWorker[] = [];
  const { receive, stop } = serveCommands(({ sentAtMs, ...message }) =>
    posted.push(structuredClone(message as FromCommandWorker)),
  );
  onTestFinished(stop);

  const tell = <Tag extends keyof BizData>(tag: Tag, data: BizData[Tag]) =>
    receive({ type: WorkerMessageType.BIZ_DATA_MSG, payload: { tag, data } as BizDataMessage['payload'] });
  const report = (payload: PanelCommand) => receive({ type: WorkerMessageType.PANEL_COMMAND_MSG, payload });
  const press = (command: number, fields: Partial<KeyCommand> = {}, sn = '') =>
    report({ tag: DeviceReportTag.deskKeyTag, header: { sn }, data: { command, index: 7, ...fields } });
  const pressMini = (command: number, fields: Partial<KeyCommand> = {}) =>
    report({ tag: DeviceReportTag.miniDeskKeyTag, header: { sn: 'mini' }, data: { command, index: 7, ...fields } });

  receive({ type: WorkerMessageType.INIT, payload: WORKER_INIT });
  tell(BizDataTag.engineData, { identify: 'show' });
  tell(BizDataTag.deviceTag, { deviceList: [workerDevice('A'), workerDevice('B')], currentSn: 'A' });
  tell(BizDataTag.editorModel, {
    screenListModel: [deskScreen('main'), deskScreen('side', [deskShare('A', { screenId: 2 })])],
    viewScreenList: ['main'],
    screenEditSelectEdit: { selectScreenslist: ['main'] },
    ...editor,
  });

  return {
    service,
    posted,
    receive,
    tell,
    report,
    press,
    pressMini,
    bindMini: (deviceSn = 'A', bindingStatus = true) =>
      tell(BizDataTag.miniBindingConfigMapTag, {
        mini: { switcherBinding: { deviceSn }, pcBinding: { bindingStatus } },
      }),
    readResults: () => posted.flatMap((one) => (one.type === PageMessageKind.func ? one.payload : [])),
    readLog: () =>
      posted.flatMap((one) => (one.type === WorkerMessageType.AppLogger ? one.payload.data : [])).join('\n'),
  };
}
