import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { centerOnPrimary } from '../centerOnPrimary';
import type { Dialogs, FileDialogOptions, PageLink, Platform, PlatformWindow } from '../index';
import { DIALOG_BACKGROUND, ERROR_BOX_ADDRESS, FILE_DIALOG_ADDRESS } from './dialogDocuments';
import {
  type FileDialogSetup,
  type FromFileDialog,
  runErrorBox,
  runFileDialog,
  type ToFileDialog,
} from './dialogScripts';
import { getDialogTexts } from './dialogTexts';
import { type ChoiceRules, findStart, judgeChoice, listFolder } from './fileChoice';

type Desktop = Pick<Platform, 'createWindow' | 'getDisplays' | 'getPath'>;

/** A page of a browser never learns the path of a file, so the dialogs are windows of our own. */
export function createWindowDialogs(desktop: Desktop): Omit<Dialogs, 'showUnsavedFile'> {
  return {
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
      await showUntilClosed(createDialog(desktop, [480, 220], runErrorBox, setup), ERROR_BOX_ADDRESS);
    },
  };
}

async function chooseFiles(
  desktop: Desktop,
  options: FileDialogOptions,
  rules: ChoiceRules,
  parent?: PlatformWindow,
): Promise<string[]> {
  const texts = getDialogTexts();
  const filters = rules.takesFiles ? (options.filters ?? []) : [];
  const verb = rules.isSaving ? texts.save : rules.takesFiles ? texts.open : texts.chooseFolder;
  const window = createDialog<FileDialogSetup>(desktop, [820, 520], runFileDialog, {
    ...(await findStart(options.defaultPath, desktop.getPath('home'))),
    title: options.title || verb,
    buttonLabel: options.buttonLabel || verb,
    filterLabels: filters.map(({ name, extensions = [] }) => {
      const patterns = extensions.map((extension) => `*.${extension}`).join(' ');
      return name && patterns ? `${name} (${patterns})` : name || patterns || texts.allFiles;
    }),
    places: [
      ...(['home', 'desktop', 'documents', 'downloads'] as const).map((name) => ({
        label: texts[name],
        path: desktop.getPath(name),
      })),
      ...listRoots().map((path) => ({ label: path, path })),
    ].filter(({ path }) => existsSync(path)),
    rules,
    texts,
  });
  if (parent) attach(window, parent);

  let chosen: string[] = [];
  async function answer(request: FromFileDialog): Promise<ToFileDialog | undefined> {
    const filter = filters[request.filterIndex];
    const verdict =
      request.kind === 'list'
        ? ({ kind: 'enter', folder: resolve(request.folder) } as const)
        : await judgeChoice({ ...request, filter }, rules);

    if (verdict.kind === 'nothing') return undefined;
    if (verdict.kind === 'chosen') {
      chosen = verdict.paths;
      return void window.destroy();
    }
    if (verdict.kind !== 'enter') return verdict;
    return listFolder(verdict.folder, rules, filter).then(
      (entries) => ({ kind: 'listing', folder: verdict.folder, entries }),
      () => ({ kind: 'unreadable', name: verdict.folder }),
    );
  }
  // The requests of the dialog are answered in their order. Otherwise the listing of a slow folder could replace that
  // of the one entered after it.
  let answered = Promise.resolve();
  window.events.on('page-message', (request, reply) => {
    answered = answered.then(() => answer(request as FromFileDialog)).then((message) => message && reply(message));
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

const listRoots = () =>
  process.platform === 'win32'
    ? [...'CDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `${letter}:\\`)
    : ['/', process.platform === 'darwin' ? '/Volumes' : '/media'];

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
