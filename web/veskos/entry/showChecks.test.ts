// The checks of the played shows are held to faults that the console no longer has, so that they go on finding them.

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { runFor } from '../../../tests/support/virtual/causes';
import { answersEveryPress } from '../../../tests/support/virtual/checks/answersEveryPress';
import { bringsNothingBack } from '../../../tests/support/virtual/checks/bringsNothingBack';
import { editsWhatWasMeant } from '../../../tests/support/virtual/checks/editsWhatWasMeant';
import { keepsTheSelection } from '../../../tests/support/virtual/checks/keepsTheSelection';
import { keysMeanWhatTheyShow } from '../../../tests/support/virtual/checks/keysMeanWhatTheyShow';
import { knowsTheTbar } from '../../../tests/support/virtual/checks/knowsTheTbar';
import { meansWhatWasChosen } from '../../../tests/support/virtual/checks/meansWhatWasChosen';
import { offersWhatIsPossible } from '../../../tests/support/virtual/checks/offersWhatIsPossible';
import { replacesWholeLayers } from '../../../tests/support/virtual/checks/replacesWholeLayers';
import { saysWhatFailed } from '../../../tests/support/virtual/checks/saysWhatFailed';
import { waitsAloud } from '../../../tests/support/virtual/checks/waitsAloud';
import type { Stage, Step } from '../../../tests/support/virtual/Stage';
import { endTerm } from '../api/stores/terms';
import { useEditorStore } from '../layers/layerEditorStore';
import { presetsAtom } from '../scenes/list/presets';
import { closePresetDialog, presetDialogAtom } from '../scenes/panel/presetDialog';
import { openNote } from '../scenes/switching/actionNotes';
import { leftBehindAtom } from '../scenes/switching/leftBehind';

vi.mock('../foundation/logging/logger');

const REQUEST = 'PUT layers/image-quality';
const BROUGHT_BACK = ['a change brings an old value of the same layer back'];

const toPicture = (coefficient: number, saturation: number) => ({
  contrast: { R: 50, G: 50, B: 50, coefficient },
  saturation,
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function startCheck() {
  const faults: string[] = [];
  const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), losesReports: () => false };
  const check = bringsNothingBack(stage as Stage);
  const toState = (imageQuality: object) =>
    ({ devices: { [A]: { layerList: [{ layerId: 1, imageQuality }] } } }) as never;
  const arrive = (sn: string, body: object) => check.onArrival?.(REQUEST, body, performance.now(), sn);
  return {
    faults,
    arrive,
    change(before: object, after: object, isFromOther: boolean): void {
      if (!isFromOther) arrive(A, after);
      const cause = { request: REQUEST, isFromOther, sentAtMs: performance.now() };
      check.onChange?.({ ...cause, before: toState(before), after: toState(after) });
      vi.advanceTimersByTime(1000);
    },
    choose(field: string, value: number): void {
      check.onStep?.({ by: 'own', name: 'slideLayer', lot: 0, waitMs: 0 });
      check.onWish?.('set', { section: 'effect-adjust-color-title', field, things: [`${A} 1`], value });
    },
  };
}

test.each([
  { chosenAgain: false, found: BROUGHT_BACK },
  { chosenAgain: true, found: [] },
])('an old contrast beside a new saturation is found, chosen again: $chosenAgain', ({ chosenAgain, found }) => {
  const { faults, change, choose } = startCheck();
  choose('contrast.coefficient', 10);
  change(toPicture(5, 1), toPicture(10, 1), false);
  change(toPicture(10, 1), toPicture(40, 1), true);
  if (chosenAgain) choose('contrast.coefficient', 10);
  choose('saturation', 2);
  change(toPicture(40, 1), toPicture(10, 2), false);
  expect(faults).toEqual(found);
});

test.each([
  { sn: A, isSamePress: true, found: BROUGHT_BACK },
  { sn: B, isSamePress: true, found: [] },
  { sn: A, isSamePress: false, found: [] },
])(
  'an old value is found in the repetition of a request that has come before for $sn, by the same press: $isSamePress',
  ({ sn, isSamePress, found }) => {
    const { faults, arrive, change } = startCheck();
    const [first, second] = [38, 0].map((lot): Step => ({ by: 'own', name: 'mosaic', lot, waitMs: 0 }));
    change(toPicture(10, 1), toPicture(40, 1), true);
    runFor(first, () => arrive(sn, toPicture(10, 1)));
    vi.advanceTimersByTime(1000);
    runFor(isSamePress ? first : second, () => change(toPicture(40, 1), toPicture(10, 1), false));
    expect(faults).toEqual(found);
  },
);

