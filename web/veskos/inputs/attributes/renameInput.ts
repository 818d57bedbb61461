import { putInterfaceGeneral } from '../../api/endpoints/interfaceFiles';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { ResourceCategory } from '../../foundation/enums/source';
import { isResourceNameDuplicated } from '../sources/isResourceNameDuplicated';

export const inputNameSetting = interfaceSetting('general', {
  pace: 'end',
  send: (entries, _seq, device) => putInterfaceGeneral(entries, device),
});

/** Gives an input a new name, which shows at once. False when another input has it, which the operator is told. */
export async function renameInput(record: DeviceInterface, name: string): Promise<boolean> {
  const { sn, interfaceId } = record;
  const question = { sn, name, type: ResourceCategory.inputInterface, ownId: interfaceId };
  if (await isResourceNameDuplicated(question)) return false;
  void inputNameSetting.set([record], () => ({ name }));
  return true;
}
