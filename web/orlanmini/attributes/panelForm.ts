import { useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../common/isEqual';
import type { Change, Setting } from '../../kit/form/setting';

interface ToldOfPanel {
  /** Why nothing in the panel can be changed. */
  obstacle?: string;
  /** Which fields stand for several things that differ. The panel has the value of one of them. */
  mixed?: Readonly<Partial<Record<string, boolean>>>;
}

/** What the panel's fields belong to: its values, and what its owner says of them. */
export interface PanelThing<Value, Told extends ToldOfPanel> {
  value: Value;
  told: Told;
}

interface PanelListener<Value> {
  /** Called on each change, whoever makes it, with the changed fields and all of them. */
  onChange?(changed: Partial<Value>, all: Value): void;
  /** Called when a drag or a choice of colour is over. */
  onStop?(all: Value): void;
}

/** Keeps the values of a panel that sends nothing itself. The owner hears of each change, also of its own. */
export function usePanelForm<Value extends object, Told extends ToldOfPanel>(
  getInitial: () => Value,
  told: Told,
  listener: PanelListener<Value>,
) {
  const [form] = useState(() => createPanelForm(getInitial(), { told, listener }));
  useLayoutEffect(() => {
    form.latest = { told, listener };
  });
  const value = useStore(form.store);
  return { ...form, value, things: [{ value, told }] };
}

export function createPanelForm<Value extends object, Told extends ToldOfPanel>(
  initial: Value,
  latest: { told: Told; listener: PanelListener<Value> },
) {
  type Thing = PanelThing<Value, Told>;
  const store = createStore(() => initial);

  function write(fields: Partial<Value>, mixed: ToldOfPanel['mixed'] = {}): void {
    const old = store.getState();
    const isNews = ([name, value]: [string, unknown]) => {
      const before = old[name as keyof Value];
      return !isEqual(before, value) || (mixed[name] === true && before !== value);
    };
    const changed = Object.fromEntries(Object.entries(fields).filter(isNews)) as Partial<Value>;
    if (Object.keys(changed).length === 0) return;
    const all = { ...old, ...changed };
    store.setState(all, true);
    form.latest.listener.onChange?.(changed, all);
  }

  function change(next: Change<Thing, Value>): boolean {
    const value = store.getState();
    const { told } = form.latest;
    // The operator may choose for all what one of the things has already.
    write(next(value, { value, told }), told.mixed);
    return true;
  }

  const stop = () => form.latest.listener.onStop?.(store.getState());

  const setting: Setting<Thing, Value> = {
    read: ({ value }) => value,
    findObstacle: ({ told }) => told.obstacle,
    nameOf: () => 'panel',
    begin() {
      const before = store.getState();
      return {
        move: change,
        async end() {
          stop();
          return true;
        },
        cancel() {
          write(before);
          stop();
        },
      };
    },
    set: async (_things, next) => change(next),
  };

  const form = { store, latest, write: (fields: Partial<Value>) => write(fields), setting };
  return form;
}