test.each([
  { event: 'nothing', found: ['black waits without a word'] },
  { event: 'the project is closed', found: [] },
  { event: 'a note ends', found: [] },
])('a silent wait is found, unless its project is closed or a note has just told of it: $event', ({ event, found }) => {
  const faults: string[] = [];
  const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), toasts: [] };
  waitsAloud(stage as Stage).onWish?.('black', new Promise(() => {}));
  const notes = openNote('black', 'Main');
  if (event === 'a note ends') notes.note('waiting');
  vi.advanceTimersByTime(2700);
  notes.end();
  if (event === 'the project is closed') endTerm('');
  vi.advanceTimersByTime(1000);
  expect(faults).toEqual(found);
});

/** Has presses judged by what they mean. Each press gives the function that sends its request. */
function startPresses(isConnected = () => true) {
  const faults: string[] = [];
  const stage = {
    report: (fault: string) => void faults.push(fault),
    device: () => ({ screenList: [] }),
    listWords: () => [],
    isConnected,
  };
  const check = meansWhatWasChosen(stage as unknown as Stage);
  function press(by: 'own' | 'desk', wish: 'cut' | 'take'): () => void {
    const step: Step = { by, name: wish, lot: 0, waitMs: 0 };
    runFor(step, () => check.onWish?.(wish, by === 'own' ? new Promise(() => {}) : undefined));
    return () => runFor(step, () => check.onSend?.(`POST vexhub/screen/${wish}`, '[]'));
  }
  return { faults, press };
}

test.each([
  { backAfterMs: 20, found: ['cut overtakes take'] },
  { backAfterMs: 30, found: [] },
])(
  'a key is overtaken only if the connection is back before it has come, after $backAfterMs ms',
  async ({ backAfterMs, found }) => {
    const startMs = performance.now();
    const { faults, press } = startPresses(() => performance.now() >= startMs + backAfterMs);
    press('desk', 'take');
    await vi.advanceTimersByTimeAsync(40);
    const sendCut = press('desk', 'cut');
    await vi.advanceTimersByTimeAsync(30);
    sendCut();
    await vi.advanceTimersByTimeAsync(100);
    expect(faults).toEqual(found);
  },
);

test.each([
  { click: 'take', waitsMs: 600, found: [] },
  { click: 'take', waitsMs: 0, found: ['take overtakes take'] },
  { click: 'cut', waitsMs: 600, found: ['take overtakes take'] },
] as const)(
  'a key that never leaves is found, unless a click that waits has repeated it: $click, $waitsMs',
  async ({ click, waitsMs, found }) => {
    const { faults, press } = startPresses();
    press('desk', 'take');
    await vi.advanceTimersByTimeAsync(40);
    const sendClick = press('own', click);
    await vi.advanceTimersByTimeAsync(waitsMs);
    sendClick();
    await vi.advanceTimersByTimeAsync(2000);
    press('desk', 'take')();
    await vi.advanceTimersByTimeAsync(100);
    expect(faults).toEqual(found);
  },
);

const TWO_LAYERS = ['a source key leaves two layers in place of one'];

