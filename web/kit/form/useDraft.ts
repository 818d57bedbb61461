import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../common/isEqual';
import type { Field, Range, Section } from './section';
import type { Change, Setting } from './setting';
import { withoutChange } from './withoutChange';

/** What a form shows until its Apply button is pressed. The sections of the form have it as their thing. */
export interface Draft<Value> {
  value: Value;
  /** What the review allows, by the path of a field. */
  ranges: Readonly<Record<string, Partial<Range>>>;
  /** The message that says why the draft cannot be applied. */
  error?: string;
  isApplying: boolean;
  /** The draft as it was last accepted. The thing may have made something else of it, which is no edit of the operator. */
  accepted?: Value;
  /** The paths of the fields with an entry that cannot be taken. The draft does not contain these entries. */
  flawedPaths: readonly string[];
}

/** What a review says of a draft. What it leaves out stays, except for ranges and errors, which are given anew. */
export type Review<Value> = Partial<Omit<Draft<Value>, 'isApplying' | 'accepted' | 'flawedPaths'>>;

export interface DraftRules<Value> {
  /** Looks at the draft after each change, and may ask the service. A late answer is dropped. */
  review?(value: Value): Review<Value> | undefined | Promise<Review<Value> | undefined>;
  /** Applies the draft. Gives true when everything was accepted; otherwise it has told the operator why not. */
  apply(value: Value): Promise<boolean>;
  /**
   * Gives the draft that a new stored value begins after something was edited in the one before. It is for forms whose
   * fields depend on each other. Without it each edited field stays as it is.
   */
  keepEdits?(stored: Value, edited: Value, storedBefore: Value): Value;
  /** Where the form keeps what was edited for a thing while it shows another one, or nothing. Without it that is dropped. */
  left?: LeftDrafts<Value>;
}

/** What was edited and not applied, by the name of its thing, with the stored value in which it was edited. */
export type LeftDrafts<Value> = Map<string, { value: Value; base: Value }>;

export type DraftSection<Value, Id extends string = string> = Omit<Section<Draft<Value>, Value, Id>, 'setting'>;

/**
 * Keeps a draft of a stored value. Another thing begins a new draft. So does a new stored value, once the draft is not being
 * applied any more; what was edited stays in it.
 */
export function useDraft<Value>(stored: Value, thingName: string, rules: DraftRules<Value>) {
  function begin(first: Value) {
    // Each draft has the rules of its own thing. When another thing is shown while a draft waits to be applied, that draft
    // must not reach the other one.
    const ownRules = { ...rules };
    return { draft: createDraft(first, thingName, ownRules), ownRules, base: stored, thingName };
  }
  function resume() {
    const left = rules.left?.get(thingName);
    return begin(left ? (rules.keepEdits ?? withoutChange)(stored, left.value, left.base) : stored);
  }
  const [shown, show] = useState(resume);
  const { draft, ownRules, base } = shown;
  const state = useStore(draft.store);
  if (shown.thingName !== thingName) show(resume());
  else if (!state.isApplying && !isEqual(base, stored)) {
    const before = state.accepted ?? base;
    const isEdited = !isEqual(state.value, before);
    show(begin(isEdited ? (rules.keepEdits ?? withoutChange)(stored, state.value, before) : stored));
  }
  useEffect(() => void Object.assign(ownRules, rules));
  useEffect(
    () => () => {
      const { value, accepted = shown.base } = shown.draft.store.getState();
      if (isEqual(value, accepted)) shown.ownRules.left?.delete(shown.thingName);
      else shown.ownRules.left?.set(shown.thingName, { value, base: accepted });
    },
    [shown],
  );
  // The first review comes at once, so that what cannot be applied says so before anything is changed.
  useEffect(() => void draft.review(), [draft]);
  return {
    ...state,
    ...draft,
    things: [state],
    isChanged: !isEqual(state.value, base),
    isFlawed: state.flawedPaths.length > 0,
    /** Gives up what was edited, such as after a refusal. */
    reset() {
      rules.left?.delete(thingName);
      show((now) => (now.thingName === thingName ? begin(stored) : now));
    },
  };
}

export function createDraft<Value>(stored: Value, thingName: string, rules: DraftRules<Value>) {
  const store = createStore<Draft<Value>>(() => ({ value: stored, ranges: {}, isApplying: false, flawedPaths: [] }));
  const sections = new Map<DraftSection<Value>, Section<Draft<Value>, Value>>();
  let changeCount = 0;
  let reviewing: Promise<void> = Promise.resolve();

  function change(next: Change<Draft<Value>, Value>): boolean {
    const draft = store.getState();
    if (draft.isApplying) return false;
    changeCount++;
    store.setState({ value: next(draft.value, draft), error: undefined });
    return true;
  }

  async function reviewNewest(): Promise<void> {
    const reviewed = changeCount;
    const found = await rules.review?.(store.getState().value);
    if (reviewed !== changeCount || !found) return;
    store.setState({ ranges: {}, error: undefined, ...found });
  }

  function startReview(): Promise<void> {
    reviewing = reviewNewest();
    return reviewing;
  }

  async function end(): Promise<boolean> {
    await startReview();
    return true;
  }

  const setting: Setting<Draft<Value>, Value> = {
    read: ({ value }) => value,
    nameOf: () => thingName,
    findObstacle: ({ isApplying }) => (isApplying ? 'form.applying' : undefined),
    begin() {
      const before = store.getState().value;
      return { move: change, end, cancel: () => void change(() => before) };
    },
    set: async (_things, next) => change(next) && end(),
    flag: (path, isFlawed) =>
      store.setState(({ flawedPaths }) => {
        const others = flawedPaths.filter((other) => other !== path);
        return { flawedPaths: isFlawed ? [...others, path] : others };
      }),
  };

  return {
    store,
    setting,
    review: startReview,
    /** Makes a section of the form from its table. The same table gives the same section for the life of the draft. */
    toSection(table: DraftSection<Value>): Section<Draft<Value>, Value> {
      const known = sections.get(table) ?? { ...table, setting, fields: table.fields.map(withReviewedRange) };
      sections.set(table, known);
      return known;
    },
    /** Applies the draft once its review is there. One Apply runs at a time. */
    async apply(): Promise<boolean> {
      if (store.getState().isApplying) return false;
      store.setState({ isApplying: true });
      try {
        await reviewing;
        const { error, value, flawedPaths } = store.getState();
        const isAccepted = error === undefined && flawedPaths.length === 0 && (await rules.apply(value));
        if (isAccepted) {
          store.setState({ accepted: value });
          rules.left?.delete(thingName);
        }
        return isAccepted;
      } finally {
        store.setState({ isApplying: false });
      }
    },
  };
}

function withReviewedRange<Value>(field: Field<Draft<Value>, Value>): Field<Draft<Value>, Value> {
  return {
    ...field,
    range(value, draft) {
      const [own, reviewed] = [field.range?.(value, draft), draft.ranges[field.path]];
      return {
        ...own,
        ...reviewed,
        min: Math.max(own?.min ?? -Infinity, reviewed?.min ?? -Infinity),
        max: Math.min(own?.max ?? Infinity, reviewed?.max ?? Infinity),
      };
    },
  };
}
