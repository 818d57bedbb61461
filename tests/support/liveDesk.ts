/*
 * Runs the command worker in the test's own thread, on top of the live console. Both directions
 * record the original message and deliver a structured clone through `setImmediate`, so neither
 * side shares objects with the other or gets an answer within its own call. The desk is returned
 * once the editor has selected the main screen.
 */
import { expect, onTestFinished } from 'vitest';
import { startDesk } from '../../web/veskos/desk/startDesk';
import { useBizModelStore } from '../../web/veskos/desk/stores/bizModelStore';
import { useConsoleConfigStore } from '../../web/veskos/desk/stores/consoleConfigStore';
import { serveCommands } from '../../web/veskos/entry/serveCommands';
import { windowStorage } from '../../web/veskos/foundation/storage/pageStorage';
import { currentRouteAtom } from '../../web/veskos/foundation/stores/currentRoute';
import { useEditorStore } from '../../web/veskos/layers/layerEditorStore';
import type { FromCommandWorker, ToCommandWorker } from '../../web/veskos/worker/protocol';
import { type LiveOptions, startLiveConsole } from './liveConsole';
import { MAIN } from './showBench';

/** Starts the live console with its command worker. Messages are copied and arrive later, as between threads. */
export async function startLiveDesk(options?: LiveOptions) {
  // This is registered first, so that it runs after the page has closed its project.
  let stop = () => {};
  // Reads `stop` only when the test ends, so it finds the function that `startDesk` returned, or
  // does nothing if the start failed earlier.
  onTestFinished(() => {
    stop();
    for (const key of ['effectData', 'swap']) windowStorage.removeItem(key);
    useBizModelStore.setState(useBizModelStore.getInitialState(), true);
    useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
    currentRouteAtom.set('/device');
  });
  const page = await startLiveConsole(options);

  const toWorker: ToCommandWorker[] = [];
  const fromWorker: FromCommandWorker[] = [];
  let postToPage = (_message: FromCommandWorker) => {};
  let killThread = () => {};
  stop = startDesk(page.wsWorker, (onMessage, onDeath) => {
    postToPage = (message) => {
      fromWorker.push(message);
      setImmediate(onMessage, structuredClone(message));
    };
    const worker = serveCommands(postToPage);
    // Ends the worker first and then reports its death to the desk, as a crashed thread would.
    killThread = () => {
      worker.stop();
      onDeath();
    };
    return {
      stop: worker.stop,
      post(message, ports) {
        toWorker.push(message);
        setImmediate(worker.receive, structuredClone(message), ports);
      },
    };
  });
  await expect.poll(() => useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([MAIN]);
  // `killThread` is wrapped so that it looks up the variable at each call and reaches the worker
  // started last.
  return { ...page, desk: page.simulator.desk, toWorker, fromWorker, postToPage, killThread: () => killThread() };
}
