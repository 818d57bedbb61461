// The scripts of the dialogs' pages. Both functions are copied there as text, so they use nothing outside themselves.
import type { PageLink } from '../index';
import type { DialogTexts } from './dialogTexts';
import type { ChoiceRules, FolderEntry } from './fileChoice';

export interface FileDialogSetup {
  title: string;
  buttonLabel: string;
  folder: string;
  name: string;
  filterLabels: string[];
  places: { label: string; path: string }[];
  rules: ChoiceRules;
  texts: DialogTexts;
}

export type FromFileDialog = { folder: string; filterIndex: number } & (
  | { kind: 'list' }
  | { kind: 'accept'; names: string[]; mayReplace: boolean }
);

export type ToFileDialog =
  | { kind: 'listing'; folder: string; entries: FolderEntry[] }
  | { kind: 'unreadable' | 'missing' | 'replaces'; name: string };

export function runFileDialog(link: PageLink, setup: FileDialogSetup) {
  const { texts, rules } = setup;
  const find = <T extends HTMLElement = HTMLInputElement>(id: string) => document.getElementById(id) as T;
  const make = (tag: string, properties: object) => Object.assign(document.createElement(tag), properties);
  const [folderField, nameField, list, accept] = [find('folder'), find('name'), find('entries'), find('accept')];
  const filter = find<HTMLSelectElement>('filter');
  let { folder } = setup;
  let entries: FolderEntry[] = [];
  let selected = new Set<number>();
  let cursor = -1;
  let mayReplace = false;

  const send = (message: FromFileDialog) => link.send(message);
  const enter = (path: string) => send({ kind: 'list', folder: path, filterIndex: filter.selectedIndex });

  function submit() {
    const picked = entries.filter((_, index) => selected.has(index)).map((entry) => entry.name);
    const names = picked.length > 0 ? picked : [nameField.value.trim()].filter(Boolean);
    send({ kind: 'accept', folder, filterIndex: filter.selectedIndex, names, mayReplace });
  }

  function activate() {
    const entry = entries[cursor];
    if (entry?.isFolder) enter(entry.path);
    else submit();
  }

  /** Marks what is selected. That takes back the question whether to replace a file: it was about another one. */
  function select(indexes: number[]) {
    selected = new Set(indexes);
    mayReplace = false;
    accept.textContent = setup.buttonLabel;
    find('notice').textContent = '';
    [...list.children].forEach((row, index) => {
      row.ariaSelected = String(selected.has(index));
    });
  }

  function pick(index: number, { ctrlKey, metaKey, shiftKey }: MouseEvent | KeyboardEvent) {
    if (!entries[index]) return;
    const [from, to] = [Math.min(Math.max(cursor, 0), index), Math.max(cursor, index)];
    const others = [...selected].filter((other) => other !== index);
    if (rules.takesMany && shiftKey)
      select([...selected, ...Array.from({ length: to - from + 1 }, (_, step) => from + step)]);
    else if (rules.takesMany && (ctrlKey || metaKey)) select(selected.has(index) ? others : [...others, index]);
    else select([index]);

    cursor = index;
    list.children[index]?.scrollIntoView({ block: 'nearest' });
    const named = entries.filter((entry, at) => selected.has(at) && (rules.takesFolders || !entry.isFolder));
    if (named.length > 0 || !rules.isSaving) nameField.value = named.map((entry) => entry.name).join(', ');
  }

  function drawRow({ name, isFolder, size, modifiedMs }: FolderEntry, index: number) {
    const sizeText = size < 2 ** 20 ? `${Math.ceil(size / 1024)} KB` : `${(size / 2 ** 20).toFixed(1)} MB`;
    const modified = new Date(modifiedMs).toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' });
    const row = make('div', { role: 'option', className: isFolder ? 'folder' : '', ondblclick: activate });
    row.onclick = (event) => pick(index, event);
    row.append(
      make('span', { className: 'name', textContent: name, title: name }),
      make('span', { className: 'fact', textContent: isFolder ? '' : sizeText }),
      make('span', { className: 'fact', textContent: modified }),
    );
    return row;
  }

  link.onMessage((message) => {
    const received = message as ToFileDialog;
    if (received.kind !== 'listing') {
      find('notice').textContent = texts[received.kind].replace('{name}', () => received.name);
      mayReplace = received.kind === 'replaces';
      if (mayReplace) accept.textContent = texts.replace;
      return;
    }
    if (!rules.isSaving && received.folder !== folder) nameField.value = '';
    ({ folder, entries } = received);
    folderField.value = folder;
    cursor = -1;
    list.replaceChildren(...entries.map(drawRow));
    select([]);
  });

  document.title = setup.title;
  Object.assign(find('up'), { title: texts.up, ariaLabel: texts.up, onclick: () => enter(`${folder}/..`) });
  Object.assign(find('cancel'), { textContent: texts.cancel, onclick: () => close() });
  Object.assign(accept, { textContent: setup.buttonLabel });
  // The second click of a double click must not answer the question that the first one raised.
  accept.onclick = (event) => event.detail < 2 && submit();
  Object.assign(folderField, { ariaLabel: texts.folder, value: folder });
  Object.assign(nameField, {
    ariaLabel: texts.fileName,
    placeholder: texts.fileName,
    value: setup.name,
    oninput: () => select([]),
  });
  Object.assign(filter, {
    ariaLabel: texts.fileType,
    hidden: setup.filterLabels.length === 0,
    onchange: () => enter(folder),
  });
  Object.assign(list, { ariaLabel: texts.folder, ariaMultiSelectable: String(rules.takesMany) });
  list.dataset.empty = texts.empty;
  filter.append(...setup.filterLabels.map((label) => new Option(label)));
  find('places').append(
    ...setup.places.map(({ label, path }) =>
      make('button', { textContent: label, title: path, onclick: () => enter(path) }),
    ),
  );

  addEventListener('keydown', (event) => {
    const { key, target } = event;
    if (key === 'Escape') close();
    if (key === 'Enter' && !event.repeat && !event.isComposing) {
      if (target === folderField) enter(folderField.value);
      if (target === nameField) submit();
      if (target === list) activate();
    }
    if (target !== list) return;
    if (key === 'Backspace') enter(`${folder}/..`);
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      event.preventDefault();
      pick(cursor + (key === 'ArrowDown' ? 1 : -1), event);
    }
  });
  (rules.isSaving ? nameField : list).focus();
  enter(folder);
}

export function runErrorBox(_link: PageLink, setup: { title: string; text: string; buttonLabel: string }) {
  document.title = setup.title;
  document.getElementById('text')?.append(setup.text);
  const button = document.getElementById('accept');
  button?.append(setup.buttonLabel);
  button?.addEventListener('click', () => close());
  button?.focus();
  addEventListener('keydown', ({ key }) => key === 'Escape' && close());
}
