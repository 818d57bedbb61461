import { LightType } from '../../../foundation/enums/consoleSettings';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { MessageId } from '../../../foundation/messages/lookup';
import { productionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { checkFans, watchComputerFan } from './fanTest';
import { lightKeys } from './keyTests';
import { takeLights } from './lights';
import { brightenScreens, LAMPS, playLamps } from './lightTests';
import { clearOnConsole } from './openConsoleTest';

interface AgeingState {
  round: number;
  /** What the console is busy with. */
  partId: MessageId;
}

/** Keys, brightness, lights and fans by turns, until the operator judges or a fan is abnormal. */
export const consoleAgeingTest = productionTest<AgeingState>({
  key: 'console_ageing',
  titleId: 'nav-console-aging',
  stepIds: [
    'production-test-physical-keyboard',
    'production-test-screen-brightness',
    'production-test-peripheral-light',
    'production-fan-name',
  ],
  startId: 'production-aging-test-start',
  judge: 'operator',
  waitsForOperator: true,
  confirmsStop: true,
  async run(run) {
    const setLights = await takeLights(run, [LightType.screen, ...LAMPS]);
    await watchComputerFan(run);
    const parts: readonly (readonly [partId: MessageId, play: () => Promise<unknown>])[] = [
      ['production-test-physical-keyboard', () => lightKeys(run, () => {})],
      ['production-test-screen-brightness', () => brightenScreens(run, setLights, () => {})],
      ['production-test-peripheral-light', () => playLamps(run, setLights, () => {})],
      ['production-fan-name', () => checkFans(run, () => {}).then(() => clearOnConsole(run, Item.fans_test))],
    ];
    for (let round = 1; ; round++) {
      for (const [partId, play] of parts) {
        run.show({ round, partId });
        await play();
      }
      run.log('production-log23');
      if (round === 1) run.askForVerdict();
    }
  },
  Live: function AgeingRound({ state }) {
    const format = useProductionText();
    if (!state) return null;
    return (
      <p>
        {format({ id: 'production-console-round' }, { round: state.round })} · {format({ id: state.partId })}
      </p>
    );
  },
});
