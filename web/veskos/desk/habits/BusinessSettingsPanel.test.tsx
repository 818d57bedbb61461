// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import type { KeyBusinessItem } from '../keys/businessItems';
import { useBizModelStore } from '../stores/bizModelStore';
import { type ConsoleConfigState, useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { BusinessSettingsPanel } from './BusinessSettingsPanel';

// The stores are module state and outlive a test. The `true` replaces the state instead of
// merging, so nothing that an earlier test added remains. The promise is returned so that the
// messages are there before the first render.
beforeEach(() => {
  useBizModelStore.setState(useBizModelStore.getInitialState(), true);
  useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  CustomConfigStore.setState(CustomConfigStore.getInitialState(), true);
  return showPageLanguage(LocaleId.enUS);
});
afterEach(async () => {
  cleanup();
  // The panel loads the code that reads sources only when it asks for some.
  await vi.dynamicImportSettled();
});

/**
 * The id equals the name, so a test can expect names where ids are passed. The numbers at the end
 * are the keys it lies on, none if left out. The fixed tab and device are what the panel compares
 * with the chosen ones.
 */
const item = (name: string, areaType: Area, ...keyPosition: number[]): KeyBusinessItem => ({
  id: name,
  name,
  keyPosition,
  areaType,
  signalType: Tab.InputSource,
  deviceSn: 'A',
});

/**
 * The given state is spread last, so a test can also take the device away with `undefined`. The
 * store is merged and not reset, so a second call within a test keeps what the first one set,
 * unless it sets that again.
 */
function show({ defaultHabit = false, ...state }: Partial<ConsoleConfigState> & { defaultHabit?: boolean }) {
  const selectedHabitConfig = { id: 2, configId: 1, defaultHabit, keyPositions: [] };
  useConsoleConfigStore.setState({ selectedHabitConfig, selectDeviceSn: 'A', ...state });
  const clearing = { onBizBindClear: vi.fn(async () => undefined), onBindClear: vi.fn() };
  const calls = { ...clearing, onRebind: vi.fn(), onChangeSourceType: vi.fn() };
  render(<BusinessSettingsPanel {...calls} backTo={vi.fn()} />, {
    wrapper: PageLanguageProvider,
  });
  // Read anew at each call, in the order in which the panel lists its groups.
  const titles = () => ['SCREEN', 'SIGNAL', 'PRESET'].filter((title) => screen.queryByText(title));
  return { ...calls, titles };
}

const LISTS = {
  screenListModel: [item('Main', Area.screen, 1, 3), item('Side', Area.screen)],
  presetListModel: [item('Opening', Area.preset)],
};

// A device is chosen here, but all lists are empty, so neither the groups nor the batch form are
// drawn.
test('without any object there is nothing but the way back', () => {
  const { titles } = show({});
  expect(titles()).toEqual([]);
  expect(screen.getByText('No presets')).toBeTruthy();
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

// The lists alone do not show the groups while no device is chosen. Afterwards the empty presets
// drop out, while the group of sources stays although it is empty too, since the choice of device
// and kind is drawn in it.
test('the kinds are listed once a device is chosen, and the sources always', () => {
  expect(show({ ...LISTS, selectDeviceSn: undefined }).titles()).toEqual([]);
  cleanup();
  const { titles } = show({ ...LISTS, presetListModel: [] });
  expect(titles()).toEqual(['SCREEN', 'SIGNAL']);
});

// The camera belongs to device A and the input sources, so each choice fails one of the two
// comparisons. The second one names the tab again because the store still holds the gallery from
// the round before.
test('the sources of another kind or device are not offered as those of the chosen one', () => {
  const inputListModel = [item('Camera', Area.input)];
  show({ ...LISTS, inputListModel });
  expect(screen.queryByTitle('Camera')).toBeTruthy();
  for (const choice of [
    { currentAttrIndex: Tab.Gallery },
    { selectDeviceSn: 'B', currentAttrIndex: Tab.InputSource },
  ]) {
    cleanup();
    show({ ...LISTS, inputListModel, ...choice });
    expect(screen.queryByTitle('Camera')).toBeNull();
  }
});

// The gallery is not in `signalTypeList`, so the effect in the choice of sources takes the first
// tab. On the small console it only sets the store and leaves the callback out.
test('a kind of sources that is no longer offered gives way to the first one', () => {
  const inputs = [item('Camera', Area.input)];
  const lists = { ...LISTS, inputListModel: inputs, inputSourceMapModel: { [Tab.InputSource]: inputs } };
  const signalTypeList = [Tab.InputSource, Tab.Screen];
  for (const consoleType of [ConsoleType.orlan, ConsoleType.orlanmini]) {
    const { onChangeSourceType } = show({ ...lists, signalTypeList, currentAttrIndex: Tab.Gallery, consoleType });
    expect(useConsoleConfigStore.getState().currentAttrIndex).toBe(Tab.InputSource);
    expect(screen.queryByTitle('Camera')).toBeTruthy();
    // This would change what the keys of the small console show.
    expect(onChangeSourceType).toHaveBeenCalledTimes(consoleType === ConsoleType.orlanmini ? 0 : 1);
    cleanup();
  }
});

test('a chosen object is taken off its keys after a question, and a default habit warns that it needs one', async () => {
  const { onBizBindClear } = show({ ...LISTS, defaultHabit: true });
  const readCounts = () => screen.getAllByTitle(/Main|Side/).map(({ textContent }) => textContent);
  // Main lies on keys 1 and 3, which makes 2. Side lies on none, but in a default habit the count
  // is at least 1.
  expect(readCounts()).toEqual(['Mainx 2', 'Sidex 1']);
  const [clear] = screen.getAllByText('Clear', { selector: 'button *' });
  // The first clear button is that of the screens. It is looked at again on each call, as it is
  // enabled only once an object is picked.
  const isDisabled = () => clear?.closest('button')?.disabled;
  expect(isDisabled()).toBe(true);

  fireEvent.click(screen.getByTitle('Main'));
  expect(isDisabled()).toBe(false);
  fireEvent.click(clear as HTMLElement);
  expect(screen.getByText('Do you want to clear Main binding?')).toBeTruthy();
  fireEvent.click(screen.getByText('Yes'));
  // The mock resolves to `undefined`, which stands for no failure. Only then does the panel warn,
  // and only in a default habit.
  await expect.poll(() => toastStore.getState().newest?.text).toBe('Please keep at least one binding.');
  expect(onBizBindClear).toHaveBeenCalledWith(Area.screen, [{ id: 'Main', originId: '', type: undefined }]);
});

// The first change empties the list of picked objects. The second changes the key of the whole
// panel, so React mounts it anew and the open question goes with the old one.
test.for([
  ['the chosen object is gone', 'Clear', () => CustomConfigStore.setState({ waitBindList: [] })],
  [
    'another project is open',
    'Clear All',
    () => useBizModelStore.setState({ engineData: { identify: '2', name: '' } }),
  ],
] as const)('a question about keys ends when %s, as its answer would mean others', ([, button, change]) => {
  useBizModelStore.setState({ engineData: { identify: '1', name: '' } });
  show(LISTS);
  fireEvent.click(screen.getByTitle('Main'));
  fireEvent.click(screen.getAllByText(button, { selector: 'button *' })[0] as HTMLElement);
  expect(screen.queryByText(/^Do you want to clear/)).toBeTruthy();
  act(change);
  expect(screen.queryByText(/^Do you want to clear/)).toBeNull();
});

// Leaving the field reports the 2 it already shows, which must not count as an entry. Otherwise
// the end would stay at 2 when the list grows from two objects to four.
test('a batch reaches to the end of a list that grows, also when its field has been visited', () => {
  const inputs = [item('Camera', Area.input), item('Laptop', Area.input)];
  useBizModelStore.setState({ screenListModel: LISTS.screenListModel });
  show(LISTS);
  const end = () => screen.getByRole<HTMLInputElement>('spinbutton', { name: 'Business End' });
  expect(end().value).toBe('2');
  act(() => end().focus());
  act(() => end().blur());
  act(() => useBizModelStore.setState({ screenListModel: [...LISTS.screenListModel, ...inputs] }));
  expect(end().value).toBe('4');
});
