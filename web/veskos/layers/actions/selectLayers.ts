import { isEqual } from '../../../common/isEqual';
import { tellNewest } from '../../../common/tellNewest';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { putLayersSelect } from '../../api/endpoints/layers';
import { lasting } from '../../api/stores/terms';
import { deviceManager } from '../../device/core/DeviceManager';
import { filterLayersById } from '../../device/layerRules/layerLookup';
import { uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { listComponents } from '../osd/listComponents';
import { unlessEnded } from './editRequests';
import { isExchanging } from './layerExchange';
import { refTo } from './layerRefs';

/**
 * Selects layers on this console, with all texts that they have. The devices are told as well, but the selection stays
 * even when a device refuses to note it.
 */
export function selectLayers(keys: readonly DeviceKey[]): void {
  const { layerList, selectedLayerIdData: old, ...store } = useEditorStore.getState();
  const ids =
    keys.length > 1
      ? filterLayersById(keys, layerList)
          .filter(supportsMultiSelect)
          .map(({ sn, layerId }) => ({ id: layerId, sn }))
      : keys;
  const componentIds = filterLayersById(ids, layerList).flatMap((layer) =>
    listComponents(layer).map(({ componentId }) => componentId),
  );
  if (!isEqual(componentIds, store.selectedComponentIds)) store.setSelectedComponentIds(componentIds);
  if (isEqual(ids, old)) return;
  store.setSelectedLayerIdData(ids);
  // A device whose layers are no longer selected has to be told as well.
  for (const sn of uniqueLayerSns([...ids, ...old])) void sendLayerSelection(sn);
}

function supportsMultiSelect({ sn, layerIdObj }: EditorLayer): boolean {
  const description = readDeviceXml(sn);
  return !description || (description.layer(layerIdObj.type)?.supports('MultiSelect') ?? false);
}

/** Tells a device which of its layers are selected. */
const sendLayerSelection = tellNewest(async (sn, isNewest) => {
  if (!deviceManager.canLoad(sn)) return;
  const isSame = lasting(sn);
  const isStillMeant = () => isSame() && isNewest();
  const own = useEditorStore.getState().selectedLayerIdData.filter((key) => key.sn === sn);
  const body = own.map(({ id }) => ({ layerId: id, selected: OnOff.on }));
  const refs = own.map(({ id }) => refTo({ sn, layerId: id }));
  // The page shows the layers of a preset before the device has them.
  const areComing = filterLayersById(own, useEditorStore.getState().layerList).some(isExchanging);
  // A layer may be clicked in the moment in which a preset or switch takes it away, which is no news.
  const failure = await unlessEnded(refs, await repeatChange(() => putLayersSelect(body, { sn }), { isStillMeant }));
  const isStillSelected = own.every((key) => useEditorStore.getState().selectedLayerIdData.includes(key));
  if (failure && isStillSelected && !areComing) tellRefusal(sn, failure);
});
