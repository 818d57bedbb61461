import { Select } from 'antd';
import { useContext, useEffect, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { changeOrTell } from '../../api/changes/changeOrTell';
import { type ChangeReply, isSuccess } from '../../api/client/serviceReply';
import { getNodeClock, putNodeClock } from '../../api/endpoints/nodeSettings';
import { getDeviceClockInfo } from '../../device/core/deviceClock';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import type { DeviceWorkMode } from '../../foundation/enums/device';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { TIME_ZONE_NAMES } from '../../foundation/tables/timeZoneNames';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useNow } from '../../foundation/ui/useNow';

const TICK_MS = 1000;

type ClockDevice = Partial<Pick<DeviceRecord, 'sn' | 'nodeId' | 'status' | 'modelId' | 'ip' | 'port' | 'protocol'>> & {
  workMode?: DeviceRecord['mode'] | DeviceWorkMode;
};

const NO_DEVICE: ClockDevice = {};

/** Gives what the clock needs to know of its device. Without a device it is always the same empty record. */
export function pickClockDeviceInfo({
  deviceDataModel,
}: {
  deviceDataModel?: Partial<DeviceRecord> & { SN?: string };
}) {
  if (!deviceDataModel) return NO_DEVICE;
  const { sn, SN, nodeId, status, modelId, ip, port, protocol, mode } = deviceDataModel;
  return { sn: sn ?? SN, nodeId, status, modelId, ip, port, protocol, workMode: mode };
}

/** The section for the time that a device keeps, for its schedules and logs, and for its time zone. */
export function ClockSection({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const device = pickClockDeviceInfo({ deviceDataModel: useDeviceSection(sn, DeviceStoreKey.baseInfo) });
  const clock = useDeviceSection(sn, DeviceStoreKey.clockInfo);
  const aheadMs = useDeviceSection(sn, DeviceStoreKey.clockDiff) ?? 0;
  const [isWaiting, setWaiting] = useState(false);
  const nowMs = useNow(TICK_MS) + aheadMs;
  useEffect(() => void getDeviceClockInfo(sn), [sn]);
  if (!clock) return null;

  /** Sets a part of the clock. No report tells of what another console has set, so the rest is read before each try. */
  async function set(change: () => Partial<{ timestamp: number; zone: string }>): Promise<void> {
    setWaiting(true);
    const { nodeId = DEFAULT_NODE_ID } = device;
    await changeOrTell(sn, async (): Promise<ChangeReply> => {
      const told = await getNodeClock({ nodeId }, { sn });
      return isSuccess(told) ? putNodeClock({ nodeId, time: { ...told.data.time, ...change() } }, { sn }) : told;
    });
    // The time is read back, as the device may have taken another one.
    await getDeviceClockInfo(sn);
    setWaiting(false);
  }

  const { zone } = clock.time;
  const obstacleId = findDeviceObstacle('setting', sn);
  const obstacle = obstacleId && formatMessage({ id: obstacleId });
  const isChinese = locale === LocaleId.zhCN || locale === LocaleId.zhTW;
  const zones = [...new Set([zone, ...Object.keys(TIME_ZONE_NAMES)])].filter(Boolean);
  const zoneLabel = formatMessage({ id: 'panel-time-zone' });
  return (
    <FoldingSection titleId="device-clock-title">
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'panel-time' })}</span>
        <time className="device-time">{formatTime(nowMs, zone, locale)}</time>
      </div>
      <div className="fenn-field-row" data-kind="select" data-field="zone" title={obstacle}>
        <span className="fenn-field-label">{zoneLabel}</span>
        <Select
          showSearch={{ optionFilterProp: 'label' }}
          aria-label={zoneLabel}
          placeholder={formatMessage({ id: 'panel-time-zone-select' })}
          // Without any value, the field would go on showing a zone that was refused.
          value={zone || null}
          disabled={isWaiting || obstacle !== undefined}
          options={zones.map((value) => ({ value, label: (isChinese && TIME_ZONE_NAMES[value]) || value }))}
          onChange={(next) => next && void set(() => ({ zone: next }))}
        />
      </div>
      <KitButton
        data-command="take-over-time"
        loading={isWaiting}
        disabled={obstacle !== undefined}
        title={obstacle}
        onClick={() => void set(() => ({ timestamp: Date.now() }))}
      >
        {formatMessage({ id: 'device-clock-take-over' })}
      </KitButton>
    </FoldingSection>
  );
}

/** Formats a time in a zone. One that the browser does not know is left out. */
function formatTime(timeMs: number, zone: string, locale: string): string {
  const format = { dateStyle: 'medium', timeStyle: 'medium' } as const;
  try {
    return new Intl.DateTimeFormat(locale, { ...format, timeZone: zone || undefined }).format(timeMs);
  } catch {
    return new Intl.DateTimeFormat(locale, format).format(timeMs);
  }
}