test.each([
  { words: [], deletedBy: undefined, found: TWO_LAYERS },
  { words: ['The device has refused.'], deletedBy: undefined, found: TWO_LAYERS },
  { words: ['The screen has just changed. Check it and try again.'], deletedBy: undefined, found: [] },
  { words: [], deletedBy: 'delete', found: [] },
  // Of two such keys, each of which makes a layer, only one can have replaced the old one.
  { words: [], deletedBy: 'source', found: TWO_LAYERS },
])(
  'a source key that leaves the old layer is found, unless it was overtaken: $words, deleted by: $deletedBy',
  ({ words, deletedBy, found }) => {
    const faults: string[] = [];
    const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), listWords: () => words };
    const check = replacesWholeLayers(stage as Stage);
    const toStep = (name: string): Step => ({ by: 'desk', name, lot: 0, waitMs: 0 });
    const [before, step] = [toStep(deletedBy ?? ''), toStep('source')];
    useEditorStore.setState({ selectedLayerIdData: [{ sn: B, id: 1 }] });
    for (const one of [before, step]) check.onStep?.(one);
    const toState = (sn: string, ...layerList: object[]) => ({ devices: { [sn]: { layerList } } }) as never;
    const layer = { layerId: 1, layerIdObj: {} };
    const create = { request: 'PUT layers/create', isFromOther: false, sentAtMs: 0 };
    const make = () => check.onChange?.({ ...create, before: toState(A), after: toState(A, layer) });
    const remove = { ...create, request: 'DELETE layers', before: toState(B, layer), after: toState(B) };
    if (deletedBy === 'source') runFor(before, make);
    if (deletedBy) runFor(before, () => check.onChange?.(remove));
    runFor(step, make);
    void check.atRest?.();
    expect(faults).toEqual(found);
  },
);

test.each([
  { refusedOn: [B], isByFault: true, found: TWO_LAYERS },
  { refusedOn: [B, B], isByFault: true, found: TWO_LAYERS },
  { refusedOn: [B, A], isByFault: false, found: TWO_LAYERS },
  { refusedOn: [B, A], isByFault: true, found: [] },
])(
  'a source key may leave two layers only where a fault has kept each of them: $refusedOn, $isByFault',
  ({ refusedOn, isByFault, found }) => {
    const faults: string[] = [];
    const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), listWords: () => [] };
    const check = replacesWholeLayers(stage as Stage);
    const step: Step = { by: 'desk', name: 'source', lot: 0, waitMs: 0 };
    useEditorStore.setState({ selectedLayerIdData: [{ sn: B, id: 1 }] });
    check.onStep?.(step);
    const toState = (...layerList: object[]) => ({ devices: { [A]: { layerList } } }) as never;
    const after = toState({ layerId: 1, layerIdObj: {} });
    runFor(step, () => {
      check.onChange?.({ request: 'PUT layers/create', isFromOther: false, sentAtMs: 0, before: toState(), after });
      for (const sn of refusedOn) check.onReply?.('DELETE layers', false, isByFault, JSON.stringify([{ sn, id: 1 }]));
    });
    void check.atRest?.();
    expect(faults).toEqual(found);
  },
);

const LET_GO = ['a key switches a screen that was let go of'];

test.each([
  { words: [], preset: undefined, found: LET_GO },
  { words: ['Move the T-Bar to either end before you choose other screens.'], preset: undefined, found: [] },
  { words: [], preset: 'Film on Main', found: [] },
  { words: [], preset: 'Film on Wing', found: LET_GO },
])(
  'a cut of a screen that a key has let go of is found, unless that was refused or a preset has chosen it again: $words, $preset',
  ({ words, preset, found }) => {
    const faults: string[] = [];
    const desk = { read: () => ({ keys: { functions: [] } }) };
    const toPreset = (guid: string) => ({
      name: `Film on ${guid}`,
      sceneInfoList: [{ screens: [{ guid, exist: true }] }],
    });
    presetsAtom.set(['Main', 'Wing'].map(toPreset) as never);
    const stage = { report: (fault: string) => void faults.push(fault), listWords: () => words, desk };
    const check = keysMeanWhatTheyShow(stage as never);
    const press = (name: string, act: () => void) => {
      const step: Step = { by: 'desk', name, lot: 0, waitMs: 0 };
      check.onStep?.(step);
      runFor(step, act);
    };
    press('screen', () => check.onKey?.('screens', { position: '1', label: 'Main', light: 'on' } as never));
    if (preset) press('preset', () => check.onKey?.('presets', { position: 2, label: preset, light: 'on' } as never));
    press('cut', () => {
      check.onWish?.('cut', undefined);
      check.onSend?.('POST vexhub/screen/cut', JSON.stringify([{ screenGuid: 'Main' }]));
    });
    expect(faults).toEqual(found);
  },
);

