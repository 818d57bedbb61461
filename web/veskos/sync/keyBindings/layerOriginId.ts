import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';

export type LayerPlace = Pick<PanelLayerRecord, 'attachScreenUid' | 'region' | 'deviceSn'>;

/** What a layer's binding has as its origin. The service stores this text. */
export const getLayerOriginId = ({ attachScreenUid, region, deviceSn }: LayerPlace) =>
  `${attachScreenUid}_${region}_${deviceSn}`;

export const getOriginScreenUid = (originId: string) => originId.split('_')[0] ?? '';

/** The layers of one region share their keys, whichever device they are on. */
export const isSameRegion = (a: string, b: string) => a.split('_', 2).join() === b.split('_', 2).join();

/** Whether the origin of a layer's binding names this device. A custom habit may name nothing else. */
export const isOriginOnDevice = (originId: string, sn: string) => originId === sn || originId.endsWith(`_${sn}`);
