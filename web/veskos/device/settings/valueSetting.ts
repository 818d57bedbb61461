import { createSetting } from '../../../kit/form/createSetting';
import type { Change, Edit } from '../../../kit/form/setting';
import { sendOnce } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import { type ChangeReply, cancelledReply, type Failure } from '../../api/client/serviceReply';
import { ownedBy } from '../../api/stores/owners';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { composeDeviceKey } from '../core/deviceItems';
import { numberRequest } from '../reports/reportBus';
import { type DeviceRefusal, deviceRules, trackOn } from './deviceRules';

type ValueEdit<Value, Id extends number | string> = DeviceKey<Id> & { value: Value };

/** How one property of one kind of thing is read, drawn and sent, such as the clock of cards. */
interface ValueRules<Value, Id extends number | string> {
  /** The part of a device's data that holds the value, or what reads it again after a refusal. */
  source: DeviceStoreKey | ((things: readonly DeviceKey<Id>[]) => unknown);
  tag?: DeviceReportTag;
  /** Gives what the page shows now. Gives nothing when the thing is gone. */
  read(key: DeviceKey<Id>): Value | undefined;
  draw(edits: readonly ValueEdit<Value, Id>[]): void;
  /** Sends one request with all edits of a device. */
  send(
    edits: readonly [ValueEdit<Value, Id>, ...ValueEdit<Value, Id>[]],
    device: { sn: string; seq: number },
  ): Promise<ChangeReply>;
  /** Whether a value takes something off that was shown for a moment. */
  takesOff?(value: Value): boolean;
  /** Whether each thing needs a request of its own. */
  isSentAlone?: true;
  /** Whether the same request acts anew, such as by playing a file from its start. It is then never sent twice. */
  actsAnew?: true;
  /** Whether the caller tells the operator of a refusal. */
  isToldByCaller?: true;
  /** How long a change may wait for the one before it. */
  longestWaitMs?: number;
}

/**
 * Makes a setting of what a device has under an id. Gives the function that changes it, which gives the failure if there
 * is one.
 */
export function valueSetting<Value, Id extends number | string = number>(rules: ValueRules<Value, Id>) {
  type Thing = DeviceKey<Id>;
  const nameOf = ({ sn, id }: Thing) => composeDeviceKey({ sn, key: id });
  /** What was asked for last. It may say more than the page shows, such as which of two players is to stop. */
  const asked = ownedBy('device', new Map<string, Value>());
  const toEdit = ({ thing: { sn, id }, value }: Edit<Thing, Value>) => ({ sn, id, value });
  const general = deviceRules<Thing, Value>({}, rules.source);

  const setting = createSetting<Thing, Value, DeviceRefusal>({
    ...general,
    // A view that can tell what is in the way does so itself. Otherwise the device does.
    findObstacle: undefined,
    isAway: undefined,
    takesOff: rules.takesOff,
    longestWaitMs: rules.longestWaitMs,
    nameOf,
    read: (thing) => rules.read(thing) as Value,
    receiverOf: rules.isSentAlone ? nameOf : ({ sn }) => sn,
    track: (thing) =>
      trackOn(thing.sn, {
        key: nameOf(thing),
        find: () => (rules.read(thing) === undefined ? undefined : thing),
      }),
    draw: (edits) => rules.draw(edits.map(toEdit)),
    async send(_receiver, shown, repetition) {
      const edits = shown.map(toEdit);
      const sn = edits[0]?.sn ?? '';
      const seq = numberRequest(rules.tag, () => rules.draw(edits));
      const [first, ...others] = edits.map((edit) => ({ ...edit, value: asked.get(nameOf(edit)) ?? edit.value }));
      if (!first) return undefined;
      const request = () => rules.send([first, ...others], { sn, seq });
      const reply = await (rules.actsAnew ? sendOnce(request()) : repeatChange(request, repetition));
      return reply && { sn, reply };
    },
    tellRefusal(...refusal) {
      if (!rules.isToldByCaller) general.tellRefusal(...refusal);
    },
  });

  return async function change(things: readonly Thing[], newest: Change<Thing, Value>): Promise<Failure | undefined> {
    const { isTaken, refusal } = await setting.ask(things, (now, thing) => {
      const value = newest(now, thing);
      asked.set(nameOf(thing), value);
      return value;
    });
    return isTaken ? undefined : (refusal?.reply ?? cancelledReply());
  };
}
