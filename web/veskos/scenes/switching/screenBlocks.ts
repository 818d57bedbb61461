import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { ScreenBlock } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';

type CutTakeBlockReason = 'pgm-scene-loading' | 'take-in-progress' | 'cut-in-progress';

export type SwitchKind = ScreenLoadingType.cut | ScreenLoadingType.take;

const { cut, take } = ScreenLoadingType;

export const isScreenLoadingAs = (guids: readonly string[], type: ScreenLoadingType) =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, loadingType }) => loadingType === type && guids.includes(guid));

/**
 * Why screens cannot be switched, as far as running switches and loads are the reason. One cut may follow another at
 * once.
 */
export function getCutTakeBlockReason(guids: readonly string[], operation: SwitchKind): CutTakeBlockReason | undefined {
  if (useEditorStore.getState().isPgmSceneLoading) return 'pgm-scene-loading';
  if (operation === cut) return isScreenLoadingAs(guids, take) ? 'take-in-progress' : undefined;
  return isScreenLoadingAs(guids, cut) ? 'cut-in-progress' : undefined;
}

/** Notes what the screens are busy with. A screen has one entry at most. */
export function blockScreens(guids: readonly string[], loadingType: ScreenLoadingType): void {
  const { screenBlockList, setScreenBlockList } = useEditorStore.getState();
  const others = screenBlockList.filter(({ guid }) => !guids.includes(guid));
  setScreenBlockList([...others, ...guids.map((guid) => ({ guid, loadingType }))]);
}

export function unblockScreens(guids: readonly string[], types: readonly ScreenLoadingType[]): void {
  const { screenBlockList, setScreenBlockList } = useEditorStore.getState();
  const isDropped = ({ guid, loadingType }: ScreenBlock) => types.includes(loadingType) && guids.includes(guid);
  if (screenBlockList.some(isDropped)) setScreenBlockList(screenBlockList.filter((block) => !isDropped(block)));
}
