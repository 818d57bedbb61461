/*
 * Checks which objects and functions the desk offers for its keys, and to whom a binding belongs.
 * Two stores are filled with the same small lists before each test: one feeds what can be bound,
 * the other what lies on the desk. Tests read through the query functions, then often switch to
 * the small console and read again, since there the selected switcher narrows the results.
 * Function groups, counts of bound keys and title paths are checked on data passed in directly.
 */
import { beforeEach, expect, test } from 'vitest';
import { ConsoleFunctionType, ControlKind, ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleType, KeyBindState } from '../../foundation/enums/deskConfig';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { formatterFor } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyConfig, KeyPositionBinding } from '../../foundation/types/deskConfig';
import { MIDI_FUNCTION_TABLE } from '../../sync/binding/midiFunctions';
import type { KeyBusinessItem } from '../keys/businessItems';
import { keyDefinitionTable } from '../keys/definitions';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import * as items from './bindableItems';
import { countKeysBoundTo, listControlBinds } from './configQueries';
import { buildFunctionGroups } from './functionGroups';
import { titlePathsOf } from './titlePaths';

const source = (id: string, deviceSn: string, type = 2): KeyBusinessItem => ({
  id,
  name: id,
  keyPosition: [],
  areaType: Area.input,
  type,
  deviceSn,
});
/**
 * A screen can span several switchers, so it lists them in snList and leaves deviceSn without a
 * device.
 */
const screen = (id: string, ...snList: string[]) => ({ ...source(id, ''), areaType: Area.screen, snList });

beforeEach(() => {
  useBizModelStore.setState(useBizModelStore.getInitialState(), true);
  useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  // The entries are chosen to differ by device: "Side" lies only on B, and the preset names A as
  // its device although its list holds only B.
  const lists = {
    screenListModel: [screen('Main', 'A', 'B'), screen('Side', 'B')],
    presetListModel: [{ ...screen('1', 'B'), areaType: Area.preset, deviceSn: 'A' }],
    inputListModel: [source('listed', 'A')],
    inputSourceMapModel: {
      [Tab.InputSource]: [{ ...source('in', 'A'), state: KeyBindState.bind }, source('far', 'B')],
      [Tab.Gallery]: [source('picture', 'A', 5)],
      [Tab.LogoPicture]: [source('logo', 'A', 6)],
    },
  };
  // The identity "show" is the project to which screen and preset bindings belong on a large desk.
  useBizModelStore.setState({ ...lists, engineData: { identify: 'show' } });
  // "A" is the switcher whose objects are listed, while "MINI" is only the key for looking up what
  // the small console supports.
  useConsoleConfigStore.setState({ ...lists, selectDeviceSn: 'A', orlanminiSelectedSn: 'MINI' });
});

/**
 * Switches the desk in the middle of a test. The lists stay, so any difference afterwards comes
 * from the console type.
 */
const useMini = () => useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini });
const listIds = (areaType: Area) => items.areaItemsOf(areaType).map(({ id }) => id);

test('a small console lists only what its switcher has', () => {
  const areas = [Area.screen, Area.preset, Area.input, Area.galleryBkg, Area.layer];
  // A large desk takes inputs from the flat input list, hence "listed", and has no list for the
  // gallery.
  expect(areas.map(listIds)).toEqual([['Main', 'Side'], ['1'], ['listed'], [], []]);
  expect(areas.map(items.bindingOriginId)).toEqual(['show', 'show', 'A', '', '']);
  useMini();
  // "Side" drops out because it is not on A, and the preset stays through its own device. Inputs
  // now come from the map by tab, which is not filtered by device here, so "far" remains.
  expect(areas.map(listIds)).toEqual([['Main'], ['1'], ['in', 'far'], ['picture'], []]);
  expect(areas.map(items.bindingOriginId)).toEqual(['A', 'A', 'A', 'A', '']);
});

test('the gallery of a small console holds the logos too, unless that has keys for them', () => {
  // The filter is the serial number passed in, but support for logos is looked up under the
  // selected small console, "MINI".
  const list = () => items.smallConsoleSourceItems(Tab.Gallery, 'A').map(({ id }) => id);
  expect(list()).toEqual(['picture', 'logo']);
  // Once the description names the logo area, logos have keys of their own and leave the gallery.
  const SupportModules = { Enum: [{ Value: Area.logo }] };
  useBizModelStore.setState({ miniFeatureXmlMap: { MINI: { SupportModules } } });
  expect(list()).toEqual(['picture']);
});

