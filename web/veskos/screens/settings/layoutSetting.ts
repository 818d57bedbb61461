import type { Change, Setting } from '../../../kit/form/setting';
import { outputPreviewAtom } from '../editor/outputPreview';
import { changeOutputs, type OutputChange } from '../mosaic/changeOutputs';
import type { ChangeCause } from '../mosaic/changeWithBlending';

interface LayoutRules<Thing, Value> extends Pick<Setting<Thing, Value>, 'read' | 'nameOf'> {
  /** Says why nothing can be moved on this screen now. */
  findObstacle(guid: string): string | undefined;
  /** Gives the thing as it is now. The form hands it in as it was when it was selected. */
  find(thing: Thing): Thing | undefined;
  guidOf(thing: Thing): string;
  toChange(thing: Thing, value: Value): OutputChange;
  cause?: ChangeCause;
}

/** Makes a setting that moves outputs. They are only drawn while the hand is on the control, and sent at the end. */
export function layoutSetting<Thing, Value>(rules: LayoutRules<Thing, Value>): Setting<Thing, Value> {
  const { read, nameOf, findObstacle, find, guidOf, toChange, cause } = rules;
  const setting: Setting<Thing, Value> = {
    read,
    nameOf,
    findObstacle: (thing) => findObstacle(guidOf(thing)),
    begin([selected]) {
      const thing = selected && find(selected);
      // The guid is kept for the whole gesture, which belongs to this screen also when another one is chosen meanwhile.
      const guid = thing ? guidOf(thing) : '';
      let value: Value | undefined;
      const lift = () => outputPreviewAtom.set(undefined);
      return {
        move(change) {
          if (!thing || findObstacle(guid)) {
            lift();
            return false;
          }
          value = change(value ?? read(thing), thing);
          outputPreviewAtom.set({ guid, change: toChange(thing, value) });
          return true;
        },
        async end() {
          if (!thing || value === undefined) return true;
          // Another console may have changed the screen under the hand.
          if (findObstacle(guid)) {
            lift();
            return false;
          }
          // The change is drawn at once unless the operator is asked about it first.
          const answer = changeOutputs(guid, toChange(thing, value), { cause });
          lift();
          return answer;
        },
        cancel: lift,
      };
    },
    async set(things, change: Change<Thing, Value>) {
      const gesture = setting.begin(things);
      return gesture.move(change) && gesture.end();
    },
  };
  return setting;
}
