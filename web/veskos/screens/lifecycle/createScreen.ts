import { createOnce } from '../../api/changes/createOnce';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { createNormalScreen, postScreenSuperCreate } from '../../api/endpoints/screens';
import { CONSOLE_CREATE_SEQ } from '../../foundation/config/requestConstants';
import { BindingWay } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { ScreenType } from '../../foundation/enums/screen';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import type { CreationKey } from '../../foundation/types/screenRecord';
import { fetchAllScreenList } from '../model/loadScreens';
import { type ScreenKind, useScreenStore } from '../stores/screenStore';

interface ScreenWish {
  kind: ScreenKind;
  name: string;
  /** The serial numbers of the devices, or for a super screen the guids of its members. */
  members: string[];
  type?: ScreenType;
  creationKey?: CreationKey;
}

/**
 * Creates a screen. Without a failure the guid may still be missing, when the screen was made but could not be read
 * yet, or when another project was opened meanwhile.
 */
export async function createScreen(wish: ScreenWish): Promise<{ guid?: string; failure?: Failure }> {
  const { kind, name, members, type, creationKey } = wish;
  const isSuper = kind === 'superScreen';
  const projectId = getCurrentProjectId();
  const known = new Set(useScreenStore.getState().allScreen.map(({ guid }) => guid));
  const keyBinding = creationKey && buildScreenKeyBinding(creationKey);
  const seq = creationKey ? CONSOLE_CREATE_SEQ : 0;
  const send = (): Promise<ChangeReply> =>
    isSuper
      ? postScreenSuperCreate({ guidList: members, name, keyBinding }, { seq })
      : createNormalScreen({ snList: members, name, type, keyBinding }, { seq });
  const findMade = () =>
    useScreenStore
      .getState()
      .allScreen.find((screen) => !known.has(screen.guid) && screen.isSuperScreen === isSuper && screen.name === name);
  // The reply does not name the screen, and the reports of its devices may be late.
  const isMade = () => findMade() !== undefined;
  const { failure } = await createOnce(JSON.stringify([projectId, wish]), send, fetchAllScreenList, isMade);
  if (failure) return { failure };
  // The screens of the next project may have the same name.
  return getCurrentProjectId() === projectId ? { guid: findMade()?.guid } : {};
}

function buildScreenKeyBinding(key: CreationKey) {
  const projectId = getCurrentProjectId() ?? '';
  return {
    ...key,
    projectId,
    areaType: CommandCategory.screen,
    bindingWay: BindingWay.keyBinding,
    businessObjects: [{ originId: projectId }],
  };
}
