import type { ReactNode } from 'react';
import { create } from 'zustand';
import { randomUuid } from '../ids/random';
import { type FormatMessage, formatMessage, type MessageId } from '../messages/lookup';
import { getCurrentProjectId } from './readDeviceSections';

/** The kind of an alert. */
export enum AlertMessageKey {
  deviceAdvancedJointControlBusyNp = 'deviceAdvancedJointControlBusyNp',
  cardErrorTips = 'cardErrorTips',
  currHotBackupData = 'currHotBackupData',
  layerFreezeData = 'layerFreezeData',
  DevicePowerOnSelfCheckAlert = 'DevicePowerOnSelfCheckAlert',
  FiberMixedAlert = 'FiberMixedAlert',
  sdiMatrixSetting = 'sdiMatrixSetting',
  genlockPanelAlert = 'genlockPanelAlert',
  importInterruptAlert = 'importInterruptAlert',
  sourceDroppedAlert = 'sourceDroppedAlert',
  orlanminiSwitchControlOfflineAlert = 'orlanminiSwitchControlOfflineAlert',
  orlanminiNoLocalBindingAlert = 'orlanminiNoLocalBindingAlert',
  orlanminiBoundDeviceOfflineAlert = 'orlanminiBoundDeviceOfflineAlert',
  vpuBorrowRelationInvalid = 'vpuBorrowRelationInvalid',
  sourceEchoLimit = 'sourceEchoLimit',
  liveBKGInterlacedSourceAlert = 'liveBKGInterlacedSourceAlert',
  deviceClearGrayAlert = 'deviceClearGrayAlert',
  fanAlarmAlert = 'fanAlarmAlert',
  dustEnvAlarmAlert = 'dustEnvAlarmAlert',
  danteControllerResetAlert = 'danteControllerResetAlert',
  danteModuleUpgradeAlert = 'danteModuleUpgradeAlert',
}

/** How alerts are found for removal. Both modes compare for equality: `equal` takes the first, `contain` all. */
export enum AlertMatchMode {
  equal = 'equal',
  contain = 'contain',
}

/** The contents of the alert bar. */
export interface AlertContent {
  message: ReactNode;
  /** Gives the message in the language of the views. Missing where a view writes the alert anew for each language. */
  translate?(formatMessage: FormatMessage): string;
  type: 'warning' | 'info' | 'error';
  onClose?: () => void;
  /** The action that the list of alerts offers the operator. */
  action?: { textId: MessageId; run(): void };
}

/** Makes a message that follows a change of language, for alerts that no view writes. */
export const toLivingMessage = (translate: (format: FormatMessage) => string) => ({
  message: translate(formatMessage),
  translate,
});

export interface AlertRecord {
  id: string;
  /** An `AlertMessageKey`, or a made-up text for an alert that was added without a key. */
  msgKey: string;
  data: AlertContent;
  /** Whether the alert is shown. A hidden one stays in the list, so that the same condition does not raise it again. */
  isShow: boolean;
  /** The project that was open when the alert was added or changed last. */
  projectId?: string;
  /** The pages on which the bar shows the alert. */
  showPage?: readonly string[];
}

/** Names an alert by its `id` or, without one, all alerts with this `msgKey`. */
export type AlertRequest = Partial<AlertRecord>;

export interface AlertStore {
  /** All alerts, the newest first. */
  alertList: readonly AlertRecord[];
  /** Adds the alert unless it is in the list already, shown or hidden. */
  setAlertList(request: AlertRequest): AlertRecord | undefined;
  /** Changes the alert in its place in the list, or adds it. */
  updataAlertList(request: AlertRequest): AlertRecord | undefined;
  /** Hides the alert, which stays in the list. */
  removeAlertList(request: AlertRequest): void;
  /** Removes the alert from the list. */
  spliceAlertList(request: AlertRequest & { masKeyType?: AlertMatchMode }): void;
}

export const useAlertStore = create<AlertStore>()((set, get) => {
  const findAll = ({ id, msgKey }: AlertRequest) =>
    get().alertList.filter((alert) => (id ? alert.id === id : alert.msgKey === msgKey));

  return {
    alertList: [],

    setAlertList(request) {
      const [stored] = findAll(request);
      if (stored || !request.data) return stored;
      const added = createAlert(request, request.data);
      set({ alertList: [added, ...get().alertList] });
      return added;
    },

    updataAlertList(request) {
      const [stored] = findAll(request);
      if (!stored || !request.data) return get().setAlertList(request);
      const updated = updateAlert(stored, request, request.data);
      set({ alertList: get().alertList.map((alert) => (alert === stored ? updated : alert)) });
      return updated;
    },

    removeAlertList(request) {
      const hidden = findAll(request);
      if (hidden.length === 0) return;
      set({
        alertList: get().alertList.map((alert) => (hidden.includes(alert) ? { ...alert, isShow: false } : alert)),
      });
    },

    spliceAlertList(request) {
      const matches = findAll(request);
      const removed = request.masKeyType === AlertMatchMode.contain ? matches : matches.slice(0, 1);
      if (removed.length > 0) set({ alertList: get().alertList.filter((alert) => !removed.includes(alert)) });
    },
  };
});

function createAlert(request: AlertRequest, data: AlertContent): AlertRecord {
  const uuid = randomUuid();
  const identity = { id: request.id || uuid, msgKey: request.msgKey || uuid };
  return { ...request, ...identity, data, isShow: true, projectId: getCurrentProjectId() };
}

function updateAlert(stored: AlertRecord, request: AlertRequest, data: AlertContent): AlertRecord {
  // An alert that the operator has closed stays closed, unless the SDI matrix has a new message.
  const isNews = stored.msgKey === AlertMessageKey.sdiMatrixSetting && stored.data.message !== data.message;
  const identity = { id: stored.id, msgKey: request.msgKey || stored.msgKey };
  // The device may have joined another project since, and there its warning is news.
  const projectId = getCurrentProjectId() ?? stored.projectId;
  return { ...stored, ...request, ...identity, data, isShow: stored.isShow || isNews, projectId };
}
