import { runFactoryTest } from '../../../api/endpoints/productionTests';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import type { BoardReadings, BoardTestKey } from '../../../foundation/types/boardTests';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';

/** Has the device run one of its own tests. An answer without the readings that the test judges fails it. */
export async function readBoard<Key extends BoardTestKey>(
  { sn, need, fail }: Pick<TestRun, 'sn' | 'need' | 'fail'>,
  testKey: Key,
  ...fields: readonly (keyof BoardReadings[Key] & string)[]
): Promise<BoardReadings[Key]> {
  const answer = await need(runFactoryTest({ testKey, action: ProductionTestCommand.start }, { sn }));
  const isMissing = (field: string) => {
    const value = answer?.[field];
    return value === undefined || value === null || (Array.isArray(value) && value.length === 0);
  };
  if (fields.some(isMissing)) fail(formatProductionText({ id: 'production-test-no-answer' }));
  return answer as unknown as BoardReadings[Key];
}

/** Has the device end or forget a test of its own. */
export const commandBoard = (sn: string, testKey: BoardTestKey | 'boardTest', action: ProductionTestCommand) =>
  runFactoryTest({ testKey, action }, { sn });
