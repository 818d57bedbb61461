import { useConsoleDeviceSubscription } from './followBusinessData';

/** Lists the project's objects while a page of the console itself needs them. It draws nothing. */
export function ProjectListFeed() {
  useConsoleDeviceSubscription();
  return null;
}
