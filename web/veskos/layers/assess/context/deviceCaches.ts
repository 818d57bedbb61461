// What a plug-in is told of its device: everything at its start, and from then on each cache that has changed.
import { keepSame } from '../../../device/reports/listChanges';
import type { Description } from '../../../device/utils/xml/readers';
import { AssessCacheType } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import {
  readDeviceCanvasList,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDevicePictureList,
  readDeviceScreenList,
  readDeviceVpu,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { buildAssessDeviceConfig, buildLayerConfigs, buildSubCardConfigs } from '../caches/capabilityConfigs';
import { buildCropSourceCache, buildInterfaceCache, splitAssessInterfaces } from '../caches/interfaceCache';
import { normalizeAssessLayers } from '../caches/layerCache';
import { buildScreenCache } from '../caches/screenCache';
import { buildCanvasCache, buildLiveBkgCache, buildPictureCache, buildVpuSlotRelations } from '../caches/smallCaches';
import type { AssessableLayer } from '../layerReading';
import { readAssessBaseInfo, readInitDataMode, readLedCanvases } from './deviceFacts';

interface Cache {
  type: AssessCacheType;
  /** The sections from which the cache is made. It is built anew only when one of them has changed. */
  from: readonly ((sn: string) => unknown)[];
  /** Gives nothing for a cache that the device does not have. */
  build(sn: string): readonly unknown[] | undefined;
}

/** The caches in which a plug-in keeps the state of its device, by their names in the message of its start. */
const CACHES = {
  layers: {
    type: AssessCacheType.layerCache,
    from: [readDeviceLayerList],
    build: (sn: string) => normalizeAssessLayers(readDeviceLayerList(sn)),
  },
  screens: {
    type: AssessCacheType.screenCache,
    from: [readDeviceScreenList, readDeviceCanvasList],
    build(sn: string) {
      const screens = readDeviceScreenList(sn).filter(({ enable }) => enable !== OnOff.off);
      const canvases = readInitDataMode(sn) === 'canvas' ? readDeviceCanvasList(sn) : undefined;
      return buildScreenCache(screens, readLedCanvases(sn), canvases);
    },
  },
  interfaces: {
    type: AssessCacheType.interfaceCache,
    from: [readDeviceInterfaceList],
    build(sn: string) {
      const { devicesInterfaceList } = splitAssessInterfaces(readDeviceInterfaceList(sn));
      return buildInterfaceCache(devicesInterfaceList, readAssessBaseInfo(sn), readInitDataMode(sn));
    },
  },
  cropSources: {
    type: AssessCacheType.cropSourceCache,
    from: [readDeviceInterfaceList],
    build: (sn: string) => buildCropSourceCache(splitAssessInterfaces(readDeviceInterfaceList(sn)).storeCropSource),
  },
  pictures: {
    type: AssessCacheType.picCache,
    from: [readDevicePictureList],
    build: (sn: string) => buildPictureCache(readDevicePictureList(sn)),
  },
  canvas: {
    type: AssessCacheType.canvasCache,
    from: [readDeviceCanvasList],
    build: (sn: string) => buildCanvasCache(readDeviceCanvasList(sn), readAssessBaseInfo(sn)),
  },
  livebkgs: {
    type: AssessCacheType.liveBKGCache,
    from: [readDeviceLiveBkgSourceList],
    build: (sn: string) => buildLiveBkgCache(readDeviceLiveBkgSourceList(sn)),
  },
  vpuSlotConfig: {
    type: AssessCacheType.vpuCache,
    from: [readDeviceVpu],
    build(sn: string) {
      const vpu = readDeviceVpu(sn);
      return vpu && readDeviceXml(sn)?.supports('Features.Device.VPU') ? buildVpuSlotRelations(vpu) : undefined;
    },
  },
} satisfies Record<string, Cache>;

export type AssessInitPayload = ReturnType<typeof buildInitPayload>;

/** Tells a plug-in the whole state of its device at once. */
export function buildInitPayload(sn: string, description: Description) {
  const base = readAssessBaseInfo(sn);
  return {
    layers: CACHES.layers.build(sn),
    screens: CACHES.screens.build(sn),
    interfaces: CACHES.interfaces.build(sn),
    cropSources: CACHES.cropSources.build(sn),
    pictures: CACHES.pictures.build(sn),
    livebkgs: CACHES.livebkgs.build(sn),
    subCardConfigs: buildSubCardConfigs(base.subcards, description),
    layerConfigs: buildLayerConfigs(description),
    deviceWorkMode: base.mode?.workMode,
    deviceConfig: buildAssessDeviceConfig(description),
    canvas: CACHES.canvas.build(sn),
    layerWorkMode: base.layerMode,
    senderCapacityMode: base.senderCapacityInfo?.capacity,
    vpuSlotConfig: CACHES.vpuSlotConfig.build(sn),
  };
}

/** What a plug-in knows of each cache: the sections from which it was made, and its text once it was told anew. */
export type ToldCaches = Map<AssessCacheType, { from: readonly unknown[]; text?: string }>;

const readSections = (sn: string, { from }: Cache) => from.map((read) => read(sn));

/** Notes that a plug-in knows all caches as they are now. */
export const noteCaches = (sn: string): ToldCaches =>
  new Map(Object.values(CACHES).map((one) => [one.type, { from: readSections(sn, one) }]));

/**
 * Gives the texts of the caches that have changed since they were told, and notes them as told. A scene stands in place
 * of the device's layers, so that the next call gives those again.
 */
export function takeNews(
  sn: string,
  told: ToldCaches,
  scene?: readonly AssessableLayer[],
): [text: string, type: AssessCacheType][] {
  return Object.values(CACHES).flatMap((one): [string, AssessCacheType][] => {
    const sceneHere = one === CACHES.layers ? scene : undefined;
    const from = sceneHere ? [sceneHere] : readSections(sn, one);
    const old = told.get(one.type);
    if (old && keepSame(old.from, from) === old.from) return [];
    const data = sceneHere ?? one.build(sn);
    if (!data) return [];
    const text = JSON.stringify(data);
    told.set(one.type, { from, text });
    return text === old?.text ? [] : [[text, one.type]];
  });
}
