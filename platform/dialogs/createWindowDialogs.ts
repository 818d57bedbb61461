import { once } from 'node:events';
import { resolve } from 'node:path';
import { centerOnPrimary } from '../centerOnPrimary';
import type { Dialogs, FileDialogOptions, PageLink, Platform, PlatformWindow } from '../index';
import { DIALOG_BACKGROUND, ERROR_BOX_ADDRESS, FILE_DIALOG_ADDRESS } from './dialogDocuments';
import {
  type FileDialogAnswer,
  type FileDialogRequest,
  type FileDialogSetup,
  type FromFileDialog,
  runErrorBox,
  runFileDialog,
  type ToFileDialog,
} from './dialogScripts';
import { getDialogTexts } from './dialogTexts';
import {
  type ChoiceRules,
  findStart,
  guessStart,
  identifyFolder,
  isFolder,
  judgeChoice,
  listFolder,
} from './fileChoice';

interface Desktop extends Pick<Platform, 'createWindow' | 'getDisplays' | 'getPath'> {
  /** The folder of the last choice. The next dialog begins there, unless it is told where. */
  lastFolder?: string;
}

/** A page of a browser never learns the path of a file, so the dialogs are windows of our own. */
export function createWindowDialogs(host: Omit<Desktop, 'lastFolder'>): Omit<Dialogs, 'showUnsavedFile'> {
  const open = new Set<PlatformWindow>();
  const desktop: Desktop = {
    getDisplays: () => host.getDisplays(),
    getPath: (name) => host.getPath(name),
    createWindow(options) {
      const window = host.createWindow(options);
      open.add(window);
      window.events.once('closed', () => open.delete(window));
      return window;
    },
  };
  return {
    getWindows: () => [...open],
    showOpenDialog(options, parent) {
      const has = (flag: string) => options.properties?.includes(flag) ?? false;
      const takesFolders = has('openDirectory');
      const takesFiles = has('openFile') || !takesFolders;
      const rules = { isSaving: false, takesFiles, takesFolders, takesMany: has('multiSelections') };
      return chooseFiles(desktop, options, rules, parent);
    },
    async showSaveDialog(options, parent) {
      const rules = { isSaving: true, takesFiles: true, takesFolders: false, takesMany: false };
      return (await chooseFiles(desktop, options, rules, parent))[0];
    },
    async showErrorBox(title, text) {
      const setup = { title, text, buttonLabel: getDialogTexts().ok };
      const window = createDialog(desktop, [480, 220], runErrorBox, setup);
      let isRead = false;
      window.events.on('page-message', () => {
        isRead = true;
        void window.destroy();
      });
      await showUntilClosed(window, ERROR_BOX_ADDRESS);
      return isRead;
    },
  };
}

/**
 * Shows a dialog for files. It opens without asking any disk, because one that is away may take a minute to answer. Each
 * request of its page is answered as soon as the disks allow, and the page drops what has come too late.
 */
