import type { ServiceState } from '../../../../simulator/model/state';
import { isRecord } from '../../../../web/common/isRecord';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, MeantValue, Step } from '../Stage';

/**
 * Requests that set something of a thing, and with it all that the page believes about the rest of that thing. A new
 * source brings values of its own.
 */
const SETTING =
  /^(PUT|POST) (layers|interface|screen|vexhub\/screen|system)\/(?!create|copy|source|take|cut|tbar|freeze|ftb|select|reset)/;
/** Nobody can know what another console has changed in the last moment. */
const UNSEEN_MS = 150;
/** By how much the reports of that may come later after these steps. */
const LONGEST_DELAYS_MS = new Map([
  ['lateReports', 1000],
  ['staleReports', 4000],
]);
/** Fields that follow from others, or that the page writes without a hand. */
const DERIVED = /zorder|resource|capacity|connectorType|interfaces|keyPosition|select|preview|Ratio$|usingSource/;

type Leaves = Map<string, string>;

const kindOf = (name: string) => name.split(' ')[0];
/** The part of a name that the shares of one screen have in common. */
const screenOf = (name: string) => (kindOf(name) === 'screen' ? name.split(' ')[2] : undefined);

/** The values of a thing by their paths. A colour or place is one value, the levels of a picture are several. */
function listLeaves(value: unknown, path = '', found: Leaves = new Map()): Leaves {
  if (isRecord(value) && ('coefficient' in value || !('R' in value || 'x' in value))) {
    for (const [key, part] of Object.entries(value)) listLeaves(part, `${path}.${key}`, found);
  } else if (!DERIVED.test(path)) found.set(path, JSON.stringify(value));
  return found;
}

/** The things that an operator sets, by name. */
const listThings = ({ devices }: ServiceState) =>
  new Map<string, unknown>(
    [A, B].flatMap((sn) => {
      const { layerList = [], interfaceList = [], screenList = [], sourceBackup } = devices[sn] ?? {};
      return [
        ...layerList.map((one) => [`layer ${sn} ${one.layerId}`, one] as const),
        ...interfaceList.map((one) => [`input ${sn} ${one.interfaceId}`, one] as const),
        ...screenList.map((one) => [`screen ${sn} ${one.guid}`, one] as const),
        [`backup ${sn}`, sourceBackup] as const,
      ];
    }),
  );

interface Past {
  /** The values before the present one. */
  older: Set<string>;
  atMs: number;
}

/** A change of one value brings back no old value of another one beside it. */
export const bringsNothingBack: MakeCheck = ({ report, losesReports }) => {
  const pasts = new Map<string, Past>();
  let unseenMs = UNSEEN_MS;
  let undoneAtMs = -Infinity;
  /** When a knob or fader was last moved, perhaps back to where it was. */
  let turnedAtMs = -Infinity;
  let wishedAtMs = -Infinity;
  /** When what has come last of each request was sent, and for which step, by its device and all that it says. */
  const lastSent = new Map<string, { atMs: number; cause: Step | undefined }>();
  /** Whether the newest request has come before for the same wish. */
  let isRepeated = false;
  /** What the operator has chosen last for each field of a thing, and when. Such a value may be an older one too. */
  const meant = new Map<string, { chosen: string; atMs: number }>();
  const isMeantFor = (name: string, value: string, sinceMs: number) =>
    [...meant].some(
      ([key, { chosen, atMs }]) =>
        chosen === value && atMs >= sinceMs && key.startsWith(`${name.slice(name.indexOf(' ') + 1)} `),
    );

  function noteValues(name: string, old: Leaves, now: Leaves): void {
    for (const [path, value] of now) {
      const was = old.get(path);
      if (was === value) continue;
      const past = pasts.get(name + path) ?? { older: new Set(), atMs: 0 };
      past.older.add(was ?? '');
      past.atMs = performance.now();
      pasts.set(name + path, past);
    }
  }

  return {
    onStep({ by, name }) {
      if (by === 'own' || by === 'desk') wishedAtMs = performance.now();
      unseenMs = Math.max(unseenMs, UNSEEN_MS + (LONGEST_DELAYS_MS.get(name) ?? 0));
      if (name === 'undo') undoneAtMs = performance.now();
      if (name === 'knob' || name === 'fader') turnedAtMs = performance.now();
    },
    onArrival(name, body, sentAtMs, sn) {
      const request = `${name} ${sn} ${JSON.stringify(body)}`;
      const last = lastSent.get(request);
      const cause = findCause();
      // Of several presses that have waited for each other, a later one may want the same as an earlier one.
      isRepeated = last !== undefined && last.atMs >= wishedAtMs && last.cause === cause;
      lastSent.set(request, { atMs: sentAtMs, cause });
    },
    onWish(wish, result) {
      wishedAtMs = performance.now();
      if (wish !== 'set') return;
      const { section, field, things, value } = result as MeantValue;
      const choice = { chosen: JSON.stringify(value), atMs: performance.now() };
      for (const thing of things) meant.set(`${thing} ${section} ${field}`, choice);
    },
    onChange({ request = '', isFromOther, before, after, sentAtMs }) {
      if (before.devices === after.devices) return;
      const isOwnSetting = !isFromOther && SETTING.test(request);
      const old = listThings(before);
      for (const [name, thing] of listThings(after)) {
        const was = old.get(name);
        if (was === thing) continue;
        // A choice between main and backup source also changes the layers that show them.
        const isMeantForIt = !name.startsWith('layer') || request.includes('layers/');
        if (!isMeantForIt || !SETTING.test(request)) {
          // A switch or a load makes another layer of it. Of anything else, it only brings new values.
          if (!name.startsWith('layer')) noteValues(name, listLeaves(was), listLeaves(thing));
          else for (const key of pasts.keys()) if (key.startsWith(`${name}.`)) pasts.delete(key);
          continue;
        }
        const oldLeaves = listLeaves(was);
        const changed = [...listLeaves(thing)].filter(([path, value]) => oldLeaves.get(path) !== value);
        // A desk may load a preset on one device of a screen. The next change brings its devices together again.
        const others = [...old].flatMap(([one, share]) =>
          one !== name && screenOf(name) && screenOf(one) === screenOf(name) ? [listLeaves(share)] : [],
        );
        // Another type, such as that of a test pattern, begins with its own values.
        const newTypes = changed.flatMap(([path]) => (path.endsWith('.type') ? path.slice(0, -'type'.length) : []));
        const returning = changed.filter(([path, value]) => {
          const past = pasts.get(name + path);
          if (
            !past ||
            turnedAtMs > past.atMs ||
            newTypes.some((start) => path.startsWith(start)) ||
            others.some((leaves) => leaves.get(path) === value) ||
            isMeantFor(name, value, past.atMs)
          )
            return false;
          return past.older.has(value) && sentAtMs - past.atMs > unseenMs;
        });
        // Only a new wish may bring nothing but an old value.
        const isMeant = (returning.length === changed.length && !isRepeated) || performance.now() - undoneAtMs < 5000;
        if (isOwnSetting && returning.length > 0 && !isMeant && !losesReports())
          report(`a change brings an old value of the same ${kindOf(name)} back`, {
            request,
            name,
            changed,
            returning,
          });
        noteValues(name, oldLeaves, new Map(changed));
      }
    },
  };
};