test.each([
  { named: [], found: ['at rest: T-bar differs'] },
  { named: [A], found: ['at rest: T-bar differs'] },
  { named: [B], found: [] },
])(
  'a device that stays mid-way is found, unless the page says that it has missed the switch: $named',
  ({ named, found }) => {
    const faults: string[] = [];
    const device = (sn: string) => ({ screenList: [{ guid: MAIN, tbar: { percent: sn === B ? 40 : 0 } }] });
    const { screenEditSelectEdit } = useEditorStore.getState();
    useEditorStore.setState({ screenEditSelectEdit: { ...screenEditSelectEdit, selectScreenslist: [MAIN] } });
    leftBehindAtom.set(named.map((sn) => ({ guid: MAIN, sn, regions: [] })));
    void knowsTheTbar({ report: (fault: string) => void faults.push(fault), device } as never).atRest?.();
    expect(faults).toEqual(found);
  },
);

const TAKEN_AWAY = ['an earlier press takes the selection away from a newer click'];

test.each([
  { key: 'screen', isBusy: false, selected: [], found: TAKEN_AWAY },
  { key: 'screen', isBusy: true, selected: [], found: [] },
  { key: 'screen', isBusy: true, selected: [{ sn: A, id: 2 }], found: TAKEN_AWAY },
  { key: 'layer', isBusy: true, selected: [], found: TAKEN_AWAY },
])(
  'a clicked layer that is let go of is found, unless a busy page takes up a screen key late: $key, $isBusy, $selected',
  ({ key, isBusy, selected, found }) => {
    const faults: string[] = [];
    const select = (...ids: { sn: string; id: number }[]) => useEditorStore.setState({ selectedLayerIdData: ids });
    select();
    useEditorStore.setState({ layerList: [{ sn: A, layerId: 1, general: { name: 'Clock' } }] as never });
    const stage = {
      report: (fault: string) => void faults.push(fault),
      losesReports: () => false,
      isDrawing: () => isBusy,
    };
    const check = keepsTheSelection(stage as never);
    check.onStep?.({ by: 'desk', name: key, lot: 0, waitMs: 0 });
    check.onStep?.({ by: 'own', name: 'select', lot: 0, waitMs: 0 });
    select({ sn: A, id: 1 });
    check.onWish?.('select', [`${A} 1`]);
    select(...selected);
    void check.atRest?.();
    expect(faults).toEqual(found);
  },
);

const OTHER_LAYER = ['an edit reaches another layer than was meant'];

test.each([
  { cuts: ['Clock'], chosenAfter: 0, found: OTHER_LAYER },
  { cuts: ['Clock', 'Presenter'], chosenAfter: 0, found: [] },
  { cuts: ['Clock', 'Presenter'], chosenAfter: 1, found: OTHER_LAYER },
  // What another console has cut, the page knows only by the reports.
  { cuts: ['Clock'], chosenAfter: 0, othersReportedAfterMs: 25, found: OTHER_LAYER },
  { cuts: ['Clock'], chosenAfter: 0, othersReportedAfterMs: 125, found: [] },
  // Another device of the screen has passed on what was sent to it.
  { cuts: ['Clock'], chosenAfter: 0, sentTo: B, found: [] },
])(
  'an edit that reaches another layer is found, but not one that cuts have brought back, nor before the page can know: $cuts, $chosenAfter, $othersReportedAfterMs, $sentTo',
  ({ cuts, chosenAfter, othersReportedAfterMs, sentTo = A, found }) => {
    const faults: string[] = [];
    const panels = { isAtWork: () => false, goesOn: () => false };
    const report = (fault: string) => void faults.push(fault);
    const findReportedMs = (atMs: number) => atMs + (othersReportedAfterMs ?? 0);
    const device = () => ({ layerList: [] });
    const check = editsWhatWasMeant({ report, panels, device, findReportedMs } as never);
    if (othersReportedAfterMs !== undefined) check.onOther?.();
    const toState = (name: string, y: number) => {
      const layer = { layerId: 1, layerIdObj: {}, general: { name }, source: {}, window: { y } };
      return { devices: { [A]: { layerList: [layer] } } } as never;
    };
    const change = (request: string, before: never, after: never) =>
      check.onChange?.({ request, sn: sentTo, isFromOther: false, sentAtMs: performance.now(), before, after });
    const names = ['Presenter', ...cuts];
    for (const [at, name] of names.entries()) {
      if (at > 0) change('POST vexhub/screen/cut', toState(names[at - 1] ?? '', 0), toState(name, 0));
      vi.advanceTimersByTime(100);
      if (at === chosenAfter) check.onWish?.('set', { section: '', field: '', things: [`${A} 1`], value: 5 });
      vi.advanceTimersByTime(100);
    }
    const name = names.at(-1) ?? '';
    // A button that is held sends one step after the other.
    for (const y of [0, 1]) change('PUT layers/window', toState(name, y), toState(name, y + 1));
    expect(faults.slice(0, 1)).toEqual(found);
  },
);

