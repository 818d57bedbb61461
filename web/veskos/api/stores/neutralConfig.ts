// The names under which consoles and devices are sold. There may be others than the maker's. A page edits them.
import { createStore } from 'zustand/vanilla';
import { type ModelId, NeutralConfigMode } from '../../foundation/enums/device';
import { formatMessage } from '../../foundation/messages/lookup';
import { getDeviceModelDisplayName } from './deviceModelName';

/**
 * Loading gives both fields the same local address, so the loaded picture is still known after
 * `logoUrl` alone has been changed.
 */
export interface SoftwareLook {
  logoUrl: string;
  defaultLogo?: string;
}

export interface HardwareLook {
  picUrl: string;
  defaultPic?: string;
}

/**
 * The data without the setters, so that the setters and the source can take their types from it.
 */
interface NeutralConfigFields {
  deviceTreeData: readonly unknown[];
  baseInfo: { mode: NeutralConfigMode; identification: string };
  softwareDataList: readonly SoftwareLook[];
  hardwareDataList: readonly HardwareLook[];
  neutralSoftwareDataList: readonly SoftwareLook[];
}

interface NeutralConfigState extends NeutralConfigFields {
  setDeviceTreeData(deviceTreeData: NeutralConfigFields['deviceTreeData']): void;
  setBaseInfo(baseInfo: NeutralConfigFields['baseInfo']): void;
  setSoftwareDataList(softwareDataList: readonly SoftwareLook[]): void;
  setHardwareDataList(hardwareDataList: readonly HardwareLook[]): void;
  setNeutralSoftwareDataList(neutralSoftwareDataList: readonly SoftwareLook[]): void;
}

/**
 * Until something is loaded, readers find factory mode and empty lists. Each setter replaces its
 * field as a whole and leaves the others as they are.
 */
export const useNeutralConfigStore = createStore<NeutralConfigState>((set) => ({
  deviceTreeData: [],
  baseInfo: { mode: NeutralConfigMode.factory, identification: '' },
  softwareDataList: [],
  hardwareDataList: [],
  neutralSoftwareDataList: [],
  setDeviceTreeData: (deviceTreeData) => set({ deviceTreeData }),
  setBaseInfo: (baseInfo) => set({ baseInfo }),
  setSoftwareDataList: (softwareDataList) => set({ softwareDataList }),
  setHardwareDataList: (hardwareDataList) => set({ hardwareDataList }),
  setNeutralSoftwareDataList: (neutralSoftwareDataList) => set({ neutralSoftwareDataList }),
}));

/**
 * Where the data comes from. If one of the two reads rejects, the load rejects too; only a
 * rejected picture is absorbed.
 */
interface NeutralConfigSource {
  readCustomData(): Promise<{
    baseInfoData: NeutralConfigFields['baseInfo'];
    softwareData: readonly SoftwareLook[];
    hardwareData: readonly HardwareLook[];
  }>;
  readNeutralData(): Promise<readonly SoftwareLook[]>;
  /** Fetches a picture and gives an address at which the page can show it. */
  toLocalImage(url: string): Promise<string>;
}

/** Fills the page. A picture that cannot be had is left out. */
export async function loadNeutralConfig(source: NeutralConfigSource): Promise<void> {
  // Caught for each picture, because one rejection would otherwise make `Promise.all` reject and
  // lose the whole list.
  const toLocal = (url: string) => source.toLocalImage(url).catch(() => '');
  const { baseInfoData: baseInfo, softwareData, hardwareData } = await source.readCustomData();
  // Fetches the pictures of this list side by side and keeps their order. Those of the hardware
  // begin only when all of these have settled.
  const softwareDataList = await Promise.all(
    softwareData.map(async (item) => {
      const logoUrl = await toLocal(item.logoUrl);
      return { ...item, logoUrl, defaultLogo: logoUrl };
    }),
  );
  const hardwareDataList = await Promise.all(
    hardwareData.map(async (item) => {
      const picUrl = await toLocal(item.picUrl);
      return { ...item, picUrl, defaultPic: picUrl };
    }),
  );
  const neutralSoftwareDataList = await source.readNeutralData();
  // Written once, after everything has been read, so a failed read leaves the former state in
  // place and subscribers get all four values from the same load. `deviceTreeData` and the setters
  // stay, since `setState` merges.
  useNeutralConfigStore.setState({ neutralSoftwareDataList, baseInfo, softwareDataList, hardwareDataList });
}

export enum CustomAttributeType {
  software = 1,
  hardware = 2,
}

export enum DeviceCustomType {
  brandModel = 1,
  picture = 2,
}

/**
 * An attribute counts only if its mode is that of the configuration, so entries for other modes
 * can stand in the list without effect.
 */
export interface NeutralConfiguration {
  mode: NeutralConfigMode;
  company: {
    customAttribute: readonly {
      mode: NeutralConfigMode;
      type: CustomAttributeType;
      /** A locale id. */
      language: string;
      deviceCustom: readonly { type: DeviceCustomType; value: string }[];
    }[];
  };
}

/** The model's name as the configuration has it in this language. */
export function getBrandModelName(
  configuration: NeutralConfiguration | undefined,
  device: { modelId: ModelId },
  locale: string,
): string {
  // Serves twice: without a configuration, and when the configuration has no name for the model.
  const standard = getDeviceModelDisplayName(device);
  if (!configuration) return standard;
  const { mode, company } = configuration;
  // The first entry with the right mode, type and language decides. If it holds no model name,
  // later entries like it are not looked at.
  const value = company.customAttribute
    .find((entry) => entry.mode === mode && entry.type === CustomAttributeType.hardware && entry.language === locale)
    ?.deviceCustom.find(({ type }) => type === DeviceCustomType.brandModel)?.value;
  // An empty value counts as no name, hence `||`. Without a name, neutral mode gives a translated
  // text, and the other modes give the standard name, such as 'Fyrn3'.
  return (
    value || (mode === NeutralConfigMode.neutral ? formatMessage({ id: 'neutral-config-mode-neutral' }) : standard)
  );
}
