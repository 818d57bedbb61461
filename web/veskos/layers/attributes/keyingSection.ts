import { toast } from '../../../kit/toast/toast';
import { putLayersCutout } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersCutout } from '../../api/endpoints/system';
import { findLayer } from '../../device/layerRules/layerLookup';
import { describeLayer, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { formatMessage } from '../../foundation/messages/lookup';
import { checksResources, isSwitchedOn } from '../assess/checkChangedLayers';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { isShaped } from './keyingConflicts';
import { keyingTable, withoutCursor } from './keyingFields';
import { type LayerEntry, layerSetting } from './layerSetting';

const hasResources = checksResources('cutout', {
  logContext: 'layer-cutout',
  isCostly: isSwitchedOn,
  askService: putSystemAuxiliaryAssessLayersCutout,
});

async function checkKeying(sn: string, entries: LayerEntry<'cutout'>[]): Promise<boolean> {
  const { layerList } = useEditorStore.getState();
  const isInConflict = entries.some(({ layerId, cutout }) => {
    const layer = findLayer(layerList, { sn, layerId });
    return layer && isSwitchedOn(cutout, layer.cutout) && isShaped(layer);
  });
  if (isInConflict) toast.warning(formatMessage({ id: 'backup-cut-fill-for-cutout-tip' }));
  return !isInConflict && hasResources(sn, entries);
}

export const keyingSetting = layerSetting('cutout', {
  tag: DeviceReportTag.layerCutoutTag,
  check: checkKeying,
  send: (entries, device) =>
    putLayersCutout(
      entries.map(({ layerId, cutout }) => ({ layerId, cutout: withoutCursor(cutout), sn: device.sn })),
      device,
    ),
});

export const describeKeying = (layer: EditorLayer) => describeLayer(layer, 'CutoutGeneral');

export const keyingSection = section({ ...keyingTable(describeKeying), setting: keyingSetting });
