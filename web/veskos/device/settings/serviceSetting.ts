import { createSetting } from '../../../kit/form/createSetting';
import { repeatChange } from '../../api/changes/repeatChange';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import type { ServiceData } from '../reports/serviceData';
import { holdRereadsUntil } from '../reread/drawnAhead';

interface Rules<Whole, Value> {
  read(whole: Whole): Value;
  /** Gives the whole with another value. */
  write(whole: Whole, value: Value): Whole;
  send(value: Value): Promise<ChangeReply>;
  tellRefusal(failure: Failure): void;
}

/** Makes a setting of what the service keeps itself. A change shows at once, and a refusal takes it back. */
export function serviceSetting<Whole, Value>(data: ServiceData<Whole>, rules: Rules<Whole, Value>) {
  const { name, get } = data;
  return createSetting<Whole, Value, Failure>({
    read: rules.read,
    nameOf: () => name,
    receiverOf: () => name,
    track: () => ({ key: name, find: get }),
    draw([edit]) {
      if (edit) data.change((whole) => rules.write(whole, edit.value));
    },
    send: async (_receiver, [edit], repetition) => edit && repeatChange(() => rules.send(edit.value), repetition),
    tellRefusal: (_receiver, failure) => rules.tellRefusal(failure),
    readBack: data.readAgain,
    follow({ settled }) {
      holdRereadsUntil([name], settled);
      return undefined;
    },
  });
}
