import { rateLimit } from '../../../common/rateLimit';
import type { KnobBoard, KnobRow } from '../../../kit/form/knobBoard';
import type { BindFieldAttr } from '../../../kit/form/section';
import type { MovedValue } from './deskControls';

/** The time without a movement after which the hand counts as off the control, in milliseconds. */
const CONTROL_REST_MS = 400;

/** How many of the fields that were offered are kept for movements from before a click. */
const KEPT_COUNT = 100;

interface KnobPanelOptions {
  bindControls(binds: readonly { unique: string }[]): void;
  setAttributes(attributes: readonly BindFieldAttr[]): void;
  /** Called when a control begins or ceases to move. */
  onActive(unique: string, isActive: boolean): void;
}

export interface KnobPanel extends KnobBoard {
  /** Gives the controls to this panel, and gives the function that closes it. The last open panel has them. */
  open(): () => void;
  move(move: MovedValue): void;
}

const openPanels: { take(): void }[] = [];

/** Lets the desk's knobs and faders move the fields of a panel, through the same gestures as the mouse. */
export function createKnobPanel({ bindControls, setAttributes, onActive }: KnobPanelOptions): KnobPanel {
  const sections = new Map<string, readonly KnobRow[]>();
  const rests = new Map<string, ReturnType<typeof setTimeout>>();
  let boundKey = '';
  /** The fields that were offered, also those of earlier selections. The newest come first. */
  let offered: readonly KnobRow[] = [];
  const sendSoon = rateLimit(send);
  const self = { take };

  /** Lists the fields that a control can move. Of two fields with the same key the first one counts. */
  function listRows(): KnobRow[] {
    const rows = new Map<string, KnobRow>();
    for (const row of [...sections.values()].flat()) {
      if (isMovable(row) && !rows.has(row.state.unique)) rows.set(row.state.unique, row);
    }
    return [...rows.values()];
  }

  function send(): void {
    if (openPanels.at(-1) === self) setAttributes(listRows().map(toAttribute));
  }

  /** Offers the fields to the controls: new fields at once, and new values of the same ones at the pace of a drag. */
  function offer(): void {
    if (openPanels.at(-1) !== self) return;
    const rows = listRows();
    const key = JSON.stringify(rows.map(({ state: { unique, id } }) => [unique, id]));
    if (key === boundKey) {
      sendSoon();
      return;
    }
    boundKey = key;
    offered = [...rows, ...offered].slice(0, KEPT_COUNT);
    bindControls(rows.map(({ state: { unique } }) => ({ unique })));
    sendSoon.cancel();
    send();
  }

  function take(): void {
    boundKey = '';
    offer();
  }

  function rest(unique: string): void {
    rests.delete(unique);
    onActive(unique, false);
    // The value is sent back, because a limit may have stopped it while the fader moved on.
    send();
  }

  return {
    put(section, rows) {
      const before = sections.get(section);
      if (before?.length === rows.length && rows.every((row, at) => row === before[at])) return;
      sections.set(section, rows);
      offer();
    },
    remove(section) {
      sections.delete(section);
      offer();
    },
    open() {
      openPanels.push(self);
      take();
      return () => {
        const isInFront = openPanels.at(-1) === self;
        openPanels.splice(openPanels.indexOf(self), 1);
        sendSoon.cancel();
        for (const [unique, timer] of rests) {
          clearTimeout(timer);
          onActive(unique, false);
        }
        rests.clear();
        if (!isInFront) return;
        bindControls([]);
        setAttributes([]);
        openPanels.at(-1)?.take();
      };
    },
    move({ id, realValue: { unique, value }, fieldsAttrs, isBeforeClick }) {
      const isMeant = ({ state }: KnobRow) => state.unique === unique && String(state.id) === String(id);
      // The selection may have changed while the value was on its way. The value counts for the old one, unless the hand
      // moved the control only after that.
      const row = listRows().find(isMeant) ?? (isBeforeClick ? offered.find(isMeant) : undefined);
      if (openPanels.at(-1) !== self || !row) return;
      const moved = fieldsAttrs.find((attribute) => attribute.unique === unique);
      const own = new Map(moved?.children?.map((child) => [child.id, child.value]));
      row.actions.turn((name) => own.get(name) ?? value);
      row.actions.release(true);
      clearTimeout(rests.get(unique));
      rests.set(
        unique,
        setTimeout(() => rest(unique), CONTROL_REST_MS),
      );
      onActive(unique, true);
    },
  };
}

const isMovable = ({ state: { isBindable, kind, value } }: KnobRow) =>
  isBindable && (kind === 'slider' || kind === 'number') && Number.isFinite(value);

const toAttribute = ({ state }: KnobRow): BindFieldAttr => {
  const { id, unique, min, max, step, children, childrenValChangedType, relatedBiz } = state;
  return {
    id,
    unique,
    min,
    max,
    step,
    childrenValChangedType,
    relatedBiz,
    value: Number(state.value),
    children: children?.map((child) => ({ id: child.id, value: Number(child.value) })),
  };
};
