import { isSuccess } from '../../api/client/serviceReply';
import { getVideoStationKeyActiveCustom } from '../../api/endpoints/stationRequests';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { Retries } from '../../device/core/Retry';
import { deviceReportBus, listenToServiceReports } from '../../device/reports/reportBus';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import type { MiniPositions } from '../../sync/dataChangeCommands';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { fetchActiveHabit } from '../configuration/activeHabit';
import { isOrlanMiniBoundToProjectSwitcher } from '../hardware/isOrlanMiniBoundToProjectSwitcher';

/**
 * Tells the worker on which keys of each small console the objects of the project lie. Each has a habit of its own, and
 * the worker looks up there which keys a screen is on. Gives the function that ends it.
 */
export function mirrorMiniPositions(bridge: ConsoleWorkerBridge): () => void {
  const positions = new Map<string, MiniPositions[string]>();
  /**
   * The reads that are under way, counted by serial number, so that an older answer never replaces a newer one, not
   * even one for another project.
   */
  const runs = new Map<string, number>();
  let lastRun = 0;
  const retries = new Retries();

  async function load(sn: string): Promise<void> {
    const run = ++lastRun;
    runs.set(sn, run);
    const retry = retries.of(sn);
    retry.reset();
    const keyPositions = await readPositions(sn);
    if (runs.get(sn) !== run) return;
    if (!keyPositions) return retry.later(() => load(sn));
    positions.set(sn, { activeHabitConfig: { keyPositions } });
    bridge.sendDataChangeCommand(DataChangeCommandTag.setMiniBindingPosition, Object.fromEntries(positions));
  }

  function forget(sn: string): void {
    runs.delete(sn);
    retries.of(sn).reset();
    positions.delete(sn);
  }

  let servedFor = '';
  /** Reads the positions again for another project or switcher, since they belong to both. */
  function follow(): void {
    const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
    const served = Object.keys(miniBindingConfigMap).filter(isOrlanMiniBoundToProjectSwitcher);
    const identify = useProjectDeviceStore.getState().project?.identify;
    const key = JSON.stringify([
      identify,
      served.map((sn) => [sn, miniBindingConfigMap[sn]?.switcherBinding?.deviceSn]),
    ]);
    if (key === servedFor) return;
    servedFor = key;
    for (const sn of runs.keys()) if (!served.includes(sn)) forget(sn);
    for (const sn of served) void load(sn);
  }
  follow();

  const reload = (sn?: string) => void (sn && runs.has(sn) && load(sn));
  const onReport = ({ protocolHeader }: PageReport) => reload(protocolHeader?.sn);
  return stopAll(
    () => [...runs.keys()].forEach(forget),
    watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], follow),
    watchFields(useDeviceListStore, ['deviceList'], follow),
    watchFields(useProjectDeviceStore, ['project'], follow),
    // While there was no connection to the service or the console, nobody has heard of a change.
    serviceConnectionAtom.subscribe(({ state }) => {
      if (state === 'connected') [...runs.keys()].forEach(reload);
    }),
    useDeviceListStore.subscribe(({ allDeviceList }, { allDeviceList: before }) => {
      if (allDeviceList === before) return;
      const isOnline = (devices: typeof before, sn: string) =>
        devices.some((device) => device.sn === sn && device.online === DeviceOnlineState.online);
      for (const sn of [...runs.keys()]) if (isOnline(allDeviceList, sn) && !isOnline(before, sn)) reload(sn);
    }),
    deviceReportBus.on('mini-habit', reload),
    listenToServiceReports({ [Tag.deskConfigTag]: onReport, [Tag.activeHabitTag]: onReport }),
  );
}

/** Reads the positions of one small console. Gives nothing when that fails. */
async function readPositions(sn: string) {
  const config = await getVideoStationKeyActiveCustom({ deviceModel: ConsoleDeviceModel.orlanmini }, { sn });
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  if (!isSuccess(config)) return undefined;
  const loaded = await fetchActiveHabit(config.data.configID, identify, { sn });
  return 'code' in loaded ? undefined : (loaded.habit?.keyPositions ?? []);
}
