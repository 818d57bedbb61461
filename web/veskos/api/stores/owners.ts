// State that belongs to a device, to the open project or to the connection, and ends with it. An id, a wait or a gesture
// that outlives its owner would mean something else afterwards.

import type { StoreApi } from 'zustand/vanilla';
import { isRecord } from '../../../common/isRecord';
import { PROJECT_REPLACING_STATES } from '../../foundation/enums/device';
import type { Atom } from '../../foundation/stores/atom';
import type { DeviceRecord } from '../../foundation/types/device';
import { useDeviceListStore } from './deviceListStore';
import { useProjectDeviceStore } from './projectDevices';
import { serviceConnectionAtom } from './serviceConnection';
import { endTerm } from './terms';

/**
 * A device ends when it leaves the open project, and also when a file or a backup replaces all that it holds. Only the
 * latter ends its `contents`, to which belongs what outlasts the page.
 */
export type Owner = 'device' | 'contents' | 'project' | 'connection';

type AnyAtom = Pick<Atom<never>, 'key' | 'set'> & { get(): unknown };
type AnyStore = Pick<StoreApi<object>, 'getState' | 'getInitialState'> & {
  setState(state: never, replace: true): void;
};
type AtEnd = (sn: string) => void;

const endings: Readonly<Record<Owner, Set<AtEnd>>> = {
  device: new Set([endTerm]),
  contents: new Set(),
  project: new Set([endTerm]),
  connection: new Set(),
};

/** Calls back whenever such an owner ends, with the serial number of a device. Gives the function that stops this. */
export function atEnd(owner: Owner, end: AtEnd): () => void {
  endings[owner].add(end);
  return () => void endings[owner].delete(end);
}

/**
 * Makes a map, a set, an atom or a store as it was at first whenever its owner ends. What belongs to devices loses the
 * entries of that device alone: those whose key is its serial number or begins with it, or which have it as their `sn`.
 */
export function ownedBy<
  State extends Map<string, unknown> | Map<object, unknown> | Set<string> | Set<object> | AnyAtom | AnyStore,
>(owner: Exclude<Owner, 'contents'>, state: State): State {
  const initial = 'key' in state ? state.get() : undefined;
  atEnd(owner, (sn) => {
    if ('getInitialState' in state) {
      const first: Record<string, unknown> = { ...state.getInitialState() };
      const fields = Object.entries(state.getState()).map(([name, value]) => [
        name,
        withoutDevice(value, sn, first[name]),
      ]);
      state.setState((owner === 'device' ? Object.fromEntries(fields) : first) as never, true);
    } else if ('key' in state)
      state.set((owner === 'device' ? withoutDevice(state.get(), sn, initial) : initial) as never);
    else if (owner !== 'device') state.clear();
    else for (const key of state.keys()) if (isOf(sn, key)) (state as Set<unknown>).delete(key);
  });
  return state;
}

const isOf = (sn: string, item: unknown): boolean =>
  typeof item === 'string'
    ? item === sn || item.startsWith(`${sn} `)
    : typeof item === 'object' && item !== null && 'sn' in item && item.sn === sn;

function withoutDevice(value: unknown, sn: string, initial: unknown): unknown {
  if (Array.isArray(value))
    return value.some((item) => isOf(sn, item)) ? value.filter((item) => !isOf(sn, item)) : value;
  if (isOf(sn, value)) return initial;
  if (!(value instanceof Map) && !isRecord(value)) return value;
  const entries = value instanceof Map ? [...value] : Object.entries(value);
  const others = entries.filter(([key]) => !isOf(sn, key));
  if (others.length === entries.length) return value;
  return value instanceof Map ? new Map(others) : Object.fromEntries(others);
}

function end(owner: Owner, sn = ''): void {
  for (const tell of endings[owner]) tell(sn);
}

const isReplaced = ({ status }: DeviceRecord) => PROJECT_REPLACING_STATES.includes(status);

// These are the first to hear of a change, so that nobody else finds the old state.
useDeviceListStore.subscribe(({ deviceList: now }, { deviceList: before }) => {
  if (now === before) return;
  for (const old of before) {
    const device = now.find(({ sn }) => sn === old.sn);
    // What was read while all of it was being replaced may be old too.
    if (!device || isReplaced(device) !== isReplaced(old)) end('device', old.sn);
    if (device && isReplaced(device) !== isReplaced(old)) end('contents', old.sn);
  }
});
useProjectDeviceStore.subscribe(({ project }, old) => {
  if (project?.identify === old.project?.identify) return;
  for (const { sn } of useDeviceListStore.getState().deviceList) end('device', sn);
  end('project');
});
serviceConnectionAtom.subscribe(({ state }, old) => {
  if (state === 'lost' && old.state !== 'lost') end('connection');
});
