import { getModelPanelLayout, type PanelLayout } from '../../../desk/keys/layouts';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { OnOff } from '../../../foundation/enums/screen';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import { productionTest, type TestRun } from '../runner/productionTest';
import { ANSWER_LIMIT_MS, clearOnConsole, followConsoleTest, openConsoleTest, startOnConsole } from './openConsoleTest';
import './console.css';

const KEY_SIZE = 60;
const MARGIN = 10;

const readLayout = (): PanelLayout => getModelPanelLayout(ConfigManage.getCfg()?.runtime?.toLowerCase() ?? '');

const listKeys = (layout: PanelLayout) =>
  layout.flatMap(({ children, screenId, x, y }) =>
    children.filter(({ isBar }) => !isBar).map((key) => ({ ...key, x: x + key.x, y: y + key.y, zone: screenId })),
  );

const toLength = (length: KeyButton['width']) => Number.parseFloat(length ?? '') || KEY_SIZE;

interface KeyPictureProps {
  marked: ReadonlySet<number>;
  /** Whether the marked keys have displays, which show the number of their zone. */
  showsZones?: boolean;
}

/** The keys of this console where they lie, the marked ones green. */
function KeyPicture({ marked, showsZones }: KeyPictureProps) {
  const keys = listKeys(readLayout());
  const right = Math.max(...keys.map(({ x, width }) => x + toLength(width))) + MARGIN;
  const bottom = Math.max(...keys.map(({ y, height }) => y + toLength(height))) + MARGIN;
  const found = keys.filter(({ key }) => marked.has(key)).length;
  return (
    <figure className="key-picture">
      <svg viewBox={`${-MARGIN} ${-MARGIN} ${right + MARGIN} ${bottom + MARGIN}`} aria-hidden="true">
        {keys.map(({ key, x, y, width, height, zone }) => (
          <g key={key} data-key={key} data-marked={marked.has(key)}>
            <rect x={x} y={y} width={toLength(width)} height={toLength(height)} rx="6" />
            {showsZones && marked.has(key) && (
              <text x={x + toLength(width) / 2} y={y + toLength(height) / 2}>
                Rank-{zone}
              </text>
            )}
          </g>
        ))}
      </svg>
      <figcaption>
        {found} / {keys.length}
      </figcaption>
    </figure>
  );
}

/** The test of the keys, which passes when every key was pressed once. Nothing here carries out what a key means. */
export const keyboardTest = productionTest<ReadonlySet<number>>({
  key: 'keyboard',
  titleId: 'production-test-keyboard',
  stepIds: ['production-keyboard-step1', 'production-keyboard-step2'],
  judge: 'test',
  waitsForOperator: true,
  async run(run) {
    const wanted = listKeys(readLayout());
    const follow = await openConsoleTest(run, Item.keyboard);
    await run.until(follow, ({ keys }) => {
      const pressed = new Set(keys);
      run.show(pressed);
      return wanted.every(({ key }) => pressed.has(key));
    });
  },
  Live: ({ state = new Set() }) => <KeyPicture marked={state} />,
});

/** How long a round may take at most. A console lights all of its keys in much less. */
const ROUND_LIMIT_MS = 300_000;
/** How long all displays stay lit, so that the operator can look at them before they go dark. */
const LIT_MS = 2000;

/** Has the console light the displays of its keys from the first to the last, and then clear them. */
export async function lightKeys(run: TestRun<never>, show: (keys: ReadonlySet<number>) => void): Promise<void> {
  const operationType = Item.physical_key;
  const readings = followConsoleTest(operationType);
  await startOnConsole(run, operationType);
  await run.until(readings, () => true, ANSWER_LIMIT_MS);
  await run.until(
    readings,
    ({ keys, isRoundOver }) => {
      show(new Set(keys));
      return isRoundOver === OnOff.on;
    },
    ROUND_LIMIT_MS,
  );
  await run.wait(LIT_MS);
  await clearOnConsole(run, operationType);
  show(new Set());
}

/** The test of the keys' displays. The operator compares them with the picture, round after round. */
export const physicalKeyTest = productionTest<ReadonlySet<number>>({
  key: 'physical_key',
  titleId: 'production-test-physical-keyboard',
  stepIds: [
    'production-physical-desc-step1',
    'production-physical-desc-step2',
    'production-physical-desc-step3',
    'production-physical-desc-step4',
  ],
  startId: 'production-physical-keyboard-test-start',
  passId: 'production-physical-keyboard-test-pass',
  failId: 'production-physical-keyboard-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  async run(run) {
    await lightKeys(run, run.show);
    run.askForVerdict();
    for (;;) await lightKeys(run, run.show);
  },
  Live: ({ state = new Set() }) => <KeyPicture marked={state} showsZones />,
});
