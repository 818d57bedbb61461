import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';

export interface TimeZoneEntry {
  Name: string;
  Value: string;
  /** The difference to UTC in minutes, positive to the east. */
  Offset: number;
}

/** The names that devices give, in Chinese. A zone that is missing here keeps its own name. */
const CHINESE_NAMES: Readonly<Record<string, string>> = {
  'Abu Dhabi': '阿布扎比',
  Alaska: '阿拉斯加',
  Anchorage: '安克雷奇',
  Arizona: '亚利桑那',
  Athens: '雅典',
  'Atlantic Time (Canada)': '大西洋时间（加拿大）',
  Auckland: '奥克兰',
  Baghdad: '巴格达',
  Bangkok: '曼谷',
  Beijing: '北京',
  Berlin: '柏林',
  Brisbane: '布里斯班',
  'Buenos Aires': '布宜诺斯艾利斯',
  Cairo: '开罗',
  'Central Time (US and Canada)': '中部时间（美国和加拿大）',
  'Coordinated Universal Time': '协调世界时',
  Dhaka: '达卡',
  Dubai: '迪拜',
  'Eastern Time (US and Canada)': '东部时间（美国和加拿大）',
  Hawaii: '夏威夷',
  'Hong Kong': '香港',
  Istanbul: '伊斯坦布尔',
  Jakarta: '雅加达',
  Karachi: '卡拉奇',
  Kathmandu: '加德满都',
  Lisbon: '里斯本',
  London: '伦敦',
  Madrid: '马德里',
  Moscow: '莫斯科',
  'Mountain Time (US and Canada)': '山地时间（美国和加拿大）',
  Mumbai: '孟买',
  'New Delhi': '新德里',
  Newfoundland: '纽芬兰',
  'Pacific Time (US and Canada)': '太平洋时间（美国和加拿大）',
  Paris: '巴黎',
  Rome: '罗马',
  'Sao Paulo': '圣保罗',
  Seoul: '首尔',
  Singapore: '新加坡',
  Sydney: '悉尼',
  Taipei: '台北',
  Tehran: '德黑兰',
  Tokyo: '东京',
  UTC: '协调世界时',
};

const twoDigits = (count: number) => String(count).padStart(2, '0');

/** Gives the zones as the operator reads them, such as "(UTC+05:30) Mumbai". */
export const toTimeZoneOptions = (zones: readonly TimeZoneEntry[], language: string) =>
  zones.map(({ Name: name, Value: value, Offset: offset }) => {
    const minutes = Math.abs(offset);
    const distance = `${offset < 0 ? '-' : '+'}${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`;
    const shownName = language.includes('zh') ? (CHINESE_NAMES[name] ?? name) : name;
    return { value, label: `(UTC${distance}) ${shownName}` };
  });

/** Gives the time zones that the clocks of a device can show. */
export const readTimeZones = (sn: string): TimeZoneEntry[] =>
  (readDeviceXml(sn)?.layer(LayerTypeBit.osd)?.list('OSD.Text.TimeZones.TimeZone') ?? []).map((zone) => ({
    Name: zone.text('Name') ?? '',
    Value: zone.text('Value') ?? '',
    Offset: zone.number('Offset') ?? 0,
  }));
