import { keepSame } from '../../device/reports/listChanges';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import { isAmong, type ScreenOutput } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';

/** Makes a screen the current one from its view. The view stays where it is, since the pointer is in it. */
export function activateScreenView(guid: string): void {
  if (guid === useScreenStore.getState().selectedId) return;
  useScreenStore.setState({ selectedId: guid, selectedType: 'canvasSelect' });
}

/** Selects outputs of a screen. Only the current screen has a selection, so this screen becomes the current one. */
export function selectOutputs(guid: string, keys: readonly string[]): void {
  activateScreenView(guid);
  storeSelection(keys);
}

export const readSelectedKeys = () => useScreenStore.getState().selectInterfaces.map(bottomInterfaceKey);

/** The output of the current screen as it is now. */
export const findSelectedOutput = (output: ScreenOutput): ScreenOutput | undefined =>
  useScreenStore.getState().currentScreen?.mosaic.outputs.find(isAmong([bottomInterfaceKey(output)]));

/**
 * Keeps the selected outputs as the screen has them. One that is gone leaves the selection. Gives the function that
 * ends this.
 */
export function followOutputSelection(): () => void {
  let guid = useScreenStore.getState().currentScreen?.guid;
  return watchFields(useScreenStore, ['currentScreen'], () => {
    const before = guid;
    guid = useScreenStore.getState().currentScreen?.guid;
    storeSelection(guid === before ? readSelectedKeys() : []);
  });
}

function storeSelection(keys: readonly string[]): void {
  const { currentScreen, selectInterfaces } = useScreenStore.getState();
  const outputs = currentScreen?.mosaic.outputs.filter((output) => keys.includes(bottomInterfaceKey(output))) ?? [];
  writeChangedFields(useScreenStore, { selectInterfaces: keepSame(selectInterfaces, outputs) });
}
