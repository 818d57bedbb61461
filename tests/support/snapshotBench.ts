import { expect, onTestFinished, vi } from 'vitest';
import { readDocuments, toListing } from '../../simulator/featureDescriptions';
import type { Report } from '../../simulator/model/command';
import { listNormalScreens } from '../../simulator/model/screens/screenRecords';
import type { ServiceState } from '../../simulator/model/state';
import { parseDeviceConfigFiles } from '../../web/veskos/device/utils/xml/parseListing';
import { ConsoleKeyCode } from '../../web/veskos/foundation/enums/desk';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { InterfaceCategory } from '../../web/veskos/foundation/enums/interface';
import { DataChangeCommandTag as Tag } from '../../web/veskos/foundation/enums/messages';
import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { DataChangePayload, PanelLayerRecord } from '../../web/veskos/foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../../web/veskos/foundation/types/deskConfig';
import { DataChangeManager } from '../../web/veskos/sync/DataChangeManager';
import type { DataChangePayloads, PageCommandTag } from '../../web/veskos/sync/dataChangeCommands';
import { toPanelInputRecords } from '../../web/veskos/sync/payload/inputRecords';
import { toPanelLayerRecords } from '../../web/veskos/sync/payload/layerRecords';
import { BizDataModel } from '../../web/veskos/worker/businessModel';
import { WebWorkerFetch } from '../../web/veskos/worker/httpClient';
import type { DeskScreen, WorkerPreset } from '../../web/veskos/worker/modelTypes';
import { type FromCommandWorker, WorkerMessageType } from '../../web/veskos/worker/protocol';
import { applyScreenReport, SCREEN_REPORT_TAGS, toDeskShare } from '../../web/veskos/worker/screenReports';
import { deskScreen } from './commandWorker';
import { startModel } from './modelBench';
import { A, MAIN } from './showBench';

/** Within this time all is sent, also what has failed once. A key of a small console is no longer on its way. */
const SETTLED_MS = 900;

export const PROJECT = 'PRJ1';
export const PUT_SNAPSHOT = 'PUT vexhub/video-station/data-change';
export const FUNC_KEYS = (['frz', 'ftb', 'swap', 'lockpanel'] as const).map((funcName) => ({
  funcId: ConsoleKeyCode[funcName],
  funcName,
  state: 0,
}));

const DESCRIPTION = parseDeviceConfigFiles(
  toListing({ ...readDocuments('shared'), ...readDocuments('largeProcessor') }),
);

/** The name and key positions of each record, such as "Main 1". */
export const keysOf = (records: readonly { name: string; index: number[] }[]) =>
  records.map(({ name, index }) => `${name} ${index}`.trim());

