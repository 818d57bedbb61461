import { onTestFinished, vi } from 'vitest';
import type { EndpointName } from '../../web/veskos/api/contract/index';
import { startDeviceReports } from '../../web/veskos/device/reports/startDeviceReports';
import { startRereading } from '../../web/veskos/device/reread/startRereading';
import { pageStorage } from '../../web/veskos/foundation/storage/pageStorage';
import { stopAll } from '../../web/veskos/foundation/utils/stopAll';
import { useEditorStore } from '../../web/veskos/layers/layerEditorStore';
import { startLayers } from '../../web/veskos/layers/startLayers';
import { startScreens } from '../../web/veskos/screens/startScreens';
import { useScreenStore } from '../../web/veskos/screens/stores/screenStore';
import { type LivePageOptions, startLivePage } from './livePage';
import { createOtherConsole } from './otherConsole';

/**
 * How often the page reads the devices again: far more often than in the product, so that no test waits half a minute
 * for what was not reported.
 */
const REREAD_PERIOD_MS = 1000;

export interface LiveOptions extends LivePageOptions {
  /** Whether devices are read again as in the product, which would hide the faults of a report's handler. */
  rereads?: boolean;
}

/**
 * Starts the live page with its screens and layers, in the product's order, and a second console beside it. The other
 * `startLive…` functions build on it.
 */
export async function startLiveConsole({ rereads = false, ...options }: LiveOptions = {}) {
  const stop = stopAll(
    startDeviceReports(),
    ...(rereads ? [startRereading(REREAD_PERIOD_MS)] : []),
    startLayers(),
    startScreens(),
  );
  // This is registered first, so that it runs after the page has closed its project.
  onTestFinished(() => {
    stop();
    useScreenStore.setState(useScreenStore.getInitialState());
    useEditorStore.setState(useEditorStore.getInitialState());
    pageStorage.removeItem('screen_order');
  });
  const page = await startLivePage(options);
  const answerNow = page.service.answer.bind(page.service);
  const answer = vi.spyOn(page.service, 'answer');

  /** Loses the next answer to a request, which is carried out. `meanwhile` happens before the page can send it again. */
  function loseAnswer(endpoint: EndpointName, meanwhile: () => unknown): void {
    page.service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
    answer.mockImplementation(async (command) => {
      const given = await answerNow(command);
      if (typeof given === 'object' && 'breaksOff' in given && given.breaksOff) await meanwhile();
      return given;
    });
  }

  return {
    ...page,
    ...createOtherConsole(page.service),
    answer,
    loseAnswer,
    /** The bodies of the requests of this name that the page has sent. */
    readSent: (name: EndpointName) => answer.mock.calls.flatMap(([one]) => (one.name === name ? [one.body] : [])),
  };
}