test.each([
  { isAnswered: false, found: ['a press does nothing without a word: openSave'] },
  { isAnswered: true, found: [] },
])(
  'a press without an effect is found, unless the next step has closed its dialog: $isAnswered',
  ({ isAnswered, found }) => {
    const faults: string[] = [];
    const desk = { read: () => ({ keys: {} }) };
    const stage = { report: (fault: string) => void faults.push(fault), toasts: [], desk, smallDesk: desk };
    const check = answersEveryPress(stage as unknown as Stage);
    check.onStep?.({ by: 'own', name: 'openSave', lot: 0, waitMs: 0 });
    check.onWish?.('edit', undefined);
    vi.advanceTimersByTime(700);
    if (isAnswered) presetDialogAtom.set({ kind: 'save' });
    vi.advanceTimersByTime(500);
    check.onStep?.({ by: 'own', name: 'endPick', lot: 0, waitMs: 0 });
    closePresetDialog();
    vi.advanceTimersByTime(4000);
    expect(faults).toEqual(found);
  },
);

const UNTOLD = ['a refusal of the devices is not told: PUT layers/border'];

test.each([
  { goneBy: undefined, toasts: [], found: UNTOLD },
  { goneBy: 'a colleague', toasts: [], found: [] },
  { goneBy: 'own cut', toasts: [], found: UNTOLD },
  { goneBy: 'own cut', toasts: ['A has not answered. What was not sent yet was dropped.'], found: [] },
])(
  'an edit that is refused without a word is found, unless its layer was gone: by $goneBy, $toasts',
  ({ goneBy, toasts, found }) => {
    const faults: string[] = [];
    const device = () => ({ baseInfo: { online: 1 }, screenList: [] });
    const panels = { goesOn: () => false };
    const stage = { report: (fault: string) => void faults.push(fault), listWords: () => [], toasts, device, panels };
    const check = saysWhatFailed(stage as never);
    const press = (name: string, act: () => void) => {
      const step: Step = { by: 'own', name, lot: 0, waitMs: 0 };
      vi.advanceTimersByTime(1000);
      check.onStep?.(step);
      runFor(step, act);
      return step;
    };
    const edit = press('paintLayer', () => {});
    if (goneBy === 'own cut') press('cut', () => check.onSend?.('POST vexhub/screen/cut', '[]'));
    const toState = (...layerList: object[]) => ({ devices: { [A]: { layerList } } }) as never;
    const layer = { layerId: 1, general: {}, source: {} };
    if (goneBy) check.onChange?.({ isFromOther: false, sentAtMs: 0, before: toState(layer), after: toState() });
    runFor(edit, () => check.onReply?.('PUT layers/border', false, false, '[{"layerId":1}]'));
    void check.atRest?.();
    expect(faults).toEqual(found);
  },
);

