import type { Page } from 'puppeteer-core';
import type { ServiceState } from '../../../simulator/model/state';
import { describeDevices } from './describeDevices';
import { describePage } from './describePage';

/** Reads the devices: `() => service.state`, or `distantService(run).readState` for another process. */
export type ReadState = () => ServiceState | Promise<ServiceState>;

/**
 * Lists where the page and the devices of the open project disagree, one line each. The page's stores must hold every
 * screen, layer and preset. Canvas and lists must agree with the devices in all that they show at the moment. During a
 * take or a load the two may differ, so poll until the list is empty.
 */
export async function listDifferences(page: Page, readState: ReadState): Promise<string[]> {
  const { projectId, held, shown } = await describePage(page);
  const truth = describeDevices(await readState(), projectId);
  const differ = (ours: Record<string, string>, theirs: Record<string, string>, keys: string[]) =>
    [...new Set(keys)]
      .filter((key) => ours[key] !== theirs[key])
      .map((key) => `${key}: the page has ${ours[key] ?? 'none'}, the devices have ${theirs[key] ?? 'none'}`);
  return [
    ...differ(held, truth.held, [...Object.keys(held), ...Object.keys(truth.held)]),
    ...differ(shown, truth.shown, Object.keys(shown)),
  ];
}
