import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';

/** Finds the input of a layer, if the computer that is plugged in there can be controlled from a console. */
export function findRemoteInput({ sn, source: { general } }: Pick<EditorLayer, 'sn' | 'source'>) {
  if (general.sourceType !== LayerSourceType.input) return undefined;
  return readDeviceInterfaceList(sn).find(
    ({ interfaceId, reverseControl }) => interfaceId === general.sourceId && reverseControl?.enable === OnOff.on,
  );
}
