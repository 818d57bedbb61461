import { isRecord } from '../../../common/isRecord';
import type { TestPatternType } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';

/** The fields that only some types of patterns have. */
export type TestPatternParam =
  | 'bright'
  | 'grid'
  | 'gridLineWidth'
  | 'speed'
  | 'horizontalSpace'
  | 'verticalSpace'
  | 'position'
  | 'screenBorder'
  | 'interfaceBorder';

export interface TestPatternParamFlags {
  isSupport?: boolean;
  isDisabled?: boolean;
  min?: number;
  step?: number;
}

export type TestPatternParams = { readonly [Field in TestPatternParam]?: TestPatternParamFlags };

const FILE = 'testPatternParamConfig.json';
const NOTHING: TestPatternParams = {};

let paramsByType: ReadonlyMap<number, TestPatternParams> | undefined; // @owner page
let running: Promise<void> | undefined; // @owner request

/**
 * Reads the console's own file that says which fields each type of pattern has. Without it, all have the same ones, and
 * the next call reads it again.
 */
export async function loadTestPatternParams(): Promise<void> {
  if (paramsByType) return;
  running ??= readParams().finally(() => {
    running = undefined;
  });
  await running;
}

async function readParams(): Promise<void> {
  try {
    const response = await fetch(new URL(`config/uiFeature/${FILE}`, document.baseURI));
    if (!response.ok) {
      logger.warn(`Failed to load ${FILE}:`, response.statusText);
      return;
    }
    const file: unknown = await response.json();
    if (!isRecord(file)) throw new Error('it holds no types');
    paramsByType = new Map(
      Object.entries(file).flatMap(([type, params]) =>
        type.trim() !== '' && Number.isFinite(Number(type)) && isRecord(params) ? [[Number(type), params]] : [],
      ),
    );
  } catch (error) {
    logger.warn(`Error loading ${FILE}:`, error);
  }
}

export const getTestPatternParams = (type: TestPatternType | undefined): TestPatternParams =>
  (type === undefined ? undefined : paramsByType?.get(type)) ?? NOTHING;

export const hasParam = (params: TestPatternParams, field: TestPatternParam): boolean =>
  params[field]?.isSupport === true && params[field].isDisabled !== true;
