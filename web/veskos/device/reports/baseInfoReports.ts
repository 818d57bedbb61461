import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import { deviceBaseInfoNameHandlers } from '../../api/stores/tasks/deviceName';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { BlockStateInfo, DeviceRecord } from '../../foundation/types/device';
import type { PageReport } from '../../foundation/types/pageReport';
import { deviceManager } from '../core/DeviceManager';
import { toDeviceSections } from '../core/deviceRecord';
import { type DeviceState, findDevices, isOwnKeyFraming, storeDeviceRecord } from '../project/findDevices';
import { changeDevicesAtOnce } from '../project/followDeviceLists';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { isOwnReport, listenToServiceReports } from './reportBus';

/**
 * How long the page waits before it asks who occupies a device that has reported its base information. Devices send
 * this report also when their occupant changes, but it does not name the new one.
 */
const HOLDER_CHECK_MS = 2000;

/**
 * Handles the reports about the state of devices that count for every device, also outside the open project. Returns a
 * function that stops this.
 */
export function listenToBaseInfoReports(): () => void {
  const holderChecks = new Map<string, ReturnType<typeof setTimeout>>();

  function checkHolderSoon(sn: string): void {
    if (holderChecks.has(sn)) return;
    const check = () => {
      holderChecks.delete(sn);
      void deviceManager.reloadSections(sn, [DeviceStoreKey.deviceOccupyStatus], 'background');
    };
    holderChecks.set(sn, setTimeout(check, HOLDER_CHECK_MS));
  }

  const stop = listenToServiceReports({
    ...deviceBaseInfoNameHandlers,
    [DeviceReportTag.deviceBaseInfoTag]({ protocolHeader, protocolData }: PageReport<DeviceRecord>) {
      const sn = protocolHeader?.sn;
      if (!sn || !protocolData?.ip) return;
      handleDeviceBaseInfoReport({ ...protocolData, sn });
      if (isDeviceAcceptedForLoading(sn) && !isOwnReport(protocolHeader)) checkHolderSoon(sn);
    },
    [DeviceReportTag.nodeAuthorInfoTag]({ protocolHeader, protocolData }: PageReport<DeviceRecord['authorInfo']>) {
      if (!protocolHeader?.sn || !isRecord(protocolData)) return;
      deviceManager.changeDeviceSection(
        protocolHeader.sn,
        DeviceStoreKey.baseInfo,
        (old) => old && { ...old, authorInfo: protocolData },
      );
    },
    [DeviceReportTag.BLOCK_STATUS_TAG]: handleBlockStatusReport,
    [DeviceReportTag.blockStateInfoTag]({ protocolHeader, protocolData }: PageReport<BlockStateInfo>) {
      if (!protocolHeader?.sn || !protocolData) return;
      deviceManager.changeDeviceSection(protocolHeader.sn, DeviceStoreKey.blockStateInfo, (old) =>
        keepIfEqual(old, protocolData),
      );
    },
  });
  return () => {
    stop();
    for (const timer of holderChecks.values()) clearTimeout(timer);
  };
}

function handleDeviceBaseInfoReport(record: DeviceRecord): void {
  if (isOwnKeyFraming(record)) return;
  const old = readDeviceBaseInfo(record.sn);
  // Outside the project nothing is drawn ahead, and no device is asked for what its reports leave unclear.
  if (isDeviceAcceptedForLoading(record.sn)) changeDeviceRecord(record);
  else storeDeviceRecord(record);
  if (!isEqual(old?.deviceBackup, record.deviceBackup)) tellBackupPartner(record);
  // Changes to projects are not reported. A device that has moved to another project is the sign that the stored list
  // of projects is old.
  if (old?.projectInfo?.identify !== record.projectInfo?.identify) void findDevices();
}

/** Takes in what a device of the project has reported of itself, except for what is newer on the page. */
function changeDeviceRecord(record: DeviceRecord): void {
  const { sn, online, projectInfo, status } = record;
  const { baseInfo, subcardList } = toDeviceSections(record);
  changeDevicesAtOnce(() => {
    storeState(sn, { online, projectInfo, status, subStatus: baseInfo.subStatus });
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.subcardList, (old) => keepIfEqual(old, subcardList));
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.baseInfo, (old) =>
      keepIfEqual(old, { ...baseInfo, usb: old?.usb, neutral: old?.neutral }),
    );
  });
}

/**
 * Stores the state that a device tells, whatever request has led to it. The end of a long take carries the number of
 * its beginning, although it is newer than all that was sent meanwhile.
 */
const storeState = (sn: string, state: Partial<DeviceRecord>) =>
  deviceManager.storeAnswer(sn, DeviceStoreKey.baseInfo, (old) => old && keepIfEqual(old, { ...old, ...state }));

/** Both devices of a new pair show it. If the other one then reports something else, the two disagree. */
function tellBackupPartner({ deviceBackup }: DeviceRecord): void {
  const [masterSn, slaveSn] = [deviceBackup?.master.sn, deviceBackup?.slave[0]?.sn];
  if (!masterSn || !slaveSn) return;
  const pair = { master: { sn: masterSn }, slave: [{ sn: slaveSn }] };
  for (const sn of [masterSn, slaveSn]) {
    deviceManager.changeDeviceSection(
      sn,
      DeviceStoreKey.baseInfo,
      (old) => old && keepIfEqual(old, { ...old, deviceBackup: pair }),
    );
  }
}

function handleBlockStatusReport({ protocolHeader, protocolData }: PageReport<DeviceState>): void {
  if (!protocolData) return;
  const { sn = protocolHeader?.sn, status = DeviceBusinessState.businessFree, subStatus = [] } = protocolData;
  if (!sn || isOwnKeyFraming({ sn, status, subStatus })) return;
  storeState(sn, { status, subStatus });
}
