import * as v from 'valibot';
import { id, listOf } from '../../api/contract/fields';
import { changeNamed } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { aboutSection } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { LayerFreezeEvent } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { AlertMessageKey, toLivingMessage, useAlertStore } from '../../foundation/stores/alerts';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { updateDeviceLayerList } from '../changeLayers';

function tellFrozenLayer(sn: string, layerId: number): void {
  const layer = readDeviceLayerList(sn).find((one) => one.layerId === layerId);
  const screen = readDeviceScreenList(sn).find(({ screenId }) => screenId === layer?.layerIdObj.attachScreenId);
  const [layerName, screenName] = [layer?.general.name, screen?.general.name];
  if (!layerName || !screenName) return;

  const msgKey = AlertMessageKey.layerFreezeData;
  const alert = { id: `${sn}-${layerId}-${msgKey}`, msgKey };
  const { updataAlertList, spliceAlertList } = useAlertStore.getState();
  const message = toLivingMessage((formatMessage) =>
    formatMessage({ id: 'layer-event-freeze' }, { layerName, screenName }),
  );
  // A closed alert is forgotten, so that the next freeze of this layer is shown again.
  const onClose = () => spliceAlertList(alert);
  updataAlertList({ ...alert, data: { ...message, type: 'warning', onClose } });
}

const isFreezing = ({ eventType }: { eventType: number }) => eventType === LayerFreezeEvent.freeze;

// Devices leave out a zero, which lets a layer run again.
const EVENTS = listOf({ layerId: id, eventType: v.optional(id, LayerFreezeEvent.unfreeze) });

export const layerFreezeReportHandlers: ReportHandlers = {
  [Tag.layerFreezeEventTag]: aboutSection(Key.layerList, EVENTS, (sn, events) => {
    updateDeviceLayerList(sn, (layers) =>
      changeNamed(layers, 'layerId', events, (layer, event) =>
        mergeReported(layer, { general: { isFreeze: isFreezing(event) ? OnOff.on : OnOff.off } }),
      ),
    );
    for (const { layerId } of events.filter(isFreezing)) tellFrozenLayer(sn, layerId);
  }),
};