test('what can be laid on keys at once is counted', () => {
  const range = (area: Parameters<typeof items.getAreaBindingRange>[0]) => items.getAreaBindingRange(area, 'test');
  expect(range(Area.layer)).toEqual({});
  // Without a tab the input sources are meant: "in" and "far" make two, of which only "in" is
  // bound.
  expect(range(Area.input)).toMatchObject({ min: 1, max: 2, boundLength: 1 });
  // No sources are stored under this tab, so the maximum falls back to 1 and the bound count stays
  // undefined.
  expect(range([Area.input, Tab.Bkg])).toMatchObject({ max: 1, boundLength: undefined });
  useMini();
  // Unlike the area list, this range is filtered by device, which leaves "in" alone.
  expect(range(Area.input)).toMatchObject({ max: 1, boundLength: 1 });
});

// Inputs must match in origin and detail type, layers in origin only, and screens in neither. The
// id and a project are needed in every case.
test.for([
  [{ businessType: Area.input, businessDetailType: 2, originId: 'A' }, [3]],
  [{ businessType: Area.input, businessDetailType: 8, originId: 'A' }, []],
  [{ businessType: Area.layer, originId: 'B' }, []],
  [{ businessType: Area.layer, originId: 'A' }, [3]],
  [{ businessType: Area.screen }, [3]],
  [{ businessType: Area.screen, projectId: '' }, []],
] as const)('with the binding %o a source lies on %o', ([binding, keyPosition]) => {
  // The row is spread last so that it can override the common fields, such as the project.
  const known = { businessId: '7', projectId: 'show', positions: [3], ...binding } as unknown as KeyPositionBinding;
  expect(items.attachKeyPositions([source('7', 'A')], [known])).toMatchObject([{ keyPosition }]);
});

test('functions are listed in their groups, in the order of their kind', () => {
  const formatMessage = formatterFor('en-US');
  // Groups come in the order in which they are first met, so the entries left after the first five
  // decide that the system group leads.
  const [system] = buildFunctionGroups([...keyDefinitionTable].slice(5), formatMessage, ConsoleType.skelda);
  expect(system).toMatchObject({ name: ConsoleFunctionType.system, areaType: Area.custom });
  // The title is a message id and the name its translation. The code 111 appears again as event
  // and mode.
  const shift = { id: 111, event: 111, name: 'SHIFT', title: 'func-name-ctrl', icon: 'icon-Ctrl_brix' };
  expect(system?.list.find(({ keyMode }) => keyMode === Key.ctrl)).toMatchObject(shift);
  for (const { list } of buildFunctionGroups(Object.entries(MIDI_FUNCTION_TABLE), formatMessage, undefined)) {
    // Functions without an order are sorted to the end and are skipped here, as they have no
    // number to compare.
    const orders = list.flatMap(({ order }) => order ?? []);
    expect(orders).toEqual(orders.toSorted((a, b) => a - b));
  }
});

test('a configuration tells how often it has a function and which controls it uses', () => {
  const keys = (...modes: Key[]) => modes.map((keyMode) => ({ keyMode }) as KeyConfig);
  const areaList = [
    { areaFixId: 1, areaType: Area.screen, keyList: keys(Key.pageDown, Key.ftb) },
    { areaFixId: 10, areaType: Area.custom, keyList: keys(Key.pageDown, Key.ftb) },
    { areaFixId: 6, areaType: Area.screen, keyList: keys(Key.ftb, Key.ftb) },
  ];
  const count = (mode?: Key) => countKeysBoundTo(mode, { areaList });
  // Page keys count in every area, giving 2. Other functions count only in the custom area on a
  // large desk, so three of the four ftb keys are ignored.
  expect([count(Key.pageDown), count(Key.ftb), count()]).toEqual([2, 1, 0]);
  useMini();
  // On the small console the function area is known by its id, 6, whatever its type, and both of
  // its keys count.
  expect(count(Key.ftb)).toBe(2);

  const [closed, open] = [false, true].map((isOpen, midiIndex) => ({
    midiType: ControlKind.knob,
    midiIndex,
    open: isOpen,
    bindEventList: [],
  })) as CustomConfig['customBinds'];
  const customBinds = [closed, open] as CustomConfig['customBinds'];
  expect(listControlBinds({ isDefault: false, customBinds })).toEqual([open]);
  // The default configuration ignores the binds passed in and lists all 12 knobs and faders of the
  // desk.
  expect(listControlBinds({ isDefault: true, customBinds }).map(({ midiIndex }) => midiIndex)).toHaveLength(12);
});

test('the way to a choice is told for the tree that has it', () => {
  const node = (title: string, ...children: object[]) => ({ value: title.toLowerCase(), title, children }) as never;
  const roots = [node('A', node('B'), node('C')), node('D', node('E'))];
  // The result has one entry for each root, with null where the tree lacks the value. A root that
  // matches itself gives just its own title.
  expect([titlePathsOf(roots, 'e'), titlePathsOf(roots, 'd')]).toEqual([
    [null, 'D>E'],
    [null, 'D'],
  ]);
});
