import { createStore } from 'zustand/vanilla';
import { isSuccess } from '../client/serviceReply';
import type { Data } from '../contract/index';
import { getVideoStationFileList } from '../endpoints/logs';

export interface ShownFolder {
  /** The names of the folders that lead to the shown one, itself included. */
  path: readonly string[];
  entries: Readonly<Data<'GET vexhub/video-station/file/list'>>;
}

const SEPARATOR = '\\';
const NOTHING: ShownFolder = { path: [], entries: [] };

/** Walks through the folders of the computer that runs the device service. */
export function createFolderBrowser() {
  const store = createStore<ShownFolder>(() => NOTHING);
  let newestRequest = 0;

  async function show(path: readonly string[], dirPath: string): Promise<void> {
    const request = ++newestRequest;
    const reply = await getVideoStationFileList(dirPath);
    // This answer is out of date. It must not move the export to a folder that the operator has left.
    if (request !== newestRequest) return;
    store.setState(isSuccess(reply) ? { path, entries: reply.data ?? [] } : NOTHING);
  }

  /** Shows the folder with this path. An empty path is the start, also after a failure. */
  const open = (path: readonly string[]) => show(path, [...path, ''].join(SEPARATOR));

  /** Shows the root of a disk. What is in the old folder goes at once, because a slow disk may take seconds to answer. */
  function openDisk(path: string): Promise<void> {
    store.setState(NOTHING);
    return open([path.replace(/[\\/]+$/, '')]);
  }

  const enter = (name: string) => open([...store.getState().path, name]);

  /**
   * Shows one of the folders that lead to the current one. Level 0 is the root, which keeps its separator: "C:" alone
   * is the drive's working folder.
   */
  function openLevel(level: number): Promise<void> {
    const path = store.getState().path.slice(0, level + 1);
    return level === 0 ? open(path) : show(path, path.join(SEPARATOR));
  }

  return { store, open, openDisk, enter, openLevel };
}
