import { HdrMetadataField } from '../../foundation/enums/timing';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';

/** A timing as it is shown number by number. */
export interface EdidAdvanceTiming {
  HTotal: number;
  HActive: number;
  HFrontPorch: number;
  HSyncWidth: number;
  HSyncPolarity: number;
  VTotal: number;
  VActive: number;
  VFrontPorch: number;
  VSyncWidth: number;
  VSyncPolarity: number;
  /** In hertz. */
  RefreshRate: number;
}

/** Shown for an input that receives nothing. The odd width tells it from a real timing. */
const DEFAULT_TIMING: EdidAdvanceTiming = {
  HTotal: 2081,
  HActive: 1921,
  HFrontPorch: 48,
  HSyncWidth: 32,
  HSyncPolarity: 1,
  VTotal: 1119,
  VActive: 1080,
  VFrontPorch: 23,
  VSyncWidth: 10,
  VSyncPolarity: 1,
  RefreshRate: 59.94,
};

export function toEdidAdvanceTiming({ actualTiming }: Pick<InterfaceRecord, 'actualTiming'>): EdidAdvanceTiming {
  const { horizontal: h, vertical: v, refresh } = actualTiming;
  if (!refresh) return DEFAULT_TIMING;
  return {
    HTotal: h.totalTime,
    HActive: h.addTime,
    HFrontPorch: h.frontPorch,
    HSyncWidth: h.sync,
    HSyncPolarity: h.syncPolarity,
    VTotal: v.totalTime,
    VActive: v.addTime,
    VFrontPorch: v.frontPorch,
    VSyncWidth: v.sync,
    VSyncPolarity: v.syncPolarity,
    RefreshRate: refresh,
  };
}

const HDR_METADATA_LABELS: Readonly<Partial<Record<HdrMetadataField, MessageId>>> = {
  [HdrMetadataField.minDisplayMasteringLuminance]: 'device-attribute-minWidth',
  [HdrMetadataField.maxDisplayMasteringLuminance]: 'device-attribute-maxWidth',
  [HdrMetadataField.maximumContentLightLevel]: 'device-attribute-maxLight',
  [HdrMetadataField.maximumFrameAverageLightLevel]: 'device-attribute-minLight',
};

const HDR_METADATA_DEFAULTS = [
  HdrMetadataField.minDisplayMasteringLuminance,
  HdrMetadataField.maxDisplayMasteringLuminance,
  HdrMetadataField.maximumContentLightLevel,
  HdrMetadataField.maximumFrameAverageLightLevel,
].map((type) => ({ type, para: 0 }));

/**
 * The static HDR metadata of a source, with the white point as one row. A source that sends none has unknown values.
 */
export function listHdrMetadata({ metadata }: Pick<InterfaceRecord, 'metadata'>): [label: MessageId, text: string][] {
  const items = metadata?.length ? metadata : HDR_METADATA_DEFAULTS;
  const toText = (para: number | undefined) => (para ? String(para) : EMPTY_VALUE_TEXT);
  const point = [HdrMetadataField.whitePointX, HdrMetadataField.whitePointY].map((field) =>
    toText(items.find(({ type }) => type === field)?.para),
  );
  return [
    ...items.flatMap(({ type, para }): [MessageId, string][] => {
      const label = HDR_METADATA_LABELS[type as HdrMetadataField];
      return label ? [[label, toText(para)]] : [];
    }),
    ['device-attribute-pointCoordinates', point.includes(EMPTY_VALUE_TEXT) ? EMPTY_VALUE_TEXT : point.join(',')],
  ];
}
