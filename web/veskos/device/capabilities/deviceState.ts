import {
  DEVICE_BLOCKING_STATES,
  DEVICE_LOADING_STATES,
  DeviceBusinessState,
  DeviceSort,
  DeviceWorkMode,
  SWITCHING_SUBSTATES,
} from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { CONTROL_DEVICE_MODELS, TWO_IN_ONE_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';

export interface DeviceActivity {
  status?: DeviceBusinessState;
  subStatus?: readonly DeviceBusinessState[] | null;
}

export interface DeviceLoadingState {
  needLoading: boolean;
  loadingStyle: 'takeLoading' | 'default';
  loadingLabel: MessageId;
}

interface ScreenOfDevices {
  deviceList?: readonly { workMode?: DeviceWorkMode }[];
  isSuperScreen?: boolean;
  normalScreenList?: readonly ScreenOfDevices[];
}

/**
 * The texts that explain what a device is doing. Every state that covers the device with a mask has a text, so that no
 * mask is left unexplained.
 */
const STATE_TIPS = {
  [DeviceBusinessState.invalidState]: 'device-state-unknown',
  [DeviceBusinessState.loading]: 'device-loading-tip',
  [DeviceBusinessState.underUpgrade]: 'device-upgrade-status',
  [DeviceBusinessState.theProjectFileIsBeingCreated]: 'device-project-export-loading-tip',
  [DeviceBusinessState.inTheProjectFileApplication]: 'device-project-import-loading-tip',
  [DeviceBusinessState.theDeviceModeIsSwitched]: 'device-mode-switch-loadingTip',
  [DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults]: 'device-info-reset-setting',
  [DeviceBusinessState.inTheCaptureOrSaveImage]: 'device-capture-save-loading-tip',
  [DeviceBusinessState.isInTheCompressedLog]: 'log-exporting-tips',
  [DeviceBusinessState.backupDataSyn]: 'syncing-tips',
  [DeviceBusinessState.deviceSelfChecking]: 'device-checking-loading-tip',
  [DeviceBusinessState.hdrDoing]: 'hdr-switch-on-tip',
  [DeviceBusinessState.cabinetUpgrading]: 'led-screen-tip-cabinet-upgrade',
  [DeviceBusinessState.isCaptureImage]: 'layer-capture-on-going',
  [DeviceBusinessState.isTake]: 'screen-take-tips',
  [DeviceBusinessState.isInternalSourceConvert]: 'led-screen-tip-internal-source-convert',
  [DeviceBusinessState.isCabinetRotate]: 'led-screen-tip-cabinet-rotate',
  [DeviceBusinessState.isCabinetParamsFixed]: 'led-screen-tip-cabinet-params-fixed',
  [DeviceBusinessState.isScenePresets]: 'presets-apply-loading',
  [DeviceBusinessState.isOnlineCalibration]: 'led-screen-tip-online-calibration',
  [DeviceBusinessState.isCabinetConnection]: 'led-screen-tip-cabinet-connection',
  [DeviceBusinessState.isBCPFileImport]: 'led-screen-tip-BCP-import',
  [DeviceBusinessState.isBCPDelete]: 'led-screen-tip-BCP-delete',
  [DeviceBusinessState.isBCPExport]: 'led-screen-tip-BCP-export',
  [DeviceBusinessState.isReceiveCardRestart]: 'led-screen-tip-cabinet-restart',
  [DeviceBusinessState.isBusy]: 'device-is-busy',
  [DeviceBusinessState.layerModeSwitch]: 'layer-mode-switch',
  [DeviceBusinessState.isStandby]: 'device-status-standby-mode',
  [DeviceBusinessState.isCabinetSizeSetting]: 'cabinet-size-setting-tips',
  [DeviceBusinessState.isTimeConsuming]: 'device-operate-time-consuming',
  [DeviceBusinessState.isDehumidification]: 'device-status-dehumidification',
  [DeviceBusinessState.isApplyRestore]: 'apply-resotre-top',
  [DeviceBusinessState.isCreateRestore]: 'create-restore-tip',
  [DeviceBusinessState.isCapacitySwitch]: 'device-capacity-switch-loading-tip',
  [DeviceBusinessState.isPreviewKeyFraming]: 'keyFrame-previewing',
  [DeviceBusinessState.isSceneKeyFraming]: 'screen-take-tips',
} as const satisfies Partial<Record<DeviceBusinessState, MessageId>>;

export type DeviceStateTip = (typeof STATE_TIPS)[keyof typeof STATE_TIPS];

export const getDeviceStateTip = (status: DeviceBusinessState | undefined): DeviceStateTip | undefined =>
  status === undefined ? undefined : (STATE_TIPS as Partial<Record<DeviceBusinessState, DeviceStateTip>>)[status];

const isOneOf = (states: readonly DeviceBusinessState[], status: DeviceBusinessState | undefined) =>
  status !== undefined && states.includes(status);

const isSwitching = (device: DeviceActivity | undefined) =>
  device?.subStatus?.some((state) => SWITCHING_SUBSTATES.includes(state)) ?? false;

/** Whether the page marks the device and its screens with what it does. What that forbids stands in `obstacles.ts`. */
export const isDeviceLoading = (device: DeviceActivity | undefined) =>
  isOneOf(DEVICE_LOADING_STATES, device?.status) ||
  isOneOf(DEVICE_BLOCKING_STATES, device?.status) ||
  (device?.status === DeviceBusinessState.isBusy && isSwitching(device));

export function getDeviceLoadingState(device: DeviceActivity | undefined): DeviceLoadingState {
  const isTaking = device?.status === DeviceBusinessState.isTake || isSwitching(device);
  return {
    needLoading: isDeviceLoading(device),
    loadingStyle: isTaking ? 'takeLoading' : 'default',
    loadingLabel: getDeviceStateTip(device?.status) ?? 'loading',
  };
}

/** Gives the kind of device that a model is. An unknown model counts as a switcher. */
export function getDeviceSortByModel(modelId: number): DeviceSort {
  if (CONTROL_DEVICE_MODELS.includes(modelId)) return DeviceSort.controlDev;
  if (VIDEO_SPLICER_MODELS.includes(modelId)) return DeviceSort.videoSplicer;
  if (TWO_IN_ONE_MODELS.includes(modelId)) return DeviceSort.controlVideoMerge;
  return DeviceSort.videoSwitch;
}

export function isSwitchModeScreen({ screen }: { screen: ScreenOfDevices | undefined }): boolean {
  const members = (screen?.isSuperScreen && screen.normalScreenList) || [];
  const devices = [screen, ...members].flatMap((part) => part?.deviceList ?? []);
  return devices.length > 0 && devices.every(({ workMode }) => workMode === DeviceWorkMode.switch);
}
