import { useConsoleDeviceSubscription } from './followBusinessData';

/** Draws nothing, and lists the project's objects for a page of the console itself. */
export function ProjectListFeed() {
  useConsoleDeviceSubscription();
  return null;
}
