import { deviceManager } from '../../../device/core/DeviceManager';
import { xmlCousumeCur } from '../../../device/utils/xml/XmlUtils';
import { buildPanelLayout } from '../../../devices/rearPanel/layout/buildPanelLayout';
import { completeFixedSlots, getFixedSlotIndexes } from '../../../devices/rearPanel/layout/fixedSlots';
import type { PanelLayout } from '../../../devices/rearPanel/layout/panelLayout';
import { listPanelSockets } from '../../../devices/rearPanel/panelSockets';
import { hasCardPanel } from '../../../devices/rearPanel/useDevicePanelConfig';
import { ConnectorPluginMode } from '../../../foundation/enums/cards';
import { logger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';

/** Lays out the rear panel of a device. Calls back once, with nothing for a model that has none or when it fails. */
export async function loadProductionPanelConfig(
  given: DeviceRecord,
  onDone: (layout?: PanelLayout) => void,
): Promise<void> {
  onDone(
    await layOut(readDeviceBaseInfo(given.sn) ?? given).catch((error: unknown) => {
      logger.error('获取配置数据失败:', error);
      return undefined;
    }),
  );
}

async function layOut({ sn, modelId: model, subcards }: DeviceRecord): Promise<PanelLayout | undefined> {
  if (!hasCardPanel(model)) return undefined;
  const modelId = Number(model);
  const cards = subcards?.length ? subcards : (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.subcardList) ?? []);
  const description = await xmlCousumeCur.getCurDevice(sn);
  const isPlugin = description?.feature()?.number('ConnectorPluginMode') === ConnectorPluginMode.plugin_type;
  const layout = buildPanelLayout({ modelId, cards, description, isPlugin, sockets: listPanelSockets(sn) });
  return completeFixedSlots(layout, modelId, getFixedSlotIndexes(description));
}
