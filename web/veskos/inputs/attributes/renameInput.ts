import { putInterfaceGeneral } from '../../api/endpoints/interfaceFiles';
import { lasting } from '../../api/stores/terms';
import { isInputConnector } from '../../device/connectors/connectorDirection';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { ResourceCategory } from '../../foundation/enums/source';
import { isResourceNameDuplicated } from '../sources/isResourceNameDuplicated';

export const inputNameSetting = interfaceSetting('general', {
  pace: 'end',
  send: putInterfaceGeneral,
});

/**
 * Gives an input or an output a new name, which shows at once. False when another one of its kind has it, which the
 * operator is told.
 */
export async function renameInput(record: DeviceInterface, name: string): Promise<boolean> {
  const { sn, interfaceId } = record;
  const type = isInputConnector(record) ? ResourceCategory.inputInterface : ResourceCategory.outputInterface;
  const question = { sn, name, type, ownId: interfaceId };
  const isSameDevice = lasting(sn);
  if (await isResourceNameDuplicated(question)) return false;
  if (isSameDevice()) void inputNameSetting.set([record], () => ({ name }));
  return true;
}
