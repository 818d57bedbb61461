import { isSuccess } from '../../api/client/serviceReply';
import { postSystemAuxiliaryQueryResourceId } from '../../api/endpoints/system';
import { ResourceCategory } from '../../foundation/enums/source';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { readScreen } from '../stores/screenStore';

/** The outputs that a screen would lose with these devices, as keys. */
export function listLeavingOutputs(guid: string | undefined, snList: readonly string[]): string[] {
  const screen = readScreen(guid);
  if (!screen || screen.isSuperScreen) return [];
  return screen.mosaic.outputs.filter(({ sn }) => snList.includes(sn)).map(bottomInterfaceKey);
}

/** The names of the screens that share any of these interfaces with something else. A failure names none. */
export async function findScreensSharingInterfaces(interfaceKeys: readonly string[]): Promise<string[]> {
  if (interfaceKeys.length === 0) return [];
  const reply = await postSystemAuxiliaryQueryResourceId(
    interfaceKeys.map((key) => {
      const [sn = '', resoureId = ''] = key.split('_');
      return { resourceType: 'interface' as const, resoureId, sn };
    }),
  );
  if (!isSuccess(reply)) return [];
  return (reply.data ?? [])
    .flatMap(({ resource }) => resource)
    .filter(({ useList }) => useList.length > 1)
    .flatMap(({ useList }) => useList.filter(({ type }) => type === ResourceCategory.screenType))
    .map(({ name }) => name);
}
