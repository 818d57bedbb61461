import { createStore } from 'zustand/vanilla';
import type { PluginUpgradeState } from '../../foundation/enums/plugins';
import { logger } from '../../foundation/logging/logger';
import type { DeviceRecord } from '../../foundation/types/device';
import { createSetters, type Setters } from './createSetters';

/** The messages by which the main page fills the companion's lists. */
export enum PlugInModelTag {
  deviceTag = 'deviceTag',
  projectTag = 'projectTag',
  miniDeviceListTag = 'miniDeviceListTag',
}

/** A device with all that the companion's windows need to list it and to reach it. */
export interface PlugInDevice
  extends Pick<
    DeviceRecord,
    'sn' | 'deviceName' | 'ip' | 'port' | 'protocol' | 'nodeId' | 'modelId' | 'online' | 'neutral'
  > {
  isVirtual: boolean;
  /** The cards of the device, on which the name of its model depends. */
  subcards: readonly { name: string }[];
}

/** The progress of the upgrade of one device's plug-in. The rate is in per cent. */
export interface PluginUpgradeEntry {
  sn: string;
  result: PluginUpgradeState;
  rate: number;
}

export interface PlugInProject {
  identify: string;
  /** The tab that comes first: "device" for the switchers, and otherwise the small desks. */
  menu: string;
  name: string;
  type: string;
}

interface Models {
  /** The switchers of the open project. */
  deviceListModel: readonly PlugInDevice[];
  projectInfoModel: PlugInProject;
  orlanminiDeviceList: readonly PlugInDevice[];
}

interface Fields {
  /** The folder of a file that the companion has exported. */
  tempPath: string;
  plugInExportFileName: string;
  /** The progress of the upgrade of each device's companion. */
  plugInUpgradeResult: readonly PluginUpgradeEntry[];
  /** The devices to which a package is on its way. */
  plugInUpgradeSn: readonly string[];
  /** The time of the last refresh, in milliseconds. */
  refreshTime: number;
  isLoading: boolean;
}

export const PLUGIN_MODEL_DEFAULTS: Models = {
  deviceListModel: [],
  projectInfoModel: { identify: '', menu: '', name: '', type: '' },
  orlanminiDeviceList: [],
};

export const PLUGIN_MODEL_TAG_FIELDS: Readonly<Partial<Record<string, keyof Models>>> = {
  [PlugInModelTag.deviceTag]: 'deviceListModel',
  [PlugInModelTag.projectTag]: 'projectInfoModel',
  [PlugInModelTag.miniDeviceListTag]: 'orlanminiDeviceList',
};

const createFields = (): Fields => ({
  tempPath: '',
  plugInExportFileName: '',
  plugInUpgradeResult: [],
  plugInUpgradeSn: [],
  refreshTime: Date.now(),
  isLoading: false,
});

interface PlugInState extends Models, Fields, Setters<Fields, keyof Fields> {
  plugInSetter(update: { tag: string; data: unknown }): void;
  /** Forgets the project. Upgrades that are under way stay. */
  retSetModel(): void;
}

/** The store of the companion's pages: what they know of the console, and what they are doing. */
export const plugInModel = createStore<PlugInState>((set) => {
  const fields = createFields();
  return {
    ...PLUGIN_MODEL_DEFAULTS,
    ...fields,
    ...createSetters<Fields, keyof Fields>(set, Object.keys(fields) as (keyof Fields)[]),
    plugInSetter({ tag, data }) {
      const field = PLUGIN_MODEL_TAG_FIELDS[tag];
      if (field) set({ [field]: data });
      else logger.warn(`[plugInModel] missing model mapping for tag=${tag}`);
    },
    retSetModel: () => set(PLUGIN_MODEL_DEFAULTS),
  };
});
