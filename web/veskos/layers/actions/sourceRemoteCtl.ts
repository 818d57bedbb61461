import { filterLayersById } from '../../device/layerRules/layerLookup';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';

/** Finds the input of a layer, if the computer that is plugged in there can be controlled from a console. */
export function findRemoteInput({ sn, source: { general } }: Pick<EditorLayer, 'sn' | 'source'>) {
  if (general.sourceType !== LayerSourceType.input) return undefined;
  return readDeviceInterfaceList(sn).find(
    ({ interfaceId, reverseControl }) => interfaceId === general.sourceId && reverseControl?.enable === OnOff.on,
  );
}

/** Tells where the computer behind the first of these layers is to be found. Nothing connects to it. */
export function sourceRemoteCtlAction(keys: readonly DeviceKey[]): void {
  const { layerList, setRemoteCtlInfo } = useEditorStore.getState();
  const [layer] = filterLayersById(keys, layerList);
  const input = layer && findRemoteInput(layer);
  if (input?.reverseControl) setRemoteCtlInfo({ ip: input.reverseControl.ip, sourceName: input.general.name });
}
