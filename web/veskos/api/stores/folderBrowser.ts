import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { isSuccess } from '../client/serviceReply';
import type { Data } from '../contract/index';
import { getVideoStationFileList } from '../endpoints/logs';

export interface ShownFolder {
  /** The names of the folders that lead to the shown one, itself included. Without any, nothing is shown. */
  path: readonly string[];
  entries: Readonly<Data<'GET vexhub/video-station/file/list'>>;
  /** Whether the entries are still awaited. */
  isReading: boolean;
}

const SEPARATOR = '\\';
const NOTHING: ShownFolder = { path: [], entries: [], isReading: false };

/** Walks through the folders of the computer that runs the device service. */
export function createFolderBrowser() {
  const store = createStore<ShownFolder>(() => NOTHING);
  const requests = newestOnly();
  let address = '';

  async function read(path: readonly string[]): Promise<ShownFolder> {
    const reply = await getVideoStationFileList({ dirPath: address });
    return isSuccess(reply) ? { path, entries: reply.data ?? [], isReading: false } : NOTHING;
  }

  /** Shows a folder, at first without its entries, since a slow disk may take seconds to tell them. */
  async function open(path: readonly string[], dirPath = [...path, ''].join(SEPARATOR)): Promise<void> {
    const isNewest = requests.begin();
    address = dirPath;
    store.setState({ path, entries: [], isReading: true });
    const folder = await read(path);
    // This answer is out of date. It must not move the export to a folder that the operator has left.
    if (isNewest()) store.setState(folder);
  }

  /** Whether the folder still holds what is shown. If it does not, what is there now is shown instead. */
  async function confirm(): Promise<boolean> {
    const isNewest = requests.remember();
    const shown = store.getState();
    const folder = await read(shown.path);
    if (!isNewest()) return false;
    const identify = ({ path, entries }: ShownFolder) => [path, entries.map(({ filePath }) => filePath)];
    if (isEqual(identify(folder), identify(shown))) return true;
    store.setState(folder);
    return false;
  }

  return {
    store,
    open: (path: readonly string[]) => open(path),
    confirm,
    openDisk: (path: string) => open([path.replace(/[\\/]+$/, '')]),
    enter: (name: string) => open([...store.getState().path, name]),
    /**
     * Shows one of the folders that lead to the current one. Level 0 is the root, which keeps its separator: "C:" alone
     * is the drive's working folder.
     */
    openLevel(level: number): Promise<void> {
      const path = store.getState().path.slice(0, level + 1);
      return level === 0 ? open(path) : open(path, path.join(SEPARATOR));
    },
    close() {
      requests.begin();
      store.setState(NOTHING);
    },
  };
}
