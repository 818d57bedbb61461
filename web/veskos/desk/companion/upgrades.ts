// Sends a plug-in package to devices, and takes in what they report of it.

import { toast } from '../../../kit/toast/toast';
import { sendOnce } from '../../api/changes/confirmChange';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { postPluginUpgrade, postPluginUpgradeCancel } from '../../api/endpoints/plugins';
import { chooseFiles, isHardwareConsole } from '../../api/files/chooseFiles';
import { PluginKind, PluginRunState, PluginState, PluginUpgradeState } from '../../foundation/enums/plugins';
import { DIALOG_CANCELLED, ReplyCode } from '../../foundation/enums/replyCodes';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { PluginDetails } from '../../foundation/types/deviceMaintenance';
import { plugInModel } from '../stores/plugInModel';
import type { CompanionDevice } from './companionDevices';
import {
  findCompanionDevice,
  isUpgrading,
  leaveEditing,
  pluginManagerStore,
  refreshPluginStates,
  setUpgradeEntry,
  toRunState,
  writePluginState,
} from './pluginManager';

/** The shell's answer about a package that it could read and that lacks something. */
const PACKAGE_INCOMPLETE = 103;

/**
 * Lets the operator choose a package, and sends it to these devices. One that is not whole never leaves the console.
 */
export async function importPlugIn(snList: readonly string[]): Promise<void> {
  if (isHardwareConsole()) {
    return chooseFiles({ titleId: 'upgrade-companion', snList: [], extensions: ['vplg'] }, async ([path = '']) => {
      const check = await window.desktopBridge?.verifyPlugInUpgradeFile(path).catch(() => undefined);
      if (!check) return formatMessage({ id: 'device-upgrade-file-parse-fail' });
      if (!check.isLegal) return formatMessage({ id: 'device-upgrade-package-incomplete' });
      void sendPlugIn(snList, check);
      return undefined;
    });
  }
  const answer = await window.desktopBridge
    ?.plugInUpgrade({ title: formatMessage({ id: 'upgrade-companion' }) })
    .catch((error: unknown) => void logger.error('[importPlugIn] the dialog has failed', error));
  if (!answer) return toast.error(formatMessage({ id: 'file-dialog-failed' }));
  if (answer.code === DIALOG_CANCELLED) return undefined;
  if (answer.code === 0) return sendPlugIn(snList, answer.data);
  const isIncomplete = answer.code === PACKAGE_INCOMPLETE;
  toast.error(
    formatMessage({ id: isIncomplete ? 'device-upgrade-package-incomplete' : 'device-upgrade-file-parse-fail' }),
  );
  return undefined;
}

interface PackageFile {
  file: Uint8Array;
  fileName: string;
}

interface Upload {
  controller: AbortController;
  /** The devices whose upgrade the operator has called off while the package was on its way. */
  calledOff: Set<string>;
}

/** The packages on their way, by the devices that they are for. A second import need not wait for the first. */
const uploads = new Map<string, Upload>(); // @owner request

const tellUploads = () => plugInModel.getState().setPlugInUpgradeSn([...uploads.keys()]);

/** Sends a package to devices, by one upload for all. How each of them gets on is in its reports. */
async function sendPlugIn(snList: readonly string[], { file, fileName }: PackageFile): Promise<void> {
  const devices = snList.flatMap((sn) => (isUpgrading(sn) ? [] : (findCompanionDevice(sn) ?? [])));
  if (devices.length === 0) return;
  const form = {
    file: new File([file as BlobPart], fileName),
    deviceConfigList: devices.map(({ sn, ip, port }) => ({ sn, ip, port })),
  };
  const upload: Upload = { controller: new AbortController(), calledOff: new Set() };
  leaveEditing();
  for (const { sn } of devices) {
    uploads.set(sn, upload);
    setUpgradeEntry(sn, { result: PluginUpgradeState.upgrade, rate: 0 });
  }
  tellUploads();
  const failure = await sendOnce(postPluginUpgrade(form, { signal: upload.controller.signal }));
  // A device that was offline for a while may be getting another package by now.
  const own = devices.filter(({ sn }) => uploads.get(sn) === upload);
  for (const { sn } of own) uploads.delete(sn);
  tellUploads();
  if (!failure) return;

  for (const { sn } of own) setUpgradeEntry(sn);
  const isCancelled = failure.code === ReplyCode.cancelled;
  const surprised = own.filter(({ sn }) => !isCancelled || !upload.calledOff.has(sn));
  if (surprised.length === 0) return;
  const names = surprised.map(({ deviceName }) => deviceName).join(', ');
  if (isCancelled) toast.warning(formatMessage({ id: 'plug-in-upgrade-stopped' }, { names }));
  else toast.error(`${names}${colon()}${describeRefusal(failure)}`);
}