async function chooseFiles(
  desktop: Desktop,
  options: FileDialogOptions,
  rules: ChoiceRules,
  parent?: PlatformWindow,
): Promise<string[]> {
  const texts = getDialogTexts();
  const home = desktop.getPath('home');
  const filters = rules.takesFiles ? (options.filters ?? []) : [];
  const verb = rules.isSaving ? texts.save : rules.takesFiles ? texts.open : texts.chooseFolder;
  const places = listPlaces(desktop);
  const window = createDialog<FileDialogSetup>(desktop, [820, 520], runFileDialog, {
    title: options.title || verb,
    buttonLabel: options.buttonLabel || verb,
    folder: guessStart(options.defaultPath, desktop.lastFolder ?? home, rules),
    filterLabels: filters.map(({ name, extensions = [] }) => {
      const patterns = extensions.map((extension) => `*.${extension}`).join(' ');
      return name && patterns ? `${name} (${patterns})` : name || patterns || texts.allFiles;
    }),
    places,
    rules,
    texts,
  });
  if (parent) attach(window, parent);

  /** The folders that the operator has seen, by their paths. */
  const seen = new Map<string, string | undefined>();
  let offered: { id: number; folder: string; paths: string[] } | undefined;
  let chosen: string[] = [];

  async function list(folder: string, filterIndex: number, suggestion?: string): Promise<FileDialogAnswer> {
    try {
      const identity = await identifyFolder(folder);
      const entries = await listFolder(folder, rules, filters[filterIndex]);
      seen.set(folder, identity);
      return { kind: 'listing', folder, entries, suggestion };
    } catch {
      return { kind: 'unreadable', name: folder };
    }
  }

  async function answer(request: FileDialogRequest): Promise<FileDialogAnswer | undefined> {
    if (request.kind === 'start') {
      const { lastFolder } = desktop;
      // The last folder may have been on a stick that is gone.
      const isThere = lastFolder !== undefined && (await isFolder(lastFolder));
      const { folder, name } = await findStart(options.defaultPath, isThere ? lastFolder : home);
      return list(folder, 0, name);
    }
    const folder = resolve(request.base, request.folder);
    if (request.kind === 'list') return list(folder, request.filterIndex);

    const identity = await identifyFolder(folder);
    if (identity && seen.has(folder) && seen.get(folder) !== identity) return { kind: 'changed', name: folder };
    const verdict = await judgeChoice({ ...request, folder, filter: filters[request.filterIndex] }, rules);
    if (verdict.kind === 'enter') return list(verdict.folder, request.filterIndex);
    if (verdict.kind !== 'chosen') return verdict.kind === 'nothing' ? undefined : verdict;
    offered = { id: request.id, folder, paths: verdict.paths };
    return { kind: 'chosen' };
  }

  window.events.on('page-message', (message, send) => {
    const reply = (sent: ToFileDialog) => send(sent);
    const request = message as FromFileDialog;
    if (request.kind === 'confirm') {
      if (offered?.id !== request.id) return;
      chosen = offered.paths;
      desktop.lastFolder = offered.folder;
      return void window.destroy();
    }
    void answer(request).then((found) => found && reply({ ...found, id: request.id }));
    if (request.kind !== 'start') return;
    for (const { path } of places) void isPlaceThere(path).then((isThere) => isThere && reply({ kind: 'place', path }));
  });

  await showUntilClosed(window, FILE_DIALOG_ADDRESS);
  return chosen;
}

/** Puts a dialog over its parent, and closes it with that. A browser cannot bind the two more closely. */
function attach(dialog: PlatformWindow, parent: PlatformWindow): void {
  const close = () => void dialog.destroy();
  parent.events.once('closed', close);
  dialog.events.once('closed', () => parent.events.off('closed', close));
  centerOver(dialog, parent).catch(() => {});
}

async function centerOver(dialog: PlatformWindow, parent: PlatformWindow): Promise<void> {
  const [{ bounds: outer }, { bounds: inner }] = await Promise.all([parent.getState(), dialog.getState()]);
  const x = Math.round(outer.x + (outer.width - inner.width) / 2);
  const y = Math.round(outer.y + (outer.height - inner.height) / 2);
  await dialog.setBounds({ x, y });
}

/** The places that are being asked for. A disk that is away is asked once, however many dialogs open meanwhile. */
const awaited = new Map<string, Promise<boolean>>();

function isPlaceThere(path: string): Promise<boolean> {
  const answer = awaited.get(path) ?? isFolder(path).finally(() => awaited.delete(path));
  awaited.set(path, answer);
  return answer;
}

/** The places that a dialog offers. Each is shown once its disk has answered. */
function listPlaces({ getPath }: Desktop): FileDialogSetup['places'] {
  const texts = getDialogTexts();
  const roots =
    process.platform === 'win32'
      ? [...'CDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `${letter}:\\`)
      : ['/', process.platform === 'darwin' ? '/Volumes' : '/media'];
  return [
    ...(['home', 'desktop', 'documents', 'downloads'] as const).map((name) => ({
      label: texts[name],
      path: getPath(name),
    })),
    ...roots.map((path) => ({ label: path, path })),
  ];
}

function createDialog<Setup>(
  desktop: Desktop,
  [width, height]: [number, number],
  script: (link: PageLink, setup: Setup) => void,
  setup: Setup,
): PlatformWindow {
  const source = `addEventListener('DOMContentLoaded', () => (${script})(link, ${JSON.stringify(setup)}));`;
  return desktop.createWindow({
    ...centerOnPrimary(desktop.getDisplays(), width, height),
    backgroundColor: DIALOG_BACKGROUND,
    // A document that is its own address has the origin "null".
    preload: { origin: 'null', source },
  });
}

async function showUntilClosed(window: PlatformWindow, address: string): Promise<void> {
  const closed = once(window.events, 'closed');
  try {
    await window.show();
    await window.loadURL(address);
    await window.focus();
  } catch (error) {
    // A dialog that was closed before it was ready counts as cancelled.
    if (!window.isDestroyed()) {
      await window.destroy();
      throw error;
    }
  }
  await closed;
}
