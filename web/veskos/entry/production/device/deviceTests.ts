import type { ProductionTest } from '../runner/productionTest';
import { audioMatrixTest } from './audioMatrixTest';
import { inputTest } from './inputTest';
import { lcdTest } from './lcdTest';
import { linkIoTest } from './linkIoTest';
import { opticalTest } from './opticalTest';
import { outputTest } from './outputTest';
import { linkTest, st2110Test, usbTest } from './portTests';
import { sdi8Test } from './sdi8Test';
import { sdiMatrixTest } from './sdiMatrixTest';
import { genlockTest, timecodeInTest } from './signalTests';

/** The tests of a device, in the order of the menu. */
export const DEVICE_TESTS: readonly ProductionTest[] = [
  inputTest,
  outputTest,
  opticalTest,
  sdiMatrixTest,
  sdi8Test,
  st2110Test,
  genlockTest,
  timecodeInTest,
  usbTest,
  linkTest,
  linkIoTest,
  audioMatrixTest,
  lcdTest,
];