/** Calls off the upgrade of a device. The upload goes to all devices of the import, so it ends for all. */
export async function cancelUpgrade(sn: string): Promise<void> {
  await deviceDirectory.getDeviceToken(sn);
  const failure = await sendOnce(postPluginUpgradeCancel({ pluginType: PluginKind.companion }, { sn }));
  if (failure) return toast.error(describeRefusal(failure));
  const upload = uploads.get(sn);
  upload?.calledOff.add(sn);
  upload?.controller.abort();
}

const FAULTS: readonly PluginState[] = [
  PluginState.unSupport,
  PluginState.damage,
  PluginState.absent,
  PluginState.insufficientSpace,
  PluginState.decompressionFailed,
  PluginState.closeFailed,
  PluginState.startFailed,
  PluginState.other,
];

/** Finds the text for a device that has taken a start or an end of its plug-in, and could not carry it out. */
function findPowerFailure({ isStart, progressStatus }: CompanionDevice, status: PluginState): MessageId | undefined {
  if (status === PluginState.closeFailed) return progressStatus === status ? undefined : 'plug-in-exit-failed';
  return isStart === PluginRunState.starting && FAULTS.includes(status) ? 'plug-in-start-failed' : undefined;
}

/** Takes in what a device reports of its plug-in. */
export function receivePluginReport(sn: string, { plugins }: PluginDetails): void {
  const plugin = plugins.find(({ type }) => type === PluginKind.companion);
  const device = findCompanionDevice(sn);
  if (!plugin || !device) return;
  const { status, rate = 0 } = plugin;
  const wasUpgrading = isUpgrading(sn);

  if (status === PluginState.upgrade) {
    setUpgradeEntry(sn, { result: PluginUpgradeState.upgrade, rate });
    writePluginState(sn, { progressStatus: status });
  } else if (status === PluginState.success) {
    setUpgradeEntry(sn);
    toast.success(`${device.deviceName}${colon()}${formatMessage({ id: 'plug-in-upgrade-success' })}`);
    void refreshPluginStates([sn]);
  } else if (status === PluginState.cancel) {
    setUpgradeEntry(sn);
    void refreshPluginStates([sn]);
  } else if (FAULTS.includes(status) && wasUpgrading) {
    setUpgradeEntry(sn);
    pluginManagerStore.setState(({ upgradeErrMessage }) => ({
      upgradeErrMessage: [...upgradeErrMessage.filter((one) => one.sn !== sn), { sn, errCode: status }],
    }));
    // The reason shows with the device. A toast tells it too when another device is on display.
    if (sn !== pluginManagerStore.getState().currentSn) {
      toast.error(`${device.deviceName}${colon()}${formatMessage({ id: 'plug-in-upgrade-failed' })}`);
    }
    void refreshPluginStates([sn]);
  } else {
    const failureId = findPowerFailure(device, status);
    if (failureId) toast.error(`${device.deviceName}${colon()}${formatMessage({ id: failureId })}`);
    // The report of the upgrade's end has been lost.
    if (wasUpgrading && device.progressStatus === PluginState.upgrade) setUpgradeEntry(sn);
    const hasPlugIn = status !== PluginState.noPlugin;
    writePluginState(sn, { hasPlugIn, isStart: toRunState(status), progressStatus: status });
  }
}
