import { create } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ScreenGroupKind, ScreenType } from '../../foundation/enums/screen';
import { watchFields } from '../../foundation/stores/storeFields';
import { NO_MULTI_DEVICE_SCREEN_MODELS } from '../../foundation/tables/modelLists';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { useScreenStore } from '../stores/screenStore';

const DEFAULT_SWITCHES = {
  supportMultiCheck: false,
  showAllClear: false,
  showCreate: false,
  multiCheck: true,
  supportScreenDrag: true,
  showDeviceList: false,
  enableSwitch: false,
  supportScreenListClickAway: false,
  supportScreenListOnly: false,
  supportScreenGroup: false,
  screenReadonly: false,
  showSelectedScreenIcon: false,
  isShowViewTrigger: false,
};

type Switches = typeof DEFAULT_SWITCHES;
type Chosen = readonly { id: string; snList: readonly string[] }[];

/** The page that shows the panel sets these. The rows themselves are `screenList` of the screen store. */
interface PanelValues extends Switches {
  selectScreens: Chosen;
  expandedScreenKeys: readonly string[];
  activeGroupKeys: readonly ScreenGroupKind[];
  selectedDeviceList: readonly string[];
  /** Super screens have another name on such a device. */
  isKetlaDevice: boolean;
  screenDataFilter?(screen: ScreenListItem): boolean;
  onClear?(): void;
  onSelect?(screens: Chosen): void;
  onDelete?(screen: ScreenListItem): void;
  onEdit?(screen: ScreenListItem): void;
  onMultiCheck?(isOn: boolean): void;
  onChangeActiveGroupKeys?(keys: readonly ScreenGroupKind[]): void;
  onScreenListExpand?(guids: readonly string[]): void;
  onDeviceListSelect?(snList: readonly string[]): void;
}

interface ScreenListPanelState extends PanelValues {
  /** The switches that are not named go back to their defaults, so no page inherits those of another. */
  setConfig(switches: Partial<Switches>): void;
  setValue<Key extends keyof PanelValues>(key: Key, value: PanelValues[Key]): void;
}

export const useScreenListPanelStore = create<ScreenListPanelState>((set, get) => ({
  ...DEFAULT_SWITCHES,
  selectScreens: [],
  expandedScreenKeys: [],
  activeGroupKeys: [ScreenGroupKind.normal],
  selectedDeviceList: [],
  isKetlaDevice: false,
  setConfig: (switches) => set({ ...DEFAULT_SWITCHES, ...switches }),
  setValue(key, value) {
    if (!isEqual(get()[key], value)) set({ [key]: value });
  },
}));

export function useScreenListPanelConfig() {
  const showMultiDeviceScreen = useDeviceListStore(
    ({ deviceList: [first] }) => !first || !NO_MULTI_DEVICE_SCREEN_MODELS.includes(first.modelId),
  );
  return { ...useScreenListPanelStore(), showMultiDeviceScreen };
}

/** The panel shows what the screen page has chosen and opened. Gives the function that ends it. */
export function syncScreenListPanelSelection(): () => void {
  const { setValue } = useScreenListPanelStore.getState();
  const mirror = (field: 'activeGroupKeys' | 'expandedScreenKeys') =>
    watchFields(useScreenStore, [field], () => setValue(field, useScreenStore.getState()[field]));
  let shown: Chosen = [];

  function showChoice(): void {
    const { currentScreen, selectedDevice } = useScreenStore.getState();
    // An empty screen is on no device yet.
    const snList = currentScreen?.type === ScreenType.null ? [] : selectedDevice;
    const chosen = currentScreen ? [{ id: currentScreen.guid, snList }] : [];
    // A mere report about the screen must not undo what another page has chosen in the panel.
    if (!isEqual(chosen, shown)) setValue('selectScreens', chosen);
    shown = chosen;
  }

  showChoice();
  return stopAll(
    mirror('activeGroupKeys'),
    mirror('expandedScreenKeys'),
    watchFields(useScreenStore, ['currentScreen', 'selectedDevice'], showChoice),
  );
}