test.each([
  { pressed: ['slideLayer', 'cut'], found: UNTOLD },
  { pressed: ['slideLayer', 'cut', 'slideLayer'], found: [] },
  { pressed: ['slideLayer', 'slideLayer', 'cut'], found: UNTOLD },
])('a newer value that is sent for the press before it counts from its own press: $pressed', ({ pressed, found }) => {
  const faults: string[] = [];
  const device = () => ({ baseInfo: { online: 1 }, screenList: [] });
  const panels = { goesOn: () => false };
  const report = (fault: string) => void faults.push(fault);
  const check = saysWhatFailed({ report, listWords: () => [], toasts: [], device, panels } as never);
  const steps = pressed.map((name): Step => ({ by: 'own', name, lot: 0, waitMs: 0 }));
  for (const step of steps) {
    vi.advanceTimersByTime(1000);
    check.onStep?.(step);
    if (step.name === 'cut') runFor(step, () => check.onSend?.('POST vexhub/screen/cut', '[]'));
  }
  const [edit, newer] = ['PUT layers/border', '[{"layerId":1,"border":2}]'];
  runFor(steps[0], () => {
    check.onReply?.(edit, true, false, '[{"layerId":1,"border":1}]');
    check.onSend?.(edit, newer);
  });
  const toState = (...layerList: object[]) => ({ devices: { [A]: { layerList } } }) as never;
  const layer = { layerId: 1, general: {}, source: {} };
  check.onChange?.({ isFromOther: false, sentAtMs: 0, before: toState(layer), after: toState() });
  vi.advanceTimersByTime(1000);
  runFor(steps[0], () => check.onReply?.(edit, false, false, newer));
  void check.atRest?.();
  expect(faults).toEqual(found);
});

test.each([
  { isHeld: true, isLastTaken: true, found: [] },
  { isHeld: true, isLastTaken: false, found: UNTOLD },
  { isHeld: false, isLastTaken: true, found: UNTOLD },
])(
  'a refused value is found, unless the same hand has moved on to one that was taken: $isHeld, $isLastTaken',
  ({ isHeld, isLastTaken, found }) => {
    const faults: string[] = [];
    const stage = {
      report: (fault: string) => void faults.push(fault),
      listWords: () => [],
      device: () => ({ baseInfo: { online: 1 } }),
      panels: { goesOn: () => isHeld },
    };
    const check = saysWhatFailed(stage as never);
    const [first, second] = [1, 2].map((lot): Step => ({ by: 'own', name: 'slideLayer', lot, waitMs: 0 }));
    for (const step of [first, second]) if (step) check.onStep?.(step);
    runFor(second, () => check.onReply?.('PUT layers/border', false, true, '[1]'));
    // A value that has waited for the one before leaves in the turn of that.
    runFor(first, () => check.onReply?.('PUT layers/border', isLastTaken, !isLastTaken, '[2]'));
    void check.atRest?.();
    expect([...new Set(faults)]).toEqual(found);
  },
);

test.each([
  { loadEndsAfterMs: -300, found: ['create is called failed, but was done'] },
  { loadEndsAfterMs: 50, found: [] },
])(
  'a new layer that is called failed is found, unless a load has ended since its press: $loadEndsAfterMs',
  async ({ loadEndsAfterMs, found }) => {
    const faults: string[] = [];
    const stage = { report: (fault: string) => void faults.push(fault), listWords: () => [], toasts: [] };
    const check = saysWhatFailed(stage as never);
    const toState = (layerList: object[]) => ({ devices: { [A]: { layerList } } }) as never;
    const layer = { layerId: 1, general: {}, source: {} };
    const load = { isFromOther: false, sentAtMs: 0, before: toState([]), after: toState([layer]) };
    setTimeout(() => check.onChange?.(load), 1000 + loadEndsAfterMs);
    vi.advanceTimersByTime(1000);
    check.onWish?.('create', new Promise((resolve) => void setTimeout(resolve, 100, false)));
    check.onReply?.('PUT layers/create', true, false, '');
    await vi.advanceTimersByTimeAsync(100);
    expect(faults).toEqual(found);
  },
);

test.each([
  { steps: ['wingTake', 'load'], found: ['the page offers what the devices refuse: POST vexhub/preset/apply'] },
  { steps: ['load', 'wingTake'], found: [] },
])('an impossible load is found, unless others came between its press and its request: $steps', ({ steps, found }) => {
  const faults: string[] = [];
  const stage = { report: (fault: string) => void faults.push(fault), losesReports: () => false };
  const check = offersWhatIsPossible(stage as never);
  const made = steps.map((name): Step => ({ by: name === 'load' ? 'own' : 'other', name, lot: 0, waitMs: 0 }));
  for (const step of made) {
    check.onStep?.(step);
    vi.advanceTimersByTime(1500);
  }
  const load = made.find(({ by }) => by === 'own');
  runFor(load, () => check.onSend?.('POST vexhub/preset/apply', ''));
  check.onReply?.('POST vexhub/preset/apply', false, false, '');
  expect(faults).toEqual(found);
});
