import { getModelPanelLayout, type PanelLayout } from '../../../desk/keys/layouts';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { ConsoleReading } from '../../../foundation/types/consoleTests';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import { productionTest } from '../runner/productionTest';
import { openConsoleTest, watchConsoleTest } from './openConsoleTest';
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
  /** A marked key has a display, which shows the number of its zone. */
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

/** Passes when every key was pressed once. Nothing here carries out what a key means. */
export const keyboardTest = productionTest<ReadonlySet<number>>({
  key: 'keyboard',
  titleId: 'production-test-keyboard',
  stepIds: ['production-keyboard-step1', 'production-keyboard-step2'],
  judge: 'test',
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

/** The console lights the displays of its keys by itself, and the operator compares. */
export const physicalKeyTest = productionTest<ConsoleReading<Item.physical_key>>({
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
  run: (run) => watchConsoleTest(run, Item.physical_key),
  Live: ({ state }) => <KeyPicture marked={new Set(state?.keys)} showsZones />,
});