/** Starts a manager that knows the first project as the page would tell it, with the preview of "Main" active. */
export function startManager(getState: () => ServiceState, baseURL = '') {
  const posted: FromCommandWorker[] = [];
  const model = new BizDataModel((message) => posted.push(message));
  const webFetch = new WebWorkerFetch(model);
  const manager = new DataChangeManager(model, webFetch);
  onTestFinished(() => {
    manager.stop();
    const errors = posted.filter((one) => one.type === WorkerMessageType.AppLogger && one.payload.type === 'error');
    expect(errors).toEqual([]);
  });

  const getDevices = () => Object.values(getState().devices).filter((d) => d.baseInfo.projectInfo.identify === PROJECT);
  const readLayers = () =>
    getDevices().flatMap(({ baseInfo, layerList, interfaceList }) =>
      toPanelLayerRecords(baseInfo.sn, layerList, interfaceList),
    );
  const tell = <Command extends PageCommandTag>(command: Command, payload: DataChangePayloads[Command]) =>
    manager.commandDispatcher({ command, payload });

  function report(tag: DeviceReportTag, body: unknown, header: Partial<Report['header']> = {}): void {
    if (!SCREEN_REPORT_TAGS.includes(tag)) return;
    const heard = { tag, header: { sn: A, ...header }, data: structuredClone(body) };
    model.setEditorModel(applyScreenReport(model.getEditorModel(), heard));
  }

  function chooseHabit(kind: 'default' | 'custom', bindings?: Partial<KeyPositionBinding>[]): void {
    const { habits, keyPositions } = getState().desk;
    const habit = habits.find(({ defaultHabit }) => defaultHabit === (kind === 'default'));
    if (!habit) throw new Error('The desk has no such habit.');
    const usual = { habitId: habit.id, projectId: PROJECT, originId: PROJECT, hide: 0, businessDetailType: 0 };
    const given = bindings?.map((binding) => ({ ...usual, ...binding }) as KeyPositionBinding);
    model.setActiveHabitConfig({
      ...habit,
      keyPositions: given ?? keyPositions.filter(({ habitId }) => habitId === habit.id),
    });
  }

  function activate(guid: string | undefined, sceneType = RegionFlag.PVW, sn = A): void {
    const device = getState().devices[sn];
    if (!device) throw new Error(`There is no device ${sn}.`);
    const inputs = device.interfaceList.filter(
      ({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input,
    );
    model.setPanelModel({
      activatedScreen: guid === undefined ? undefined : { guid, sceneType },
      selectDevice: { sn, name: device.baseInfo.deviceName, ip: device.baseInfo.ip, selected: 0, index: [] },
      sourceList: toPanelInputRecords(sn, inputs),
    });
  }

  /** Sends the page's list of all layers. */
  const listLayers = (panelAllLayers: readonly PanelLayerRecord[]) => model.setPanelModel({ panelAllLayers });

  function readPresets(): WorkerPreset[] {
    const shares = getDevices().flatMap(({ baseInfo: { sn }, presetList }) =>
      presetList.map((preset) => ({ ...preset, sn, screens: [] })),
    );
    const firsts = shares.filter(({ serial }, at) => shares.findIndex((one) => one.serial === serial) === at);
    return firsts.map(({ serial, guid, name }) => {
      return { serial, guid, name, sceneInfoList: shares.filter((share) => share.serial === serial) };
    });
  }

  const readScreens = (): DeskScreen[] =>
    listNormalScreens(getState(), PROJECT).flatMap(({ deviceList }) =>
      deviceList.slice(0, 1).map(({ screenInfo }) => ({
        ...deskScreen(screenInfo.guid, deviceList.map(toDeskShare), screenInfo.screenIdObj.type),
        name: screenInfo.general.name,
        screenId: screenInfo.screenId,
        createTime: screenInfo.createTime,
        hasOutputs: deviceList.some((share) => share.screenInfo.mosaic.outputs.length > 0),
      })),
    );

  /** Gives what the page tells of the panel once it has read everything. */
  const readPanel = () => ({ panelAllLayers: readLayers(), isLoading: false, loadingSnList: [] });

  /** Sends the page's list of screens with another name for one of them. */
  function rename(guid: string, name: string): void {
    const screenListModel = readScreens().map((screen) => (screen.guid === guid ? { ...screen, name } : screen));
    model.setEditorModel({ screenListModel });
  }

  webFetch.init({ baseURL, sourceId: 'this console' });
  model.setDataChangeMgt(manager);
  model.setEngineCommonData({ identify: PROJECT });
  model.setDeviceList(getDevices().map(({ baseInfo }) => baseInfo));
  model.setDescriptions({ [A]: DESCRIPTION ?? undefined });
  model.setEditorModel({
    screenListModel: readScreens(),
    screenEditSelectEdit: { selectScreenslist: [MAIN] },
  });
  model.setIsVirtualConsoleReady(true);
  tell(Tag.funcListTag, FUNC_KEYS);
  model.setPreset(readPresets());
  model.setPanelModel(readPanel());
  activate(MAIN);
  chooseHabit('default');
  return {
    manager,
    model,
    webFetch,
    posted,
    tell,
    report,
    activate,
    chooseHabit,
    readLayers,
    listLayers,
    readPresets,
    readPanel,
    readScreens,
    rename,
  };
}

/** Starts the same manager on the simulator's model, without a network and with the clock in the test's hand. */
export function startSnapshotBench({ extraDevices = 0 } = {}) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const simulated = startModel({ extraDevices });
  const console = startManager(() => simulated.service.state);
  const requests: { name: string; body: unknown; headers: Record<string, string> }[] = [];

  vi.spyOn(console.webFetch, 'send').mockImplementation(async (name, { body, headers: given = {} } = {}) => {
    const headers = Object.fromEntries(
      Object.entries(given).map(([field, value]) => [field.toLowerCase(), `${value}`]),
    );
    requests.push({ name, body, headers });
    const { code, message, data } = simulated.send(name, { body, headers } as never);
    expect(code, message).toBe(0);
    return { code, message, data } as never;
  });

  function hear(reports: readonly Report[]): void {
    for (const { tag, body, header } of reports) console.report(tag, body, header);
  }

  /** Sends a request, as another console unless its headers say otherwise. */
  const send: typeof simulated.send = (name, request) => {
    const reply = simulated.send(name, request);
    expect(reply.code, reply.message).toBe(0);
    hear(reply.reports);
    return reply;
  };

  /** Waits until all is sent. Gives what the desk then has, and the requests since the last time. */
  async function settle() {
    await vi.advanceTimersByTimeAsync(SETTLED_MS);
    const sent = requests.splice(0);
    const isForSmallConsole = ({ headers }: (typeof sent)[number]) => headers.proxy === '1';
    const bodiesOf = (end: string) =>
      sent.filter((one) => one.name.endsWith(end) && !isForSmallConsole(one)).map(({ body }) => body);
    return {
      ...(simulated.service.state.desk.businessSnapshot as DataChangePayload),
      puts: bodiesOf(PUT_SNAPSHOT).length,
      bound: bodiesOf('batchBinding'),
      cleared: bodiesOf('clearBinding'),
      small: sent.filter(isForSmallConsole),
    };
  }

  return { ...simulated, ...console, send, hear, settle };
}
