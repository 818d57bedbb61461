import { putInterfaceGeneral } from '../../api/endpoints/interfaceFiles';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { ResourceCategory } from '../../foundation/enums/source';
import { isResourceNameDuplicated } from '../sources/isResourceNameDuplicated';

export const inputNameSetting = interfaceSetting('general', {
  pace: 'end',
  send: (entries, _seq, device) => putInterfaceGeneral(entries, device),
});

/**
 * Gives an input or an output a new name, which shows at once. False when another one of its kind has it, which the
 * operator is told.
 */
export async function renameInput(record: DeviceInterface, name: string): Promise<boolean> {
  const { sn, interfaceId } = record;
  const isInput = record.auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input;
  const type = isInput ? ResourceCategory.inputInterface : ResourceCategory.outputInterface;
  const question = { sn, name, type, ownId: interfaceId };
  if (await isResourceNameDuplicated(question)) return false;
  void inputNameSetting.set([record], () => ({ name }));
  return true;
}
