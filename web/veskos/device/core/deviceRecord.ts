import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { getModelSeries } from '../../foundation/tables/modelSeries';
import type { DeviceRecord, SubcardRecord } from '../../foundation/types/device';

/**
 * Turns the record that a device gives of itself into the two sections that are stored from it: base information and
 * cards. A device without a name gets the default name.
 */
export function toDeviceSections(record: DeviceRecord) {
  const name = record.deviceName || record.general?.name || formatMessage({ id: 'device-default-name-system' });
  const { usb, neutral } = readDeviceBaseInfo(record.sn) ?? {};
  const baseInfo: DeviceRecord = {
    usb,
    neutral,
    ...record,
    // The series is looked up by the model where a device does not tell it.
    seriesType: record.seriesType || (getModelSeries(record.modelId) ?? record.seriesType),
    deviceName: name,
    general: { ...record.general, name },
    subStatus: record.subStatus ?? [],
    subcards: (record.subcards ?? []).map(withClockList),
  };
  return { baseInfo, subcardList: baseInfo.subcards };
}

/** Gives a card its list of clocks. Cards with one clock send it without a list. */
const withClockList = (card: SubcardRecord): SubcardRecord =>
  card.ptpInfo && !Array.isArray(card.ptpInfo) ? { ...card, ptpInfo: [card.ptpInfo] } : card;
