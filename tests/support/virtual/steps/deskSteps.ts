// What the operator does on the hardware desk. A key that is dark, or missing on this model, does nothing.
import type { Stage, StepTable, Wish } from '../Stage';

type KeyArea = 'screens' | 'layers' | 'sources' | 'presets';

const pressKey =
  (area: KeyArea, ...wishes: Wish[]) =>
  ({ desk, lots, note, wish, withoutReportFaults }: Stage) => {
    const key = lots.pick(desk.read().keys[area].filter(({ label }) => label));
    if (!key) return;
    note(`   key ${area} "${key.label}"`);
    for (const one of wishes) wish(one);
    withoutReportFaults(() => desk.press(area, key.position));
  };

const FUNCTIONS: Record<string, Wish | undefined> = {
  CUT: 'cut',
  TAKE: 'take',
  FREEZE: undefined,
  BLACK: undefined,
  DEL: 'edit',
  TOP: 'edit',
  BOTTOM: 'edit',
  FULL: 'edit',
  SWAP: undefined,
  'MATCH PGM': 'match',
  'LOAD TO PGM': undefined,
};

export const DESK_STEPS: StepTable = {
  screen: pressKey('screens'),
  layer: pressKey('layers', 'edit'),
  source: pressKey('sources', 'create', 'edit'),
  preset: pressKey('presets', 'load'),
  function({ desk, lots, note, wish, withoutReportFaults }) {
    const label = lots.pick(Object.keys(FUNCTIONS)) ?? '';
    if (!desk.read().keys.functions.some((key) => key.label === label)) return;
    note(`   key ${label}`);
    if (FUNCTIONS[label]) wish(FUNCTIONS[label]);
    withoutReportFaults(() => desk.press('functions', label));
  },
};
