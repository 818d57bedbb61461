// Reads sections of devices for code that has no device manager. Before the page has registered one, there is no data.
import { GlobalInstances } from '../instances/globalInstances';
import { DeviceStoreKey } from './deviceStoreKey';

/** The list for missing sections. It is always the same one, so that a missing section does not look like a change. */
const EMPTY: readonly never[] = Object.freeze([]);

/** The name of the device manager in a container of providers, for the cropping of sources. */
export const DEVICE_MANAGER_PROVIDER_KEY = 'common-business.domain.input-source-crop.device-manager';

export const currentDeviceManager = () => GlobalInstances.getInstance().findDeviceManager();

export const getCurrentProjectId = () => currentDeviceManager()?.currentProjectIdentify;

const read = <Key extends DeviceStoreKey>(sn: string, key: Key) => currentDeviceManager()?.getDeviceStoreByKey(sn, key);

export const readDeviceBaseInfo = (sn: string) => read(sn, DeviceStoreKey.baseInfo);
export const readDeviceXml = (sn: string) => read(sn, DeviceStoreKey.xml);
export const readDeviceVpu = (sn: string) => read(sn, DeviceStoreKey.vpu);
export const readDeviceInterfaceList = (sn: string) => read(sn, DeviceStoreKey.interfaceList) ?? EMPTY;
export const readDeviceScreenList = (sn: string) => read(sn, DeviceStoreKey.screenList) ?? EMPTY;
export const readDeviceSubcardList = (sn: string) => read(sn, DeviceStoreKey.subcardList) ?? EMPTY;
export const readDevicePictureList = (sn: string) => read(sn, DeviceStoreKey.pictureList) ?? EMPTY;
export const readDeviceOsdTemplateList = (sn: string) => read(sn, DeviceStoreKey.osdTemplateList) ?? EMPTY;
export const readDeviceOsdFontList = (sn: string) => read(sn, DeviceStoreKey.osdFontList) ?? EMPTY;
export const readDeviceClockDiff = (sn: string) => read(sn, DeviceStoreKey.clockDiff) ?? 0;
export const readDeviceLiveBkgSourceList = (sn: string) => read(sn, DeviceStoreKey.liveBkgSourceList) ?? EMPTY;
export const readDeviceCanvasList = (sn: string) => read(sn, DeviceStoreKey.canvasList) ?? EMPTY;
export const readDeviceLayerList = (sn: string) => read(sn, DeviceStoreKey.layerList) ?? EMPTY;
export const readDeviceDataLoadList = (sn: string) => read(sn, DeviceStoreKey.dataLoadList) ?? EMPTY;
export const readDeviceDriverDetails = (sn: string) => read(sn, DeviceStoreKey.interfaceDriverDetails) ?? {};
export const getSourceBackup = (sn: string) => read(sn, DeviceStoreKey.sourceBackup)?.sourceBackup;

export const readDeviceSnapshot = (sn: string) => ({
  sn,
  baseInfo: readDeviceBaseInfo(sn),
  xml: readDeviceXml(sn),
  layerList: readDeviceLayerList(sn),
  screenList: readDeviceScreenList(sn),
  interfaceList: readDeviceInterfaceList(sn),
  subcardList: readDeviceSubcardList(sn),
  pictureList: readDevicePictureList(sn),
  liveBkgSourceList: readDeviceLiveBkgSourceList(sn),
  osdTemplateList: readDeviceOsdTemplateList(sn),
  dataLoadList: readDeviceDataLoadList(sn),
});

export type DeviceSnapshot = ReturnType<typeof readDeviceSnapshot>;
