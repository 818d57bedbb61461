import type { Change, Setting } from '../../../kit/form/setting';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { CustomConfigStore } from '../stores/customConfigStore';
import { changeDraft } from './editorActions';

interface DraftRules<Thing, Value> {
  nameOf(thing: Thing): string;
  /** Gives the value as the configuration has it. */
  read(config: CustomConfig | undefined, thing: Thing): Value;
  write(config: CustomConfig, thing: Thing, value: Value): CustomConfig;
  /** Gives the id of the message that says why the setting cannot be changed now. */
  findObstacle?(thing: Thing): string | undefined;
}

/** A setting of the configuration that is edited. It changes only the working copy, and Save sends that. */
export function draftSetting<Thing, Value>({
  nameOf,
  read,
  write,
  findObstacle = () => undefined,
}: DraftRules<Thing, Value>): Setting<Thing, Value> {
  const readNow = (thing: Thing) => read(CustomConfigStore.getState().draftConfig, thing);

  function changeAll(things: readonly Thing[], change: Change<Thing, Value>): boolean {
    changeDraft((config) =>
      things.reduce((changed, thing) => write(changed, thing, change(read(changed, thing), thing)), config),
    );
    return true;
  }

  return {
    nameOf,
    read: readNow,
    findObstacle,
    begin(things) {
      const before = new Map(things.map((thing) => [thing, readNow(thing)]));
      return {
        move: (change) => changeAll(things, change),
        end: async () => true,
        cancel: () => void changeAll(things, (current, thing) => before.get(thing) ?? current),
      };
    },
    set: async (things, change) => changeAll(things, change),
  };
}
