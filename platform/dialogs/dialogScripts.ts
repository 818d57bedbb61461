// The scripts of the dialogs' pages. Both functions are copied there as text, so they use nothing outside themselves.
import type { PageLink } from '../index';
import type { DialogTexts } from './dialogTexts';
import type { ChoiceRules, FolderEntry } from './fileChoice';

export interface FileDialogSetup {
  title: string;
  buttonLabel: string;
  /** What the dialog shows as its folder until the first one is listed. */
  folder: string;
  filterLabels: string[];
  places: { label: string; path: string }[];
  rules: ChoiceRules;
  texts: DialogTexts;
}

interface Place {
  /** The folder that was listed last. What the operator types may begin there. */
  base: string;
  folder: string;
  filterIndex: number;
}

export type FileDialogRequest = { id: number } & (
  | { kind: 'start' }
  | ({ kind: 'list' } & Place)
  | ({ kind: 'accept'; names: string[]; mayReplace: boolean } & Place)
);

export type FileDialogAnswer =
  | { kind: 'listing'; folder: string; entries: FolderEntry[]; suggestion?: string }
  | { kind: 'unreadable' | 'missing' | 'changed' | 'replaces'; name: string }
  | { kind: 'chosen' };

/** A choice is confirmed, since only the page knows whether it still shows what was accepted. */
export type FromFileDialog = FileDialogRequest | { kind: 'confirm'; id: number };

export type ToFileDialog = ({ id: number } & FileDialogAnswer) | { kind: 'place'; path: string };

/**
 * Runs the dialog for files. The folder in its field is the one that counts: the list belongs to it or is empty, and a
 * choice is made there. An answer counts only as long as nothing has been changed since the question.
 */
export function runFileDialog(link: PageLink, setup: FileDialogSetup) {
  const { texts, rules } = setup;
  const find = <T extends HTMLElement = HTMLInputElement>(id: string) => document.getElementById(id) as T;
  const make = (tag: string, properties: object) => Object.assign(document.createElement(tag), properties);
  const [folderField, nameField, list, accept] = [find('folder'), find('name'), find('entries'), find('accept')];
  const filter = find<HTMLSelectElement>('filter');
  let base = setup.folder;
  let entries: FolderEntry[] = [];
  let selected = new Set<number>();
  let cursor = -1;
  let mayReplace = false;
  /** Whether the operator has typed a name, which no suggestion may change any more. */
  let isNamed = false;
  /** The name that was proposed for a new file. */
  let suggestion = '';
  /** The requests for a listing and for a choice whose answers are awaited, or 0. */
  let [listing, judging] = [0, 0];
  let newest = 0;

  const send = (message: FromFileDialog) => link.send(message);
  const getPlace = () => ({ base, folder: folderField.value, filterIndex: filter.selectedIndex });

  function enter(path: string) {
    if (!rules.isSaving && path !== base) nameField.value = '';
    folderField.value = path;
    leaveFolder();
    listing = ++newest;
    list.dataset.empty = '…';
    send({ kind: 'list', id: listing, ...getPlace() });
  }

  /** Empties the list as soon as the field names another folder. */
  function leaveFolder() {
    listing = 0;
    drawEntries([]);
    list.dataset.empty = '';
    select([]);
  }

  function submit(isAnswer = false) {
    const picked = entries.filter((_, index) => selected.has(index)).map((entry) => entry.name);
    const names = picked.length > 0 ? picked : [nameField.value.trim()].filter(Boolean);
    if (names.length === 0 && !rules.takesFolders) return;
    judging = ++newest;
    accept.textContent = '…';
    send({ kind: 'accept', id: judging, ...getPlace(), names, mayReplace: isAnswer && mayReplace });
  }

  function activate() {
    const entry = entries[cursor];
    if (entry?.isFolder) enter(entry.path);
    else submit();
  }

  /** Marks what is selected. That takes back a choice, and the question whether to replace a file. */
  function select(indexes: number[]) {
    selected = new Set(indexes);
    judging = 0;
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

  function drawEntries(found: FolderEntry[]) {
    entries = found;
    cursor = -1;
    selected = new Set();
    list.replaceChildren(...entries.map(drawRow));
  }

  link.onMessage((message) => {
    const received = message as ToFileDialog;
    if (received.kind === 'place') {
      const { path } = received;
      const place = setup.places.findIndex((candidate) => candidate.path === path);
      return void find('places').children[place]?.removeAttribute('hidden');
    }
    if (received.id !== listing && received.id !== judging) return;
    if (received.kind === 'chosen') return send({ kind: 'confirm', id: received.id });
    if (received.kind === 'listing') {
      listing = 0;
      base = received.folder;
      folderField.value = base;
      suggestion = received.suggestion ?? (rules.isSaving ? suggestion : '');
      if (received.id === judging) {
        // The name was that of this folder, unless a new file has one and the folder was chosen in the list.
        if (!rules.isSaving || selected.size === 0) {
          nameField.value = '';
          isNamed = false;
        }
        select([]);
      }
      if (!isNamed) nameField.value ||= suggestion;
      list.dataset.empty = texts.empty;
      return drawEntries(received.entries);
    }
    if (received.kind === 'changed') enter(folderField.value);
    if (received.kind === 'unreadable') list.dataset.empty = '';
    find('notice').textContent = texts[received.kind].replace('{name}', () => received.name);
    mayReplace = received.kind === 'replaces';
    accept.textContent = mayReplace ? texts.replace : setup.buttonLabel;
  });

  document.title = setup.title;
  Object.assign(find('up'), { title: texts.up, ariaLabel: texts.up, onclick: () => enter(`${folderField.value}/..`) });
  Object.assign(find('cancel'), { textContent: texts.cancel, onclick: () => close() });
  Object.assign(accept, { textContent: setup.buttonLabel });
  // The second click of a double click must not answer the question that the first one raised.
  accept.onclick = (event) => event.detail < 2 && submit(true);
  Object.assign(folderField, { ariaLabel: texts.folder, value: setup.folder, oninput: leaveFolder });
  Object.assign(nameField, {
    ariaLabel: texts.fileName,
    placeholder: texts.fileName,
    oninput() {
      isNamed = true;
      select([]);
    },
  });
  Object.assign(filter, {
    ariaLabel: texts.fileType,
    hidden: setup.filterLabels.length === 0,
    onchange: () => enter(folderField.value),
  });
  Object.assign(list, { ariaLabel: texts.folder, ariaMultiSelectable: String(rules.takesMany) });
  list.dataset.empty = '…';
  filter.append(...setup.filterLabels.map((label) => new Option(label)));
  find('places').append(
    ...setup.places.map(({ label, path }) =>
      make('button', { textContent: label, title: path, hidden: true, onclick: () => enter(path) }),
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
    if (key === 'Backspace') enter(`${folderField.value}/..`);
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      event.preventDefault();
      pick(cursor + (key === 'ArrowDown' ? 1 : -1), event);
    }
  });
  (rules.isSaving ? nameField : list).focus();
  listing = ++newest;
  send({ kind: 'start', id: listing });
}

export function runErrorBox(link: PageLink, setup: { title: string; text: string; buttonLabel: string }) {
  document.title = setup.title;
  document.getElementById('text')?.append(setup.text);
  const button = document.getElementById('accept');
  button?.append(setup.buttonLabel);
  button?.addEventListener('click', () => link.send('read'));
  button?.focus();
  addEventListener('keydown', ({ key }) => key === 'Escape' && link.send('read'));
}
