// The number and the name by which the operator knows a layer.

import { putLayersGeneral, putLayersSerial } from '../../api/endpoints/layers';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { layerDisplayNumber } from '../../device/layerRules/layerNumber';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { layerSetting, sendEach } from './layerSetting';

export const serialSetting = layerSetting('serial', {
  send: putLayersSerial,
  tag: DeviceReportTag.layerSerialTag,
  pace: 'end',
});

const UNNUMBERED_TYPES: readonly LayerTypeBit[] = [
  LayerTypeBit.bkg,
  LayerTypeBit.cut,
  LayerTypeBit.echo,
  LayerTypeBit.osd,
];

/**
 * Finds the number under which the device and all views show a layer. Gives nothing for a kind without numbers. The
 * number is not the `serial` on every device.
 */
export function findLayerNumber(layer: EditorLayer): number | undefined {
  if (UNNUMBERED_TYPES.includes(layer.layerIdObj.type)) return undefined;
  return layerDisplayNumber(layer, readDeviceXml(layer.sn)) || undefined;
}

/** Finds what is wrong with a number for this layer. Each region of a screen has its own numbers on each device. */
export function findSerialFlaw(layer: EditorLayer, serial: number): MessageId | undefined {
  const { screenGuid, sceneType } = layer.layerIdObj;
  const isTaken = getScreenLayers(screenGuid, useEditorStore.getState().layerList, [sceneType]).some(
    (other) =>
      other.sn === layer.sn &&
      other.layerId !== layer.layerId &&
      other.enable === OnOff.on &&
      findLayerNumber(other) === serial,
  );
  return isTaken ? 'layer-serial-error-tip' : undefined;
}

export const nameSetting = layerSetting('general', {
  pace: 'end',
  send: sendEach(putLayersGeneral, ({ layerId, general: { name } }) => ({ layerId, general: { name } })),
});
